/** Equal cells in rows, to be put in order by hand. */
export interface Grid {
  count: number
  columns: number
  /** Of a cell, and between the cells. */
  width: number
  height: number
  gapX: number
  gapY: number
}

export interface Place {
  left: number
  top: number
}

/** Where the cell of a slot lies. */
export const homeOf = (slot: number, { columns, width, height, gapX, gapY }: Grid): Place => ({
  left: (slot % columns) * (width + gapX),
  top: Math.floor(slot / columns) * (height + gapY),
})

/** The slot whose cell makes room for one that is dragged from `slot` to `place`. */
export function swapWith(slot: number, { left, top }: Place, grid: Grid): number | undefined {
  const { count, columns, width, height, gapX, gapY } = grid
  const home = homeOf(slot, grid)
  const isFirst = slot % columns === 0
  const isLast = (slot + 1) % columns === 0 || slot + 1 === count
  const isInRow = Math.abs(top - home.top) < height / 3 + gapY

  if (!isLast && left >= home.left + gapX + width / 2) return slot + 1
  if (!isFirst && isInRow && left <= home.left - gapX - width / 2) return slot - 1
  // Where nothing lies below, the last cell takes its place.
  const below = Math.min(slot + columns, count - 1)
  const hasBelow = Math.ceil(slot / columns) !== Math.ceil(count / columns) && below !== slot
  if (hasBelow && top > home.top + gapY + height / 2) return below
  if (slot >= columns && top < home.top - gapY - (2 * height) / 3) return slot - columns
  return undefined
}
