/*
 * Checks how prices follow the number of bottles in a pack, through typing, dropping a unit and
 * merging an edit. The tests change the goods, call `convert` as the form does, and read the rows.
 */
import { expect, test } from 'vitest'
import { ref } from 'vue'
import { usePrices } from './prices'

/** Cartons of 24 bottles for 240. */
function soda() {
  const goods = ref<Parameters<typeof usePrices>[0]['value']>({
    ...{ salUnitName: '箱', midUnitName: '', conversion: 24, midConversion: null },
  })
  const prices = usePrices(goods)
  const standard = { columnName: 'SalPrice', columnText: '标准价' }
  prices.open([{ ...standard, salUnitPrice: '', midUnitPrice: '', invUnitPrice: '' }])
  // Typing 240 for a carton of 24 makes the bottle 240 / 24 = 10.
  prices.change(prices.rows.value[0]!, 'salUnitPrice', '240')
  return {
    ...prices,
    change(fields: Partial<typeof goods.value>) {
      goods.value = { ...goods.value, ...fields }
      prices.convert()
    },
    price: (unit: 'sal' | 'inv') => prices.rows.value[0]![`${unit}UnitPrice`],
  }
}

// Without a large unit the conversion of 1 is passed over, so the bottle stays at 10. The new unit
// then follows from it: 12 × 10 = 120.
test('the bottle keeps its price when the carton goes, and makes that of another one', () => {
  const { change, drop, price } = soda()
  drop('salUnitPrice')
  change({ salUnitName: '', conversion: 1 })
  expect(price('inv')).toBe(10)
  change({ salUnitName: '件' })
  change({ conversion: '12' })
  expect([price('sal'), price('inv')]).toEqual([120, 10])
})

test('prices wait for another number, and then follow the one that was typed', () => {
  const { change, price, rows } = soda()
  // 230 is deliberately not 24 × 10, so that any needless reckoning would show up as 240.
  rows.value = [{ ...rows.value[0]!, salUnitPrice: 230, typed: undefined }]
  // Emptied, and typed again.
  for (const conversion of ['', '24']) change({ conversion })
  // The empty text was ignored and 24 equals the former number, so nothing was reckoned.
  expect([price('sal'), price('inv')]).toEqual([230, 10])
  change({ conversion: '12' })
  expect([price('sal'), price('inv')]).toEqual([120, 10])
})

test('prices that others have raised hold for the pack of 6 that was added meanwhile; one that was typed stays', () => {
  const row = (
    columnName: string,
    salUnitPrice: number,
    midUnitPrice: number | '',
    invUnitPrice: number,
  ) => ({
    ...{ columnName, columnText: columnName, salUnitPrice, midUnitPrice, invUnitPrice },
  })
  const goods = ref<Parameters<typeof usePrices>[0]['value']>({
    ...{ salUnitName: '箱', midUnitName: '', conversion: 24, midConversion: null },
  })
  const by = { conversion: 24, midConversion: '' }
  const opened = { rows: [row('standard', 48, '', 2), row('retail', 72, '', 3)], by }
  const { open, change, convert, merge, rows } = usePrices(goods)
  open(opened.rows)
  // A bottle at 4 makes the carton 24 × 4 = 96.
  change(rows.value[1]!, 'invUnitPrice', '4')
  goods.value = { ...goods.value, midUnitName: '提', midConversion: '6' }
  convert()
  const current = { rows: [row('standard', 60, '', 2.5), row('retail', 120, '', 5)], by }
  // The untouched standard price takes the raised 2.5, and its pack follows with 6 × 2.5 = 15. The
  // typed retail price keeps 4, with 6 × 4 = 24 for the pack, against the 5 stored meanwhile.
  expect(merge(opened, current)).toMatchObject([row('standard', 60, 15, 2.5), row('retail', 96, 24, 4)])
})
