import type { Company } from '../company.ts'
import { Refusal } from '../route.ts'
import type { Bill, BillLine } from './book.ts'
import { PRICE_PLANS } from './customers.ts'
import { costPrices, isBestseller, pricesOf, type Goods, type Prices } from './goods.ts'

/** What only the file of a goods holds; catalogues don't show it. */
export interface GoodsFacts {
  /** The prices of the plans that have some. */
  plans: Partial<Record<string, Prices>>
  texts: Record<string, unknown>
  pictures: string[]
}

const EMPTY_TEXTS = {
  ...{ itemWeight: null, weightUnitCode: 'KG', validDays: 12, validName: '月', label: '', visitAlert: 30 },
  ...{ safetyPeriod: 7, salDefaultUnit: 'S', giftDefaultUnit: '', returnDefaultUnit: '' },
  isMoreCodeManagerInv: 'N',
}
const facts = new WeakMap<Goods, GoodsFacts>()

export function factsOf(goods: Goods): GoodsFacts {
  let found = facts.get(goods)
  if (!found) facts.set(goods, (found = { plans: firstPlans(goods), texts: EMPTY_TEXTS, pictures: [] }))
  return found
}

/** The bestsellers are dearer in retail, and cheaper for members. */
const firstPlans = (goods: Goods): GoodsFacts['plans'] =>
  isBestseller(goods) && goods.salUnitPrice
    ? {
        [PRICE_PLANS[1]!.fieldColumn]: pricesOf(goods, 1.1),
        [PRICE_PLANS[3]!.fieldColumn]: pricesOf(goods, 0.9),
      }
    : {}

/** The prices that customers may get, by the names of their grades. */
export const gradesOf = (goods: Goods): Record<string, Prices> =>
  Object.fromEntries(
    [STANDARD_COLUMN, ...PRICE_PLANS].flatMap(({ fieldColumn, fieldIsShow }) => {
      const prices = pricesIn(goods, fieldColumn)
      return prices ? [[fieldIsShow, prices] as const] : []
    }),
  )

/** The grade in which a customer buys goods: his own or, where they have no price in it, the standard one. */
export function gradeFor({ customers }: Company, customerID: unknown, goods: Goods): string {
  const customer = customers.find((each) => each.customerID === String(customerID))
  const plan = PRICE_PLANS.find(({ fieldColumn }) => fieldColumn === customer?.itemcodePriceID)
  return (plan && pricesIn(goods, plan.fieldColumn) ? plan : STANDARD_COLUMN).fieldIsShow
}

/** What a customer pays. */
export const pricesFor = (company: Company, customerID: unknown, goods: Goods, factor?: number): Prices =>
  pricesOf(gradesOf(goods)[gradeFor(company, customerID, goods)]!, factor)

/** What a customer would have paid for a line at his own prices, which may be others today. */
export const usualPrices = (company: Company, { customerID }: Pick<Bill, 'customerID'>, line: BillLine) =>
  line.usualPrices ?? pricesFor(company, customerID, line.goods)

export const COST_COLUMN = { fieldColumn: 'costPrice', fieldIsShow: '成本价' }
export const STANDARD_COLUMN = { fieldColumn: 'SalPrice', fieldIsShow: '标准价' }

export function pricesIn(goods: Goods, column: string): Prices | undefined {
  if (column === COST_COLUMN.fieldColumn) return costPrices(goods)
  return column === STANDARD_COLUMN.fieldColumn ? pricesOf(goods) : factsOf(goods).plans[column]
}

type PriceInfo = { isInvOrSal: string; [column: string]: unknown }[]

/** Prices that aren't sent stay as they are, and so does the cost of stored goods, which moves with their purchases. */
export function takePrices(goods: Goods, rows: PriceInfo, isStored: boolean) {
  const priceOf = (letter: string, column: string) =>
    Number(rows.find(({ isInvOrSal }) => isInvOrSal === letter)?.[column] || 0)
  const columns = new Set(rows.flatMap((row) => Object.keys(row)).filter((name) => name !== 'isInvOrSal'))
  for (const column of columns) {
    const prices = {
      salUnitPrice: priceOf('S', column),
      midUnitPrice: priceOf('M', column),
      invUnitPrice: priceOf('I', column),
    }
    if (column === COST_COLUMN.fieldColumn) {
      if (!isStored) goods.costPrice = prices.invUnitPrice
    } else if (column === STANDARD_COLUMN.fieldColumn) Object.assign(goods, prices)
    else if (PRICE_PLANS.some(({ fieldColumn }) => fieldColumn === column))
      factsOf(goods).plans[column] = Object.values(prices).some(Boolean) ? prices : undefined
  }
}

/** Answers what speaks against it, as the client reads it. */
export function addCategory(company: Company, name: string, parentID?: unknown) {
  const text = name.trim()
  if (!text) throw new Refusal('类别名称不能为空')
  const { categories } = company
  const parent = parentID ? categories.find(({ value }) => value === String(parentID)) : undefined
  if (parentID && !parent) throw new Refusal('上级类别不存在')
  const neighbours = parent ? parent.children : categories
  if (neighbours.some((each) => each.text === text))
    return [{ isBrand: parent ? 'N' : 'Y', name: text, error: `类别“${text}”已存在` }]
  if (parent)
    parent.children.push({ value: String(Number(parent.value) * 100 + parent.children.length + 1), text })
  else categories.push({ value: String(801 + categories.length), text, children: [] })
  return []
}
