import { num, type Figure } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'
import { GENERAL_BRAND, type BrandRow } from './payment'

/**
 * What a bill is settled with: money now, a debt, what was paid in advance and, with a supplier, his vouchers. Together
 * they are its net amount.
 */
export interface ClassicParts {
  payAmt: number
  arrearAmt: number
  prePayAmt: number
  prizeAmt: number
}
export type ClassicPart = keyof ClassicParts

/** Which part comes first: its place in this list. It takes what the others leave. */
export type Priority = 0 | 1 | 2
export const BY_PRIORITY = ['payAmt', 'arrearAmt', 'prePayAmt'] as const

/** The most that a part can be. What is beyond it is paid with money. */
export type Caps = Partial<ClassicParts>
interface Terms {
  net: number
  priority: Priority
  caps: Caps
}

const NOTHING: ClassicParts = { payAmt: 0, arrearAmt: 0, prePayAmt: 0, prizeAmt: 0 }
const PARTS = Object.keys(NOTHING) as ClassicPart[]

/** `part` takes all that is left of the net amount. */
function withRest(parts: ClassicParts, part: ClassicPart, { net, caps }: Terms): ClassicParts {
  const rest = toFixedRe(net - PARTS.reduce((sum, each) => sum + parts[each], 0))
  const taken = Math.min(rest, caps[part] ?? Infinity)
  const filled = { ...parts, [part]: toFixedRe(parts[part] + taken) }
  return { ...filled, payAmt: toFixedRe(filled.payAmt + rest - taken) }
}

export const fillParts = (net: number, priority: Priority, caps: Caps = {}) =>
  withRest(NOTHING, BY_PRIORITY[priority], { net, priority, caps })

/**
 * The parts after one of them was typed. The part that comes first makes up for it; where that was typed itself, the
 * bill is divided anew. `over`: it was more than the other parts leave.
 */
export function editPart(
  parts: ClassicParts,
  part: ClassicPart,
  typed: Figure,
  terms: Terms,
): { parts: ClassicParts; over: boolean } {
  const { net, priority, caps } = terms
  const first = BY_PRIORITY[priority]
  const isFirst = part === first
  // Where advances come first, vouchers go before them and before the money.
  const isBeforeMoney = part === 'prizeAmt' && first === 'prePayAmt'
  const kept = PARTS.filter(
    (each) => !isFirst && each !== part && each !== first && !(isBeforeMoney && each === 'payAmt'),
  )
  const others = { ...NOTHING, ...Object.fromEntries(kept.map((each) => [each, parts[each]])) }
  const room = toFixedRe(net - kept.reduce((sum, each) => sum + parts[each], 0))
  const amount = Math.max(0, toFixedRe(num(typed)))
  const cap = caps[part] ?? Infinity
  // Where advances come first, all of them are used as long as the money needn't change for it.
  const isUsedUp = isFirst && part === 'prePayAmt' && toFixedRe(net - parts.payAmt) >= cap
  const taken = Math.min(isUsedUp ? cap : amount, room, cap)

  const balancing = !isFirst ? first : part === 'payAmt' ? 'arrearAmt' : 'payAmt'
  return {
    parts: withRest({ ...others, [part]: taken }, balancing, terms),
    over: (isBeforeMoney ? Math.min(amount, cap) : amount) > room,
  }
}

export const isGeneralBrand = ({ financialBrandID }: BrandRow) => financialBrandID === GENERAL_BRAND

/**
 * Shares of an amount for the financial brands, in the order of the rows: each is filled to its cap. What no brand
 * takes goes to the general one, so that the shares add up.
 */
function sharesOf(rows: readonly BrandRow[], amount: number, capOf: (row: BrandRow) => number): number[] {
  let left = amount
  const shares = rows.map((row) => {
    if (left <= 0) return 0
    const share = toFixedRe(Math.min(left, capOf(row)))
    left = toFixedRe(left - share)
    return share
  })
  const general = rows.findIndex(isGeneralBrand)
  return shares.map((share, at) => (at === Math.max(0, general) ? toFixedRe(share + left) : share))
}

/** What the enterprise wants on the general brand alone. */
export interface BrandRights {
  isArrearDefaultSynthesis?: string
  isPrePayDefaultSynthesis?: string
}

/** Debts and advances of a bill, spread over the brands. An empty share is the text "0". */
export function spreadParts(
  rows: readonly BrandRow[],
  { arrearAmt, prePayAmt }: ClassicParts,
  isRefund: boolean,
  { isArrearDefaultSynthesis, isPrePayDefaultSynthesis }: BrandRights,
): BrandRow[] {
  const debts = sharesOf(rows, arrearAmt, (row) => (isArrearDefaultSynthesis === 'Y' ? 0 : num(row.totalAmt)))
  const advances = sharesOf(rows, prePayAmt, (row) => {
    if (isPrePayDefaultSynthesis === 'Y') return 0
    return isRefund ? Infinity : num(row.oldPrePayAmt)
  })
  return rows.map((row, at) => ({ ...row, arrearAmt: debts[at] || '0', prePayAmt: advances[at] || '0' }))
}
