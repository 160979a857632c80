import { num } from '@/domain/bill/units'
import { isSameQty, isUsed, materialsText, withMaterials } from '@/domain/lineMaterials'
import { isSet, type CartEntry } from './cart'
import { withCounted, type ClassicLine } from './line'

/** A line of a saved bill. What came along with all of it stands there, also where it had been set by hand. */
export function withSavedMaterials(line: ClassicLine): ClassicLine {
  const used = line.materialDetail?.filter(isUsed) ?? []
  if (!used.length || !isSameQty(line, withCounted(line))) return line
  const brought = used.filter(({ materialNum }) => num(materialNum))
  return { ...line, isInitMaterial: true, materialPlacementContent: materialsText(brought, 'older') }
}

function withLineMaterials(line: ClassicLine, former?: ClassicLine): ClassicLine {
  const quantities = withCounted(line)
  const isOther = !!former && !isSameQty(quantities, withCounted(former))
  if (!line.materialDetail?.length || (line.isInitMaterial && !isOther)) return line
  const counted = withMaterials(line, 'older', quantities)
  return line.isInitMaterial
    ? counted
    : { ...counted, materialDetailList: counted.materialDetail, isInitMaterial: true }
}

/**
 * An entry with what its goods bring to the shop, counted when it is new, and when its quantities are others than those
 * of its `former` state; until then what was set by hand stays. Of an order that is being delivered, only what is handed
 * over brings anything.
 */
export function withItsMaterials(entry: CartEntry, former?: CartEntry): CartEntry {
  if (!isSet(entry)) return withLineMaterials(entry, former as ClassicLine | undefined)
  const before = (former?.itemList ?? []) as ClassicLine[]
  return { ...entry, itemList: entry.itemList.map((line, at) => withLineMaterials(line, before[at])) }
}
