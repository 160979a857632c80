import { listBillParts } from '@/api/saleEntry'
import { type ClassicKind } from '@/domain/classic/kind'
import { CLASSIC_KINDS } from '@/domain/classic/kinds'
import { hasMenuRights } from '@/domain/edition'
import { readPower } from '@/store/session'

interface BillType {
  text: string
  name: string
}

const DIRECT_BILL = 52

const typesOf = (kinds: readonly ClassicKind[]): BillType[] =>
  kinds.map(({ text, billType }) => ({ text, name: billType! }))

/** Exchanges are ordered by the office only. */
const ORDERS = typesOf(CLASSIC_KINDS.salesOrder.filter(({ billType }) => billType !== 'CHDD'))

/** What the menu of direct bills may write; all of it when nobody says. */
async function listDirectBills(): Promise<BillType[]> {
  const all = typesOf(CLASSIC_KINDS.directBill)
  if (!hasMenuRights(readPower())) return all
  const allowed = await listBillParts(DIRECT_BILL).catch(() => undefined)
  return (
    allowed
      ?.filter(({ isSelected }) => isSelected === 'Y')
      .map(({ businessType: name, businessTypeDesc: text = '' }) => ({ text, name })) ?? all
  )
}

/** The bills that begin with a warehouse, by the option `order`, and the list of their goods. */
export const entryOf = (order?: string) =>
  order === '6'
    ? { goods: '/pages/functions/bill/billExhibition', list: listDirectBills }
    : { goods: '/pages/functions/order/orderExhibitionNew', list: async () => ORDERS }
