import type { Company } from '../company.ts'
import { Refusal } from '../route.ts'
import { PRICE_PLANS } from './customers.ts'
import type { Goods, Prices } from './goods.ts'
import { money } from './money.ts'

/** What only the file of a goods holds; catalogues don't show it. */
export interface GoodsFacts {
  /** The prices of each plan besides the standard one. */
  plans: Record<string, Prices>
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
  if (!found) facts.set(goods, (found = { plans: {}, texts: EMPTY_TEXTS, pictures: [] }))
  return found
}

export const COST_COLUMN = { fieldColumn: 'costPrice', fieldIsShow: '成本价' }
export const STANDARD_COLUMN = { fieldColumn: 'SalPrice', fieldIsShow: '标准价' }

const perUnit = ({ salUnitConversion, midUnitConversion }: Goods, smallest: number): Prices => ({
  salUnitPrice: money(smallest * salUnitConversion),
  midUnitPrice: money(smallest * midUnitConversion),
  invUnitPrice: money(smallest),
})

export function pricesIn(goods: Goods, column: string): Prices {
  if (column === COST_COLUMN.fieldColumn) return perUnit(goods, goods.costPrice)
  const { salUnitPrice, midUnitPrice, invUnitPrice } = goods
  return factsOf(goods).plans[column] ?? { salUnitPrice, midUnitPrice, invUnitPrice }
}

type PriceInfo = { isInvOrSal: string; [column: string]: unknown }[]

/** Prices that aren't sent stay as they are. */
export function takePrices(goods: Goods, rows: PriceInfo) {
  const priceOf = (letter: string, column: string) =>
    Number(rows.find(({ isInvOrSal }) => isInvOrSal === letter)?.[column] || 0)
  const columns = new Set(rows.flatMap((row) => Object.keys(row)).filter((name) => name !== 'isInvOrSal'))
  for (const column of columns) {
    const prices = {
      salUnitPrice: priceOf('S', column),
      midUnitPrice: priceOf('M', column),
      invUnitPrice: priceOf('I', column),
    }
    if (column === COST_COLUMN.fieldColumn) goods.costPrice = prices.invUnitPrice
    else if (column === STANDARD_COLUMN.fieldColumn) Object.assign(goods, prices)
    else if (PRICE_PLANS.some(({ fieldColumn }) => fieldColumn === column))
      factsOf(goods).plans[column] = prices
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
