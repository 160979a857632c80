import { fetchBill, fetchCopyMenu, type SavedBill } from '@/api/bills'
import { placeCopy } from '@/components/bill/entry/customerBill'
import { PARTS, type WarehouseSlot } from '@/domain/bill/compositeCart'
import { asSold, type BillLine } from '@/domain/bill/line'
import { planAgain, type SavedPlan } from '@/domain/bill/plans'
import type { Figure } from '@/domain/bill/units'
import { withoutRecyclings } from '@/domain/lineMaterials'
import { toast } from '@/platform/feedback'
import { navigateTo } from '@/runtime/navigation'
import { hold } from '@/runtime/waiting'
import type { BeforeCopy } from '@/use/bill'
import { getBtnPower } from '@/use/rights'
import { askParts, compositeKeys, leftOutText, SAVE_BUTTONS, slotFields } from './cart'

/** A promotion of a saved bill. */
type SoldPlan = SavedPlan & { itemList?: BillLine[] | null }

/** A bill that was written as a part of another one. */
export interface SavedPart {
  billNo: string
  billType: string
  typeName: string
  billStatus?: string
  billStatusStr?: string
  sumTotalAmt?: Figure
  itemNumber?: Figure
  itemList?: (BillLine | SoldPlan)[] | null
}

/** Bills that were written together, with the warehouses of each kind in fields like those of an unfinished one. */
export interface SavedComposite {
  billNo: string
  customerID?: string
  customerName?: string
  salesmanID?: string
  entryDateTime?: string
  detailList?: SavedPart[] | null
  [field: string]: unknown
}

const isPlan = (line: BillLine | SoldPlan): line is SoldPlan => !!line.planID
const planLineOf = ({ itemList, ...plan }: SoldPlan) => planAgain(plan, itemList ?? [])

/** The lines as a cart shows them. */
export const linesOf = ({ billType, itemList }: SavedPart): BillLine[] =>
  (itemList ?? []).map((line) => ({ ...(isPlan(line) ? planLineOf(line) : line), billType }))

const SLOTS: readonly WarehouseSlot[] = ['sale', 'return', 'exchange', 'exchangeIn', 'orderMeetBack']

/** The composite bill of the work-bench, which takes copies where the server names no other. */
const WORK_BENCH = 63

/** Begins a composite bill with the lines of a saved one. */
async function begin(
  saved: SavedComposite,
  menuID: number,
  head: { billType: string; remark?: string },
  first?: BeforeCopy,
) {
  const { customerID, customerName, detailList } = saved
  const houses = SLOTS.flatMap((slot) => Object.values(slotFields(slot))).map((field) => [
    field,
    saved[field] ?? '',
  ])
  const isAllowed = await hold(askParts(menuID, !!first))
  if (!isAllowed) return
  const linesFor = (type: string) =>
    (detailList ?? []).filter(({ billType }) => billType === type).flatMap(linesOf)
  const sold = PARTS.filter(({ billType }) => linesFor(billType).length)
  // What the menu has no tab for would be saved unseen.
  const left = sold.filter((part) => !isAllowed(part))
  const tellLeft = () => left.length && toast(leftOutText(left, '相关商品未复制'))
  // What is struck has to be written again as a whole.
  if (first && left.length) return toast(leftOutText(left, '单据未红冲'))
  if (first) {
    const rights = await hold(getBtnPower('', menuID))
    if (!rights) return
    if (!SAVE_BUTTONS.some(({ right }) => rights.includes(right)))
      return toast('您没有保存或结账的权限，单据未红冲')
  }
  if (left.length && left.length === sold.length) return tellLeft()
  const lists = PARTS.map((part) => {
    const { billType, list } = part
    const lines = left.includes(part) ? [] : linesFor(billType)
    // What came back with a line has come back.
    return [list, billType === 'XSD' ? lines.map(asSold).map(withoutRecyclings) : lines]
  })
  const copy = {
    isEditCustomer: false,
    ...{ customerID, customerName },
    ...head,
    ...Object.fromEntries([...houses, ...lists]),
  }
  if (!(await placeCopy(compositeKeys(menuID), copy, first))) return
  const { billType } = head
  await navigateTo('/pages/functions/entry/orderShopping', { menuID, isCopy: 1, billType })
  tellLeft()
}

const menuFor = async (bill: Parameters<typeof fetchCopyMenu>[0]) => (await fetchCopyMenu(bill)) || WORK_BENCH

/** `first` strikes the bill: what had been struck alone is not booked again with the rest. */
export async function copyComposite(bill: SavedComposite, first?: BeforeCopy) {
  const menuID = await hold(menuFor({ billNo: bill.billNo, billType: 'ZHD' }))
  if (!menuID) return
  const detailList = (bill.detailList ?? []).filter(({ billStatus }) => !first || billStatus !== 'C')
  await begin({ ...bill, detailList }, menuID, { billType: detailList[0]?.billType ?? 'XSD' }, first)
}

/** One part of a composite bill begins another one. Only the whole tells of its warehouses. */
export async function copyPart(part: SavedBill, first?: BeforeCopy) {
  const { billNo, billType, payType = '', remark = '', synthesizeBillNo = '' } = part
  const menuID = await hold(menuFor({ billNo, billType, payType }))
  const whole =
    menuID && (await hold(fetchBill<SavedComposite>({ billType: 'ZHD', billNo: synthesizeBillNo })))
  if (!whole) return
  const detailList = (whole.detailList ?? []).filter((each) => each.billType === billType)
  await begin({ ...whole, detailList }, menuID, { billType, remark }, first)
}
