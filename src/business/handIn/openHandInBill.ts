import type { HandInBill } from '@/api/handIn'
import { billMenu } from '@/domain/bill/billMenu'
import { openBill } from '@/use/openBill'

/** The menu "历史单据", whose rights hold for bills of the hand-in. */
const HISTORY = '29'
const CLOSED = ['QTSR', 'JHD', 'TZD']

/** Shows a bill with all that can be done with it, except that no remark and no picture is added from here. */
export function openHandInBill(row: HandInBill, changed: () => void) {
  const { sourceBillNo: billNo, sourceBillStatus: billStatus, sourceID: id, billTypeStr: billTypeName } = row
  const bill = { ...row, billNo, billStatus, id, billTypeName }
  return openBill(bill, {
    menuID: HISTORY,
    closed: CLOSED,
    // Collections from customers and from settlement units are told apart by their number alone.
    type: (['SKJ', 'SKD'] as const).find((type) => billNo.includes(type)),
    changed,
    menu: ({ rights, power: { enterpriseVersion, isAllowRed }, user }) =>
      billMenu(bill, {
        rights: rights.filter((word) => !word.startsWith('追加')),
        power: { enterpriseVersion, isAllowRed },
        user,
      }),
  })
}
