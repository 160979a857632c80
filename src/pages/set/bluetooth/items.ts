/** Bar codes on a receipt: whether their figures are printed, of which units, and whether as pictures. */
export const TEXT = 'printBarCodeTextIsShow'
export const PICTURE = 'printBarCodeIsShow'
export const UNITS = [
  { item: 'salBarCodeIsShow', text: '大单位' },
  { item: 'midBarCodeIsShow', text: '中单位' },
  { item: 'invBarCodeIsShow', text: '小单位' },
]
const SMALLEST = UNITS[2]!.item

const isUnit = (item: string) => UNITS.some((unit) => unit.item === item)

/** What is ticked after a tap on one item: bar codes need a unit, and a unit needs bar codes. */
export function toggled(ticked: readonly string[], item: string): string[] {
  if (ticked.includes(item)) {
    const left = ticked.filter((each) => each !== item && !(item === TEXT && isUnit(each)))
    return isUnit(item) && !left.some(isUnit) ? left.filter((each) => each !== TEXT) : left
  }
  const more = [...ticked, item]
  if (item === TEXT && !ticked.some(isUnit)) more.push(SMALLEST)
  if (isUnit(item) && !ticked.includes(TEXT)) more.push(TEXT)
  return more
}
