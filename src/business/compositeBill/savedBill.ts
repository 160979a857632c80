import { fetchBill, fetchCopyMenu, type SavedBill } from '@/api/bills'
import { placeCopy } from '@/components/bill/entry/customerBill'
import { PARTS, type WarehouseSlot } from '@/domain/bill/compositeCart'
import { asSold, type BillLine } from '@/domain/bill/line'
import type { Plan, PlanLine } from '@/domain/bill/plans'
import { amountOf } from '@/domain/bill/prices'
import { num, UNITS, type Figure } from '@/domain/bill/units'
import { navigateTo } from '@/runtime/navigation'
import { compositeKeys, slotFields } from './cart'

/** A promotion as a saved bill gives it: its price and its sets have names of their own. */
export type SavedPlan = Plan & {
  planTotalAmt?: Figure
  groupCount?: Figure
  planEndDate?: string
  remark?: string
}

/** A bill that was written as a part of another one. */
export interface SavedPart {
  billNo: string
  billType: string
  typeName: string
  billStatus?: string
  billStatusStr?: string
  sumTotalAmt?: Figure
  itemNumber?: Figure
  itemList?: (BillLine | SavedPlan)[] | null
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

export const isPlan = (line: BillLine | SavedPlan): line is SavedPlan => !!line.planID

function planLineOf(
  { planTotalAmt, groupCount, planEndDate, ...plan }: SavedPlan,
  billType: string,
): PlanLine {
  const itemList = (plan.itemList ?? []).map((goods) => {
    const perSet = Object.fromEntries(UNITS.map((unit) => [unit.perSet, num(goods[unit.qty])]))
    const amt = amountOf(goods)
    return { ...goods, ...perSet, amt, totalAmt: amt }
  })
  const own = { billType, itemList, totalAmt: num(planTotalAmt), qty: num(groupCount), endDate: planEndDate }
  return { ...plan, ...own } as unknown as PlanLine
}

/** The lines as a cart shows them. */
export const linesOf = ({ billType, itemList }: SavedPart): BillLine[] =>
  (itemList ?? []).map((line) => (isPlan(line) ? planLineOf(line, billType) : { ...line, billType }))

const SLOTS: readonly WarehouseSlot[] = ['sale', 'return', 'exchange', 'exchangeIn', 'orderMeetBack']

/** The composite bill of the work-bench, which takes copies where the server names no other. */
const WORK_BENCH = 63

/** Begins a composite bill with the lines of a saved one. */
async function begin(saved: SavedComposite, menuID: number, head: { billType: string; remark?: string }) {
  const { customerID, customerName, detailList } = saved
  const houses = SLOTS.flatMap((slot) => Object.values(slotFields(slot))).map((field) => [
    field,
    saved[field] ?? '',
  ])
  const lists = PARTS.map(({ billType, list }) => {
    const lines = (detailList ?? []).filter((part) => part.billType === billType).flatMap(linesOf)
    return [list, billType === 'XSD' ? lines.map(asSold) : lines]
  })
  const isPlaced = await placeCopy(compositeKeys(menuID), {
    isEditCustomer: false,
    ...{ customerID, customerName },
    ...head,
    ...Object.fromEntries([...houses, ...lists]),
  })
  if (!isPlaced) return
  const { billType } = head
  await navigateTo('/pages/functions/entry/orderShopping', { menuID, isCopy: 1, billType })
}

const menuFor = async (bill: Parameters<typeof fetchCopyMenu>[0]) => (await fetchCopyMenu(bill)) || WORK_BENCH

export const copyComposite = async (bill: SavedComposite) =>
  begin(bill, await menuFor({ billNo: bill.billNo, billType: 'ZHD' }), {
    billType: bill.detailList?.[0]?.billType ?? 'XSD',
  })

/** One part of a composite bill begins another one. Only the whole tells of its warehouses. */
export async function copyPart(part: SavedBill) {
  const { billNo, billType, payType = '', remark = '', synthesizeBillNo = '' } = part
  const menuID = await menuFor({ billNo, billType, payType })
  const whole = await fetchBill<SavedComposite>({ billType: 'ZHD', billNo: synthesizeBillNo })
  const detailList = (whole.detailList ?? []).filter((each) => each.billType === billType)
  await begin({ ...whole, detailList }, menuID, { billType, remark })
}
