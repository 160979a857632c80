/*
 * Turns a posted order of type FX or DH into a bill, new or in place of one that still has status
 * A. saveOrder builds the lines, tests them against sale rules, order meetings and materials, and
 * takes the discount off the total; only then does it post. An order that ends in status B is also
 * requested from the warehouse. What a meeting still owes is worked out anew on each call from the
 * customer's open orders, so no balance has to be kept in step.
 */
import { thisMinute } from '../clock.ts'
import type { Company } from '../company.ts'
import { Refusal, type UserCall } from '../route.ts'
import { isOpenOrder, statusText } from './billKinds.ts'
import { smallestUnits, type Bill, type BillLine, type Draft } from './book.ts'
import { money, sum } from './money.ts'
import type { OrderMeet } from './orderMeets.ts'
import { amountOf, postedLines } from './postedLines.ts'
import { moveOn, postBills, reviewedBy } from './posting.ts'
import { checkForSale } from './sales.ts'

/** What a customer still has to get from each order meeting, after the orders that ask for some of it. */
export function owedMeets({ book, orderMeets }: Company, customerID: string, without?: Bill): OrderMeet[] {
  const ordered = book
    .billsWith(customerID)
    .filter((bill) => {
      const asks = bill.billType === 'DH' || bill.billType === 'HDD'
      return asks && isOpenOrder(bill) && bill !== without
    })
    .flatMap(({ lines }) => lines)
  // Meets and items are copied, so a caller may count qty down without touching the company's own
  // records.
  return (orderMeets.get(customerID) ?? []).map((meet) => ({
    ...meet,
    items: meet.items.map((item) => {
      const isSame = (line: BillLine) =>
        line.salOrderMeetID === meet.salOrderMeetID &&
        line.goods === item.goods &&
        line.isLargess === item.isLargess
      // Never below zero: of 20 owed with 12 and 10 on open orders, 0 is left, not -2.
      return { ...item, qty: Math.max(0, money(item.qty - sum(ordered.filter(isSame), smallestUnits))) }
    }),
  }))
}

/**
 * A plain truth test is enough, since owedMeets lets no quantity fall below zero.
 */
export const hasOwedGoods = (company: Company, customerID: string) =>
  owedMeets(company, customerID).some(({ items }) => items.some(({ qty }) => qty))

export function checkOwed(company: Company, customerID: string, lines: readonly BillLine[], edited?: Bill) {
  // The edited order is left out, or its old lines would use up the very goods it asks for again.
  const meets = owedMeets(company, customerID, edited)
  for (const line of lines) {
    const item = meets
      .find(({ salOrderMeetID }) => salOrderMeetID === line.salOrderMeetID)
      ?.items.find(({ goods, isLargess }) => goods === line.goods && isLargess === line.isLargess)
    // Each line lowers the shared item, so lines for the same goods are judged together: with 10
    // owed, 6 passes and leaves 4, then 5 gives -1 and is refused.
    if (!item || (item.qty = money(item.qty - smallestUnits(line))) < 0)
      throw new Refusal(`余货不足：${line.goods.itemName}`)
  }
}

/** An order that nobody has approved yet can still be changed. */
function editedOrder({ company, body }: UserCall, billType: Bill['billType']): Bill {
  const bill = company.book.billWith(body.billNo)
  // A missing bill gives undefined here, so it is refused just like one of another type.
  if (bill?.billType !== billType) throw new Refusal('单据不存在')
  if (bill.billStatus !== 'A') throw new Refusal(`单据${statusText(bill)}，不能修改`)
  return bill
}

const PARTS = { XS: '销售', XT: '退货', XH: '换货' }

/** The lines of an order, each with the part and the promotion that it belongs to. */
function orderLines(company: Company, list: unknown): BillLine[] {
  const rows = (Array.isArray(list) ? list : []) as Record<string, any>[]
  return postedLines(company, list, '订单').map((line, at) => {
    // Rows are matched to lines by position, which needs postedLines to give one line for each
    // row, in the same order.
    const { billPromotionType: part, planID, groupCount } = rows[at]!
    // Object.hasOwn keeps inherited names such as "toString" from passing as a part.
    if (!Object.hasOwn(PARTS, part)) throw new Refusal('单据内容无法读取')
    const plan = planID && company.plans.find((each) => each.planID === planID)
    if (planID && !plan) throw new Refusal('促销已不存在')
    const isFree = part === 'XH'
    return {
      ...line,
      part,
      ...(isFree && { totalAmt: 0 }),
      ...(plan && { plan: { planID, sets: Number(groupCount) } }),
    }
  })
}

const amountIn = (lines: readonly BillLine[], part: BillLine['part']) =>
  amountOf(lines.filter((line) => line.part === part))

/** Writes an order, or writes it anew under its number. */
export function saveOrder(call: UserCall, billType: 'FX' | 'DH', isEdit: boolean) {
  const { company, user, body } = call
  const { customerID } = company.customerWith(body.customerID)
  if (body.billOrderStatus !== 'A' && body.billOrderStatus !== 'B') throw new Refusal('单据状态不正确')
  const house = company.warehouses.find(({ warehouseID }) => warehouseID === String(body.saleWarehouseID))
  if (!house) throw new Refusal('请选择仓库')
  const edited = isEdit ? editedOrder(call, billType) : undefined
  const isBack = billType === 'DH'
  const lines = isBack ? postedLines(company, body.itemList, '订还货') : orderLines(company, body.itemList)
  if (!lines.length) throw new Refusal('请添加商品')
  checkForSale(company, customerID, [{ billType, lines }])
  if (isBack) checkOwed(company, customerID, lines, edited)
  company.materials.checkOrdered(customerID, lines, edited)

  // XH lines stay out of the sum. Sales of 100 and returns of 130 give a total of 30, which is
  // also the most the discount can be.
  const total = isBack ? amountOf(lines) : Math.abs(money(amountIn(lines, 'XS') - amountIn(lines, 'XT')))
  const discountAmt = money(Number(body.discountAmt || 0))
  // Put as a negation so that NaN, which fails both comparisons, is refused too.
  if (!(discountAmt >= 0 && discountAmt <= total)) throw new Refusal('优惠金额不能大于单据金额')
  const order = {
    customerID,
    outWarehouseID: house.warehouseID,
    lines,
    totalAmt: money(total - discountAmt),
    discountAmt,
    remark: String(body.remark ?? ''),
    pictures: (body.accessoryList ?? []).map(({ picUrl }: { picUrl: unknown }) => String(picUrl)),
    paymentType: String(body.paymentTypeDesc ?? ''),
    visitNo: body.shopSalesBillNo ? String(body.shopSalesBillNo) : undefined,
    ...(body.billOrderStatus === 'B' && reviewedBy(user)),
  } satisfies Partial<Draft>

  if (edited) {
    moveOn(company, [edited], body.billOrderStatus, order)
    // editedOrder let only status A through, so B here means that moveOn has just changed this
    // same bill.
    if (edited.billStatus === 'B') company.warehouseBills.request(edited)
    return { billNo: edited.billNo, billType }
  }
  const [bill] = postBills(company, [
    {
      ...order,
      billType,
      billStatus: body.billOrderStatus,
      ...thisMinute(),
      userID: user.id,
    },
  ])
  if (bill!.billStatus === 'B') company.warehouseBills.request(bill!)
  return { billNo: bill!.billNo, billType }
}
