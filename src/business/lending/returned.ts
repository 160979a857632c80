import type { LentLine } from '@/api/lending'
import { num, qtyText, smallestQty, UNITS } from '@/domain/bill/units'
import type { ClassicLine } from '@/domain/classic/line'
import { toFixedRe } from '@/domain/rounding'

/** What is given back of a line, as its return is sent; at first nothing. */
export const NOTHING = {
  salUnitQty: 0,
  midUnitQty: 0,
  invUnitQty: 0,
  reTotalAmt: 0,
  reQtyStr: '',
  productionDate: '',
  flavorDesc: '',
  flavorID: '',
  remark: '',
}

/** Whether anything of a line is still owed. */
export const isOwed = ({ notReSalQty, notReMidQty, notReInvQty }: LentLine) =>
  num(notReSalQty) + num(notReMidQty) + num(notReInvQty) > 0

/** Whether more is given back than is owed, in whatever units. */
export const isTooMuch = (line: LentLine, entered: ClassicLine) =>
  smallestQty(entered) >
  smallestQty({
    ...line,
    salUnitQty: line.notReSalQty,
    midUnitQty: line.notReMidQty,
    invUnitQty: line.notReInvQty,
  })

/** The line with what is given back of it: the goods as they lie in the warehouse, under the number of the line. */
export const withReturn = (line: LentLine, entered: ClassicLine): LentLine => ({
  ...line,
  ...entered,
  id: line.id,
  reTotalAmt: entered.amt,
  reQtyStr: qtyText(entered),
})

/** What a return comes to. */
export function sumsOf(lines: readonly LentLine[]) {
  const total = (field: string) => toFixedRe(lines.reduce((sum, line) => sum + num(line[field]), 0))
  const [billSalQty = 0, billMidQty = 0, billInvQty = 0] = UNITS.map(({ qty }) => total(qty))
  return { billSalQty, billMidQty, billInvQty, totalAmt: total('reTotalAmt') }
}

/** "2大3小", or nothing. */
export const sizesText = ({
  billSalQty,
  billMidQty,
  billInvQty,
}: Omit<ReturnType<typeof sumsOf>, 'totalAmt'>) =>
  [`${billSalQty}大`, `${billMidQty}中`, `${billInvQty}小`].filter((text) => parseFloat(text) > 0).join('')
