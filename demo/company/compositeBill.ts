/*
 * Splits a posted composite bill into separate bills for sales, returns, exchanges and owed goods,
 * and ties them together with a cover of type ZHD. The payment is put on one draft, chosen by
 * toSettle, before all drafts are posted in one call. If sales and returns are settled apart, the
 * cover keeps the number of the unpaid one in openBillNo. A later call of settleOpenPart pays that
 * bill and clears the number.
 */
import { thisMinute } from '../clock.ts'
import { Refusal, type UserCall } from '../route.ts'
import { isUndone } from './billKinds.ts'
import type { Bill, CompositeBill, Draft } from './book.ts'
import { materialsWithGoods } from './materialBills.ts'
import { money } from './money.ts'
import { paymentOf } from './payment.ts'
import { amountOf, postedLines } from './postedLines.ts'
import { setsOf } from './plans.ts'
import { postBills, reviewedBy, settle } from './posting.ts'
import { checkForSale } from './sales.ts'

/** The parts of a composite bill: where their lines stand in it, and the warehouses that goods leave and enter. */
const PARTS = [
  { billType: 'XSD', text: '销售', list: 'saleItemList', out: 'saleWarehouseID', into: '' },
  { billType: 'XST', text: '退货', list: 'returnItemList', out: '', into: 'returnWarehouseID' },
  {
    billType: 'CHD',
    text: '换货',
    list: 'exchangeItemList',
    out: 'exchangeWarehouseID',
    into: 'exchangeInWarehouseID',
  },
  { billType: 'HHD', text: '还货', list: 'orderMeetBackItemList', out: 'orderMeetBackWarehouseID', into: '' },
] as const

/**
 * Lines, total and customer are required here because the settlement reads the totals before
 * anything is posted.
 */
type PartDraft = Draft & Pick<Bill, 'lines' | 'totalAmt'> & { customerID: string }

/** Writes the bills of a posted composite bill: all of them or, where something is wrong, none. */
export function saveComposite(call: UserCall): CompositeBill {
  const { company, user, body } = call
  const customer = company.customers.find(({ customerID }) => customerID === body.customerID)
  if (!customer) throw new Refusal('请选择客户')
  if (body.billStatus !== 'A' && body.billStatus !== 'B') throw new Refusal('单据状态不正确')
  const common = {
    ...thisMinute(),
    userID: user.id,
    customerID: customer.customerID,
    billStatus: body.billStatus as Bill['billStatus'],
    remark: String(body.remark ?? ''),
    pictures: picturesOf(body),
    ...(body.billStatus === 'B' && reviewedBy(user)),
    visitNo: body.vehicleNo ? String(body.vehicleNo) : undefined,
  }

  // An empty field means that this part moves no goods in that direction. Otherwise the posted
  // warehouse has to be one of the company's.
  const houseID = (field: string, part: string) => {
    if (!field) return undefined
    const house = company.warehouses.find(({ warehouseID }) => warehouseID === String(body[field]))
    if (!house) throw new Refusal(`请选择${part}仓库`)
    return house.warehouseID
  }
  const drafts = PARTS.flatMap(({ billType, text, list, out, into }): PartDraft[] => {
    // The plan is read from the posted row at the same place, so postedLines has to return one
    // line for each row, in their order.
    const lines = postedLines(company, body[list], text).map((line, at) => ({
      ...line,
      plan: setsOf(company.plans, body[list][at].planID, line),
    }))
    // Leaving before the warehouses are looked up lets an unused part come without one.
    if (!lines.length) return []
    // Exchanged and owed goods carry no money.
    const totalAmt = billType === 'XSD' || billType === 'XST' ? amountOf(lines) : 0
    const houses = { outWarehouseID: houseID(out, text), inWarehouseID: houseID(into, text) }
    return [{ ...common, ...houses, billType, lines, totalAmt }]
  })
  const materials = materialsWithGoods(call, common)
  if (!drafts.length && !materials.drafts.length) throw new Refusal('请添加商品')
  checkForSale(company, customer.customerID, drafts)

  const { draft, total, open } = toSettle(drafts, body)
  // With only exchanges, owed goods or materials there is no draft to pay on, and the payment
  // fields aren't read.
  if (draft) {
    const payment = paymentOf(company, body, total)
    // Changes the draft in place, so the list that is posted below includes the payment. With
    // sales of 500, returns of 120 and a discount of 30, 380 is to be settled; the sale ends at
    // 470 and the return stays at 120.
    Object.assign(draft, payment, { totalAmt: money(draft.totalAmt - payment.discountAmt) })
  }
  const posted = postBills(company, [...drafts, ...materials.drafts])
  // Relies on the order of posting: goods first, then materials. The same order leads from the
  // open draft to its bill, whose number exists only now.
  const bills = posted.slice(0, drafts.length)
  const openBillNo = open && bills[drafts.indexOf(open)]!.billNo
  const cover = company.book.add({ ...common, billType: 'ZHD', totalAmt: 0, bills, openBillNo })
  // Comes last because the materials need the number of the cover.
  materials.enter(posted.slice(drafts.length), cover.billNo)
  return cover as CompositeBill
}

const picturesOf = ({ accessoryList }: UserCall['body']): string[] =>
  (accessoryList ?? []).map(({ picUrl }: { picUrl: unknown }) => String(picUrl))

/**
 * Sales and returns are settled together, on the bill that outweighs the other; or apart, and then one of them
 * stays open.
 */
export function toSettle(drafts: readonly PartDraft[], body: UserCall['body']) {
  const [sale, back] = (['XSD', 'XST'] as const).map((type) => drafts.find((each) => each.billType === type))
  // Apart needs both bills. The one named for payment is settled now, a return with its total
  // below 0, and the other is left open.
  if (sale && back && body.isSynthesizePaymentType === 'A')
    return body.paymentBillType === 'B'
      ? { draft: back, total: -back.totalAmt, open: sale }
      : { draft: sale, total: sale.totalAmt, open: back }
  // Sales of 100 and returns of 150 give -50, which goes on the return. Where they are equal, the
  // 0 stays on the sale.
  const total = money((sale?.totalAmt ?? 0) - (back?.totalAmt ?? 0))
  return { draft: total < 0 || !sale ? back : sale, total }
}

/** The second part of a bill whose sales and returns are settled apart. */
export function settleOpenPart({ company, body }: UserCall): CompositeBill {
  const bill = company.book.billWith(body.billNo)
  const composite = company.book.billWith(bill?.coverNo) as CompositeBill | undefined
  // The cover must still name this very bill as open, which keeps it from being settled twice.
  if (!bill || !composite || composite.openBillNo !== bill.billNo || isUndone(bill))
    throw new Refusal('单据不存在或已结算')
  // The payment is worked out before the cover changes, so a refusal leaves the bill open for
  // another try.
  settle(company, bill, paymentOf(company, body, bill.billType === 'XST' ? -bill.totalAmt : bill.totalAmt))
  composite.openBillNo = undefined
  for (const each of [composite, bill]) {
    each.remark = [each.remark, body.remark].filter(Boolean).join('；')
    // A new array, because saveComposite gave the parts and their cover the same one; adding to it
    // in place could change the other parts too.
    each.pictures = [...each.pictures, ...picturesOf(body)]
  }
  return composite
}
