/** How the counted number of a rating item becomes points. The server gives figures now as numbers, now as texts. */
export interface ScoreRule {
  /** Points for each. */
  weight?: Figure
  /** From where on an ordinary shop gets this many points instead. */
  maxSymbols1?: string | null
  maxComparisonValue1?: Figure
  maxValue1?: Figure
  /** The same for a model shop. */
  maxSymbols2?: string | null
  maxComparisonValue2?: Figure
  maxValue2?: Figure
  /** Up to where there is no point. */
  minSymbols?: string | null
  minComparisonValue?: Figure
}
export type Figure = number | string | null

const COMPARISONS = new Map<unknown, (value: number, bound: number) => boolean>([
  ['=', (value, bound) => value === bound],
  ['>', (value, bound) => value > bound],
  ['<', (value, bound) => value < bound],
  ['>=', (value, bound) => value >= bound],
  ['<=', (value, bound) => value <= bound],
])
const holds = (value: number, symbol: unknown, bound: unknown) =>
  COMPARISONS.get(symbol)?.(value, Number(bound)) ?? false

/** 0.1 × 3 is 0.30000000000000004; a score is not rounded beyond that. */
const withoutNoise = (score: number) => Number(score.toPrecision(12))

/** What is no number counts as nothing. */
const toNumber = (figure: unknown) => Number(figure) || 0

export function scoreOf(rule: ScoreRule, number: unknown, isModelShop: boolean): number {
  const count = toNumber(number)
  const [symbol, bound, most] = isModelShop
    ? [rule.maxSymbols2, rule.maxComparisonValue2, rule.maxValue2]
    : [rule.maxSymbols1, rule.maxComparisonValue1, rule.maxValue1]
  if (holds(count, symbol, bound)) return toNumber(most)
  if (holds(count, rule.minSymbols, rule.minComparisonValue)) return 0
  return withoutNoise(count * toNumber(rule.weight))
}

export const totalScoreOf = (items: readonly { score?: Figure }[]) =>
  withoutNoise(items.reduce((total, { score }) => total + toNumber(score), 0))
