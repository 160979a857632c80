import type { Goods } from './goods.ts'

export interface Category {
  value: string
  text: string
  children: { value: string; text: string }[]
}

/** The goods' kinds in two levels; the client calls the ids of the upper one `brandID`. */
export function categoriesOf(goods: Goods[]): Category[] {
  const types = new Map<string, Set<string>>()
  for (const { typeName, smallTypeName } of goods)
    types.set(typeName, (types.get(typeName) ?? new Set()).add(smallTypeName))
  return [...types].map(([text, small], at) => ({
    value: String(801 + at),
    text,
    children: [...small].map((name, index) => ({ value: String((801 + at) * 100 + index + 1), text: name })),
  }))
}
