import { expect, test } from 'vitest'
import { changedSettings, settingRows } from './billingSettings'

test('settings go back as the server knows them, and only a named choice carries a record', () => {
  const rows = settingRows(false)
  const select = { value: '7', text: '总仓' }
  Object.assign(rows[0]!, { radio: '2', select })
  Object.assign(rows[1]!, { radio: '1', select })
  const loaded = [
    { code: 'defaultSalWarehouse', value: '0', id: 5 },
    { code: 'defaultCustomer', remark: '3' },
    { code: 'unknown' },
  ]
  expect(changedSettings(loaded, rows)).toEqual([
    { code: 'defaultSalWarehouse', id: 5, value: '1', remark: '7', remarkName: '总仓' },
    { code: 'defaultCustomer', value: '2', remark: '', remarkName: '' },
  ])
})
