/*
 * Checks where the watermark's texts are placed, what they say when facts are missing, and how far
 * the overlay is scaled down. A fixed clock and a made-up text measure keep the positions the same
 * on every machine.
 */
import { expect, test } from 'vitest'
import { layOutWatermark, type PhotoFacts } from './watermark'

const PORTRAIT = { width: 780, height: 1040 }
/**
 * Months count from 0, so 4 is May.
 */
const SUNDAY = new Date(2024, 4, 5, 9, 7)
/**
 * Each letter is 14 wide. A portrait allows 780 / 2 - 100 = 290, so 20 letters (280) fit and 21
 * (294) don't.
 */
const measure = (text: string) => 14 * text.length
const layOut = (facts: PhotoFacts, size = PORTRAIT) => layOutWatermark(facts, SUNDAY, size, measure)

test('the lines stand above each other, with spread labels and wrapped texts', () => {
  const { lines, badgeTop } = layOut({
    userName: '林小燕',
    customerName: '鹭江便利店',
    // 20 letters fit.
    locationInfo: { address: '一'.repeat(45), agreementTheme: '堆头(按月返利)' },
  })
  // Texts with the same y form one row. The lines are made from the bottom up, hence the sorting
  // by y below.
  const rows = new Map<number, string>()
  for (const { text, x, y } of lines) rows.set(y, `${rows.get(y) ?? ''} ${x} ${text}`)
  expect([...rows].sort(([a], [b]) => a - b)).toEqual([
    [684, ' 30 门 114 店：鹭江便利店'],
    [728, ' 30 协议主题：堆头(按月返利)'],
    [784, ` 30 当前定位：${'一'.repeat(20)}`],
    [824, ` 170 ${'一'.repeat(20)}`],
    [864, ` 170 ${'一'.repeat(5)}`],
    [916, ' 30 拍 72 照 114 人：林小燕'],
    [956, ' 30 时 114 间：2024-05-05 09:07 星期日'],
  ])
  expect(badgeTop).toBe(590)
})

test('without an address, photographer or shop no made-up one is written', () => {
  const { lines } = layOut({ locationInfo: { address: '' } })
  expect(lines.map(({ text }) => text).join('')).toBe('时间：2024-05-05 09:07 星期日拍照人：门店：')
})

// Empty texts become 0 and missing values NaN; neither counts as a measured coordinate.
test.each<[PhotoFacts['locationInfo'], string | undefined]>([
  [{ lng: 118.08, lat: '24.4773475' }, '已验证时间地点真实 (经纬度：118.08000，24.47735)'],
  [{ lng: '', lat: '' }, undefined],
  [undefined, undefined],
])('a photo taken at %o is proven by "%s"', (locationInfo, proof) => {
  expect(layOut({ locationInfo }).proof).toBe(proof)
})

const LONG = { address: '一'.repeat(100) }
// Without an address the overlay is 234 high. The flat landscape wraps its address into five lines
// and needs 474 of 400, hence 0.5.
test.each([
  ['a portrait', PORTRAIT, {}, 1],
  ['a small portrait under a long address', { width: 600, height: 620 }, LONG, 0.75],
  ['a landscape', { width: 780, height: 585 }, {}, 0.75],
  ['a flat landscape under a long address', { width: 780, height: 400 }, LONG, 0.5],
])('%s', (_, size, locationInfo, scale) => {
  expect(layOut({ locationInfo }, size).scale).toBe(scale)
})
