/*
 * Checks how a counted number becomes points, with caps, a floor and figures given as texts, and
 * how the scores add up.
 */
import { expect, test } from 'vitest'
import { scoreOf, totalScoreOf, type ScoreRule } from './visitRating'

const capped = { weight: 2, maxSymbols1: '>=', maxComparisonValue1: '10', maxValue1: '20' }
/**
 * For a model shop 12 is not above 20, so it gets 12 × 2 = 24, although the ordinary cap would
 * hold.
 */
const forModels = { ...capped, maxSymbols2: '>', maxComparisonValue2: 20, maxValue2: 50 }
const floored = { weight: 2, minSymbols: '<', minComparisonValue: 3 }

// The cap is checked before the weight is used, so an empty number, counted as 0, can still earn 5
// points. An unknown sign never holds.
test.each<[string, ScoreRule, unknown, number, boolean?]>([
  ['points for each', capped, '5', 10],
  ['a cap', capped, 12, 20],
  ['a model shop has a cap of its own', forModels, 12, 24, true],
  ['below the floor', floored, 2, 0],
  ['on the floor', floored, 3, 6],
  ['an unknown sign', { ...capped, maxSymbols1: '≥' }, 12, 24],
  ['nothing typed', capped, '', 0],
  ['a cap that holds for nothing', { maxSymbols1: '=', maxComparisonValue1: 0, maxValue1: 5 }, '', 5],
  ['no binary remainder', { weight: 0.1 }, 3, 0.3],
  ['no rounding to cents', { weight: 0.125 }, 999_999, 124_999.875],
])('%s', (_, rule, number, score, isModelShop = false) =>
  expect(scoreOf(rule, number, isModelShop)).toBe(score),
)

test('the total has no binary remainder either', () =>
  expect(totalScoreOf([{ score: 0.1 }, { score: '0.2' }, { score: '' }])).toBe(0.3))
