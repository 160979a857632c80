import type { ProfitItem } from '@/api/profit'

/** Every item with the number of its row, as if all were open. */
export function numbered(items: readonly ProfitItem[]): ProfitItem[] {
  let count = 0
  const number = ({ children, ...item }: ProfitItem): ProfitItem => ({
    ...item,
    lineNum: ++count,
    ...(children && { children: children.map(number) }),
  })
  return items.map(number)
}

/** An item counts, or no longer does, wherever it stands. */
export const switched = (
  items: readonly ProfitItem[],
  id: ProfitItem['id'],
  isShow: 'Y' | 'N',
): ProfitItem[] =>
  items.map((item) => ({
    ...item,
    ...(item.id === id && { isShow }),
    ...(item.children && { children: switched(item.children, id, isShow) }),
  }))
