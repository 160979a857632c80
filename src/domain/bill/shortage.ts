import { toFixedRe } from '@/domain/rounding'
import type { BillLine } from './line'
import { num, smallestQty } from './units'

/**
 * Marks the lines whose goods, taken together, ask for more than there is. Lines of the same goods, date, part and
 * flavour share the stock that the first of them names; asking for exactly the stock is enough. In some bills all
 * flavours share it.
 */
export function markShortages<L extends BillLine>(
  lines: readonly L[],
  isChecked: (line: L) => boolean,
  isSharedByFlavours = false,
): L[] {
  const groupOf = ({ itemID, productionDate, billType, flavorID }: L) =>
    JSON.stringify([itemID, productionDate ?? '', billType, (!isSharedByFlavours && flavorID) || ''])
  const groups = new Map<string, { asked: number; stock: number }>()
  for (const line of lines) {
    if (!isChecked(line)) continue
    const group = groupOf(line)
    const known = groups.get(group)
    const stock =
      line.availableQty === undefined || line.availableQty === null ? Infinity : num(line.availableQty)
    groups.set(group, {
      asked: toFixedRe((known?.asked ?? 0) + smallestQty(line)),
      stock: known?.stock ?? stock,
    })
  }
  return lines.map((line) => {
    const group = isChecked(line) ? groups.get(groupOf(line)) : undefined
    const notEnough = !!group && group.asked > group.stock
    // A line that stays as it is need not be drawn again.
    return !!line.notEnough === notEnough ? line : { ...line, notEnough }
  })
}
