import { expect, test } from 'vitest'
import { blankOrder, missingIn, typedNumber, withPlace, withStop, withSwap } from './freight'

test.each([
  ['', '0'],
  [0, '0'],
  ['-3', '0'],
  ['2.567', '2.56'],
  ['007', '7'],
  ['5', '5'],
  ['0.50', '0.50'],
  ['5.', '5'],
])('"%s" goes out as the text "%s"', (typed, sent) => {
  expect(typedNumber(typed)).toBe(sent)
})

test('places change, and what the points are called stays', () => {
  const place = (address: string, latitude: number) => ({ address, latitude, longitude: 118 })
  const route = withStop(blankOrder(1).locationList)
  const placed = withPlace(withPlace(route, 0, place('码头', 24)), 1, place('仓库', 25))
  expect(withSwap(placed, 0).map(({ typeName, address, latitude }) => [typeName, address, latitude])).toEqual(
    [
      ['始发地', '仓库', 25],
      ['途径地', '码头', 24],
      ['目的地', '', null],
    ],
  )
})

test('cargo needs a price, and a vehicle no weight', () => {
  const times = { loadingStartTime: '2024-05-06 14:00', unloadingStartTime: '2024-05-06 10:00' }
  const contact = { contactsPerson: '张大勇', contactsPhone: '13800000004' }
  const cargo = { ...blankOrder(1), ...times, ...contact, goodsName: '纯净水' }
  expect(missingIn({ ...cargo, bidPrice: '0' }, 1)).toBe('请正确填写出价金额')
  expect(missingIn({ ...cargo, bidPrice: '0.5' }, 1)).toBeUndefined()
  expect(missingIn({ ...blankOrder(2), ...times, ...contact, vehicleModel: '1' }, 2)).toBeUndefined()
})
