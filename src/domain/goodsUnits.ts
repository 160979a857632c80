import { num, type Figure } from './bill/units'

/** How many units a goods has, and what they are called. */
export interface GoodsUnits {
  /** "1" the smallest alone, "2" with a large one, "3" with a middle one too. */
  unit: string
  invUnitName: string
  salUnitName: string
  conversion: Figure
  midUnitName: string
  midConversion: Figure
}

/** Goods with one unit name it as the large one, too. What isn't shown is not there. */
export const usedUnits = (units: GoodsUnits): GoodsUnits => ({
  ...units,
  ...(units.unit === '1' && { salUnitName: units.invUnitName, conversion: 1 }),
  ...(units.unit !== '3' && { midUnitName: '', midConversion: '' }),
})

const NAME = /^[\u4e00-\u9fa5A-Za-z]+$/

/** What is wrong with the units of a goods, if anything, and in which field. */
export function unitComplaint(units: GoodsUnits): readonly [keyof GoodsUnits, string] | undefined {
  const used = usedUnits(units)
  const { unit, invUnitName, salUnitName, conversion, midUnitName, midConversion } = used
  const [large, middle] = [num(conversion), num(midConversion)]
  if (!invUnitName) return ['invUnitName', '请输入小单位名称']
  if (unit !== '1' && !salUnitName) return ['salUnitName', '请输入大单位名称']
  if (unit === '3' && !midUnitName) return ['midUnitName', '请输入中单位名称']
  const odd = (['invUnitName', 'salUnitName', 'midUnitName'] as const).find(
    (name) => used[name] && !NAME.test(used[name]),
  )
  if (odd) return [odd, '请输入正确的单位名称']
  if (unit === '2' && !large) return ['conversion', '请输入单位转换比']
  if (unit === '3' && !midConversion) return ['midConversion', '请输入单位转换比']
  if (invUnitName === salUnitName && large > 1) return ['conversion', '大小单位名称一样时,转换比必须为1']
  if (invUnitName !== salUnitName && large === 1) return ['conversion', '转换比为1时,大小单位名称必须一样']
  if (!midUnitName) return undefined
  if (midUnitName === salUnitName || midUnitName === invUnitName)
    return ['midUnitName', '中单位名称不能和大单位名称、小单位名称一样']
  if (middle <= 1) return ['midConversion', '中单位转换比必须大于1且不能大于大单位转换比的正整数']
  return middle >= large ? ['midConversion', '中单位转换比不能大于大单位转换比'] : undefined
}
