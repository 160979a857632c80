import { money } from './money.ts'

export type Prices = Record<'salUnitPrice' | 'midUnitPrice' | 'invUnitPrice', number>

interface Flavour {
  flavorID: string
  flavorDesc: string
  /** Its bar codes, where it has some. */
  salItemCode?: string
  midItemCode?: string
  itemCode?: string
}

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
  moreCodeList: Flavour[]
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

/** The standard prices, or others. What was typed may have fractions of a cent. */
export const pricesOf = ({ salUnitPrice, midUnitPrice, invUnitPrice }: Prices, factor = 1): Prices => {
  const priceOf = (price: number) => (factor === 1 ? price : money(price * factor))
  return {
    salUnitPrice: priceOf(salUnitPrice),
    midUnitPrice: priceOf(midUnitPrice),
    invUnitPrice: priceOf(invUnitPrice),
  }
}

/** "1箱=24瓶 1提=6瓶" */
export const convertUnit = (goods: Goods) =>
  [
    [goods.salUnitName, goods.salUnitConversion] as const,
    [goods.midUnitName, goods.midUnitConversion] as const,
  ]
    .filter(([, size]) => size > 1)
    .map(([name, size]) => `1${name}=${size}${goods.invUnitName}`)
    .join(' ')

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
  return (goods: Goods) => {
    const name = goods.itemName.toLowerCase()
    const codes = [
      ...[goods.itemCode, goods.salBarCode, goods.midBarCode, goods.invBarCode],
      ...goods.moreCodeList.flatMap((each) => [each.salItemCode, each.midItemCode, each.itemCode]),
    ].map((code) => code?.toLowerCase())
    return words.every((word) => name.includes(word) || codes.includes(word))
  }
}
