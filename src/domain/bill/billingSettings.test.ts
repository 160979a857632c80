/*
 * Checks that `changedSettings` walks the loaded settings and takes value, remark and remarkName
 * from the row of the same code.
 */
import { expect, test } from 'vitest'
import { changedSettings, type SettingRow } from './billingSettings'

test('settings go back as the server knows them, and only a named choice carries a record', () => {
  const row = (code: string, radio: string): SettingRow => ({
    text: '',
    word: '',
    tag: 'warehouse',
    code,
    radio,
    select: { value: '7', text: '总仓' },
  })
  const loaded = [
    { code: 'defaultSalWarehouse', value: '0', id: 5 },
    { code: 'defaultCustomer', remark: '3' },
    { code: 'unknown' },
  ]
  // The order of `loaded` wins over that of the rows; "unknown" has no row and drops out, and
  // radio "2" clears the remark "3".
  expect(changedSettings(loaded, [row('defaultCustomer', '2'), row('defaultSalWarehouse', '1')])).toEqual([
    { code: 'defaultSalWarehouse', id: 5, value: '1', remark: '7', remarkName: '总仓' },
    { code: 'defaultCustomer', value: '2', remark: '', remarkName: '' },
  ])
})
