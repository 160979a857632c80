import { amongQuoted, type Choice } from '../lists.ts'
import type { Goods } from './goods.ts'

interface Category extends Choice {
  children: Choice[]
}

/** The goods' kinds in two levels; the client calls the ids of the upper one `brandID`. */
export function categoriesOf(goods: readonly Goods[]): Category[] {
  const types = new Map<string, Set<string>>()
  for (const { typeName, smallTypeName } of goods)
    types.set(typeName, (types.get(typeName) ?? new Set()).add(smallTypeName))
  return [...types].map(([text, small], at) => ({
    value: String(801 + at),
    text,
    children: [...small].map((name, index) => ({ value: String((801 + at) * 100 + index + 1), text: name })),
  }))
}

/**
 * Whose category was asked for: the upper ones as `brandID`, parts of them as `itemTypeID`. Of an upper one without a
 * chosen part everything is meant.
 */
export function categoryTest(
  categories: readonly Category[],
  { brandID, itemTypeID }: Record<string, unknown>,
) {
  const [isBig, isSmall] = [amongQuoted(brandID), amongQuoted(itemTypeID)]
  return ({ typeName, smallTypeName }: Pick<Goods, 'typeName' | 'smallTypeName'>) => {
    const big = categories.find(({ text }) => text === typeName)
    if (!big || !isBig(big.value)) return false
    const isWhole = !!brandID && !big.children.some(({ value }) => isSmall(value))
    return isWhole || isSmall(big.children.find(({ text }) => text === smallTypeName)?.value)
  }
}

interface Brand extends Choice {
  /** "Y": customers have balances for this brand alone; all others count together. */
  isUseThisBrand: 'Y' | 'N'
}

export const brandsOf = (goods: readonly Goods[]): Brand[] =>
  [...new Set(goods.map(({ brandName }) => brandName))].map((text, at) => ({
    value: String(1001 + at),
    text,
    isUseThisBrand: at % 9 ? 'N' : 'Y',
  }))
