import { money } from './money.ts'

export type Prices = Record<'salUnitPrice' | 'midUnitPrice' | 'invUnitPrice', number>

/** One kind of goods in up to three units: "sal" the large one, "mid", "inv" the smallest. */
export interface Goods extends Prices {
  itemID: string
  itemCode: string
  itemName: string
  itemSpec: string
  typeName: string
  smallTypeName: string
  brandName: string
  salUnitName: string
  midUnitName: string
  invUnitName: string
  /** Smallest units in a large and in a middle one; 0 where there is no middle unit. */
  salUnitConversion: number
  midUnitConversion: number
  salBarCode: string
  midBarCode: string
  invBarCode: string
  /** What one smallest unit costs the company. */
  costPrice: number
  /** Goods that come in several flavours, each sold by itself. */
  moreCodeList: { flavorID: string; flavorDesc: string }[]
  isEnabled: 'Y' | 'N'
}

/** Every shop buys them and every vehicle carries them. */
export const isBestseller = ({ itemID }: Goods) => Number(itemID) % 60 === 0

/** What the company pays its suppliers. */
export const costPrices = (
  { costPrice, salUnitConversion, midUnitConversion }: Goods,
  factor = 1,
): Prices => ({
  salUnitPrice: money(costPrice * salUnitConversion * factor),
  midUnitPrice: money(costPrice * midUnitConversion * factor),
  invUnitPrice: money(costPrice * factor),
})

/** What a shop pays; a few goods are new and have no price yet. */
export function pricesOf(goods: Goods, factor = 1): Prices {
  const isNew = Number(goods.itemID) % 90 === 1
  const price = (field: keyof Prices) => (isNew ? 0 : money(goods[field] * factor))
  return {
    salUnitPrice: price('salUnitPrice'),
    midUnitPrice: price('midUnitPrice'),
    invUnitPrice: price('invUnitPrice'),
  }
}

/** "2箱1提3瓶" */
export function qtyText(goods: Goods, smallest: number): string {
  if (smallest < 0) return `-${qtyText(goods, -smallest)}`
  const { salUnitConversion: large, midUnitConversion: middle } = goods
  const salQty = large > 1 ? Math.floor(smallest / large) : smallest
  const rest = smallest - salQty * large
  const midQty = middle ? Math.floor(rest / middle) : 0
  const parts: [number, string][] = [
    [salQty, goods.salUnitName],
    [midQty, goods.midUnitName],
    [money(rest - midQty * middle), goods.invUnitName],
  ]
  return parts.map(([qty, name]) => (qty ? `${qty}${name}` : '')).join('') || `0${goods.salUnitName}`
}

const collator = new Intl.Collator('zh')
export const byName = (a: Goods, b: Goods) => collator.compare(a.itemName, b.itemName)

/** Whether goods fit what was typed or scanned: words of their name, their code or a bar code. */
export function searchGoods(keyWords: unknown) {
  const words = String(keyWords ?? '')
    .trim()
    .toLowerCase()
    .split(/\s+/)
  return ({ itemName, itemCode, salBarCode, midBarCode, invBarCode }: Goods) => {
    const name = itemName.toLowerCase()
    const codes = [itemCode.toLowerCase(), salBarCode, midBarCode, invBarCode]
    return words.every((word) => name.includes(word) || codes.includes(word))
  }
}
