import { isSameQty, isUsed, materialsText, withMaterials } from '@/domain/lineMaterials'
import { isSet, type CartEntry } from './cart'
import { withCounted, type ClassicLine } from './line'

/** A saved bill tells what came along with its lines, also where it had been set by hand. */
function toldMaterials(line: ClassicLine): ClassicLine | undefined {
  const told = line.materialDetail ?? []
  if (!told.some(isUsed) || !isSameQty(line, withCounted(line))) return undefined
  const brought = told.filter(({ materialNum }) => Number(materialNum))
  return { ...line, materialPlacementContent: materialsText(brought, 'older') }
}

function withLineMaterials(line: ClassicLine, former?: ClassicLine): ClassicLine {
  if (!line.materialDetail?.length) return line
  const quantities = withCounted(line)
  const isOther = !!former && !isSameQty(quantities, withCounted(former))
  if (line.isInitMaterial && !isOther) return line
  const counted = (!isOther && toldMaterials(line)) || withMaterials(line, 'older', quantities)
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
