import { num, type Figure } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'
import { isSet, type CartEntry } from './cart'
import type { ClassicLine } from './line'

/** A display material that a shop gets with so much of a goods. */
export interface Material {
  /** How much of the goods earns one step, in the large, middle or smallest unit, and what a step brings. */
  itemQty?: Figure
  itemUnitName?: string
  materialQty?: Figure
  materialName?: string
  unitName?: string
  /** By the rule, and as the user may have changed it. */
  materialNumRel?: number
  materialNum?: number
}

const rowsOf = ({ materialDetail }: ClassicLine) => (materialDetail as Material[] | null | undefined) ?? []

/** How much of the goods there is, counted in each unit. */
function countIn(line: ClassicLine, unit?: string): number {
  const { salUnitConversion, midUnitConversion } = line
  const [large, middle, smallest] = [num(line.salUnitQty), num(line.midUnitQty), num(line.invUnitQty)]
  const inSmallest = toFixedRe(large * num(salUnitConversion))
  if (unit === 'sal') return large
  if (unit === 'mid') return middle + toFixedRe(inSmallest / num(midUnitConversion))
  return unit === 'inv' ? smallest + toFixedRe(middle * num(midUnitConversion)) + inSmallest : 0
}

/** The line with the materials that its quantities earn. */
export function withMaterials<L extends ClassicLine>(line: L): L {
  if (!rowsOf(line).length) return line
  const materialDetail = rowsOf(line)
    .filter(({ itemQty }) => num(itemQty))
    .map((row) => {
      const earned = Math.floor(countIn(line, row.itemUnitName) / num(row.itemQty)) * num(row.materialQty)
      return { ...row, materialNumRel: earned, materialNum: earned }
    })
  const materialPlacementContent = materialDetail
    .flatMap(({ materialName, materialNum, unitName }) =>
      materialNum ? `${materialName}×${materialNum}${unitName}` : [],
    )
    .join('、')
  return { ...line, materialDetail, materialPlacementContent }
}

const begun = (line: ClassicLine): ClassicLine => {
  if (line.isInitMaterial || !rowsOf(line).length) return line
  const counted = withMaterials(line)
  return { ...counted, materialDetailList: counted.materialDetail, isInitMaterial: true }
}

/** Works the materials of an entry out when it is first seen in the cart. Later they follow its quantities. */
export const withFirstMaterials = (entry: CartEntry): CartEntry =>
  isSet(entry) ? { ...entry, itemList: entry.itemList.map(begun) } : begun(entry)
