import type { Company } from '../company.ts'
import { Refusal } from '../route.ts'
import { kindOf } from './billKinds.ts'
import { costOfLine, smallestUnits, type Bill, type BillLine, type BillType } from './book.ts'
import { countText } from './billTexts.ts'
import { qtyText } from './goods.ts'
import { money, sum } from './money.ts'

/** What counts as sold: returns are subtracted, and goods that were owed or exchanged had been paid for. */
const SIGNS = { XSD: 1, XST: -1, HHD: 0, CHD: 0 }
type SaleType = keyof typeof SIGNS

export const isSale = ({ billType }: Bill) => billType in SIGNS
const signOf = ({ billType }: Bill) => SIGNS[billType as SaleType]

/** The bills that sell something; others bring back what was sold, or hand over what was paid for. */
const SELLING: readonly BillType[] = ['XSD', 'XSY', 'FX', 'DHD']

/** The settings that forbid gifts, by the bill in which they would stand. */
const GIFT_RIGHTS: Partial<Record<BillType, string>> = {
  XSD: 'isAllowGiveaway',
  XST: 'isReturnAllowGiveaway',
  XSY: 'isSalOrderAllowGiveaway',
  FX: 'isSalOrderAllowGiveaway',
  XTY: 'isOrderReturnAllowGiveaway',
  DHD: 'isOrderMeetAllowGiveaway',
}
export const hasGifts = ({ settings }: Company, billType: BillType) =>
  (settings as Record<string, unknown>)[GIFT_RIGHTS[billType] ?? ''] !== 'N'

/**
 * New bills hold no gifts where the enterprise gives none, but for those of a promotion; and nothing is sold that was
 * voided while it lay in a cart, nor to such a shop. What a shop was promised it still gets.
 */
export function checkForSale(
  company: Company,
  customerID: unknown,
  bills: readonly Pick<Bill, 'billType' | 'lines'>[],
) {
  const { customerName, isEnabled } = company.customerWith(customerID)
  for (const { billType, lines } of bills) {
    const given = lines.filter(({ part = 'XS' }) => part === 'XS')
    const sold = SELLING.includes(billType) ? given.filter(({ cashBillId }) => !cashBillId) : []
    if (sold.length && isEnabled === 'N') throw new Refusal(`客户“${customerName}”已作废，不能销售`)
    const gone = sold.find(({ goods }) => goods.isEnabled === 'N')
    if (gone) throw new Refusal(`商品“${gone.goods.itemName}”已作废，不能销售`)
    const gift = given.find(({ isLargess, plan }) => isLargess === 'L' && !plan)
    if (gift && !hasGifts(company, billType))
      throw new Refusal(`${kindOf({ billType }).name}不能录入赠品：${gift.goods.itemName}`)
  }
}

/** A line of a bill, with its part of what the customer paid. */
export interface SoldLine {
  bill: Bill
  line: BillLine
  amount: number
}

/** The discount of a bill is spread over its lines, to the cent. */
export function soldLines(bill: Bill): SoldLine[] {
  const { lines, totalAmt } = bill
  const before = sum(lines, (line) => line.totalAmt)
  const ratio = signOf(bill) && before ? totalAmt / before : 1
  let reached = 0
  let given = 0
  return lines.map((line) => {
    reached += line.totalAmt
    const amount = money(reached * ratio - given)
    given += amount
    return { bill, line, amount }
  })
}

const amountOf = (sold: readonly SoldLine[]) => sum(sold, ({ amount }) => amount)
const ofType = (sold: readonly SoldLine[], type: SaleType) =>
  sold.filter(({ bill }) => bill.billType === type)

/** Of one goods in its own units, of several by the size of their units. */
export function qtyOf(sold: readonly SoldLine[]): string {
  const lines = sold.map(({ line }) => line)
  const goods = lines[0]?.goods
  if (!goods) return '0'
  return lines.every((line) => line.goods === goods)
    ? qtyText(goods, sum(lines, smallestUnits))
    : countText(lines)
}

/** All that a report tells of some sales. */
export function soldFigures(sold: readonly SoldLine[]) {
  const [sales, returns, owed] = (['XSD', 'XST', 'HHD'] as const).map((type) => ofType(sold, type))
  const totalAmt = money(amountOf(sales!) - amountOf(returns!))
  const cost = sum(sold, ({ bill, line }) => signOf(bill) * costOfLine(line))
  const profit = money(totalAmt - cost)
  return {
    totalAmt,
    totalProfitAmt: profit,
    saleProfitRate: totalAmt ? `${((profit / totalAmt) * 100).toFixed(2)}%` : '',
    saleAmt: amountOf(sales!),
    salQtyFormat: qtyOf(sales!),
    returnAmt: amountOf(returns!),
    returnQtyFormat: qtyOf(returns!),
    salBackAmt: amountOf(owed!),
    salBackQtyFormat: qtyOf(owed!),
  }
}
