import type { BillType } from '../bill/billType'
import { isOn, type Fields } from './fields'

/**
 * The rows of a receipt, for paper and screen, written as they look:
 *
 *     '^{customerName}'                   centred, with a field of the record
 *     '*销售单{(billStatus)}'              a title in a line; the field in brackets, if it holds anything
 *     '-' and '*'                         a line; on paper made of these signs
 *     '出：{outName} | 入：{inName}'       left and right
 *     '仓库：{warehouseName?}'             gone when the field is empty
 *     '[signer,boss]签收人：'              only with the print flag of one of these items
 *     '[!signer,boss]签收人：'             only with none of them
 *     '{salPrice!}{invPrice!}'            each only with its own flag
 */
export interface BillLayout {
  head: string[]
  /** The rows of one line. */
  card: string[]
  foot: string[]
}

/** Types without a layout here, for paper or screen: if they are printed at all, then by a model of the enterprise. */
export const MODEL_ONLY = {
  ZHD: undefined,
  FX: undefined,
  DH: undefined,
  FYD: undefined,
  SKD: undefined,
  SKJ: undefined,
  JHD: undefined,
  JRD: undefined,
  JOD: undefined,
  FHD: undefined,
  FOD: undefined,
  TZD: undefined,
  WLTF: undefined,
  WLHS: undefined,
} satisfies Partial<Record<BillType, undefined>>

/** One text of a layout; nothing when it is not to be seen. */
export function textOf(item: string, record: Fields, flags: Fields): string | undefined {
  const [conditions] = /^(\[!?[\w,]+\])*/.exec(item)!
  for (const [, not, names] of conditions.matchAll(/\[(!?)([\w,]+)\]/g))
    if (names!.split(',').some((name) => isOn(flags, name)) === !!not) return

  let isGone = false
  const text = item
    .slice(conditions.length)
    .replace(/\{( ?\(|)(\w+)\)?([?!]?)\}/g, (_, bracket: string, field: string, mark: string) => {
      const value = String(record[field] ?? '')
      if (mark === '?' && !value) isGone = true
      if (mark === '!' && !isOn(flags, field)) return ''
      return bracket && value ? `${bracket}${value})` : value
    })
  return isGone ? undefined : text
}

export const UNIT_PRICES = ['salPriceFormat', 'midPriceFormat', 'invPriceFormat']

/** The lines with their numbers, and with quantity and price in the units that the enterprise wants. */
export function numbered(lines: readonly Fields[], flags: Fields): Fields[] {
  const qty = isOn(flags, 'invQtyFormat') ? 'invQtyFormat' : 'billQtyFormat'
  const prices = isOn(flags, 'priceFormat')
    ? ['priceFormat']
    : UNIT_PRICES.filter((price) => isOn(flags, price))
  return lines.map((line, index) => ({
    ...line,
    number: index + 1,
    // A quantity in words is empty when there is none.
    qty: line[qty] === '' ? 0 : line[qty],
    price: prices.map((price) => line[price] ?? '').join(''),
  }))
}
