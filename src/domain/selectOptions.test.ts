/*
 * Looks codes and labels up in the fixed tables, then replaces the rows of one. The tables are
 * shared by all instances in the module, so the replaced billStatus rows stay for whatever runs
 * later in this file.
 */
import { expect, test, vi } from 'vitest'
import { SelectOptions } from './selectOptions'

test('a table offers its rows, and finds them by code or label', () => {
  const forms = new SelectOptions('ConvertType')
  expect(forms.getOptions(['ConvertType_A']).map(({ label }) => label)).toEqual(['商品', '现金'])
  // The index counts all rows of the table, also those that getOptions was asked to leave out.
  expect(forms.getOptionsItem('ConvertType_C')).toEqual({ label: '现金', value: 'ConvertType_C', index: 2 })
  expect(forms.getValue('商品')).toBe('ConvertType_B')
  expect(new SelectOptions('StatusType').getLabel('REVIEW')).toBe('已审核')
})

test('what is not in the table gives empty answers and is logged', () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {})
  const states = new SelectOptions('StatusType')
  expect([
    states.getIndex('x'),
    states.getLabel('x'),
    states.getValue('x'),
    states.getOptionsItem('x'),
  ]).toEqual([-1, '', '', {}])
  // Each of the four lookups logs once.
  expect(log.mock.calls).toEqual(Array(4).fill(['没有此项数据']))
})

test('new rows are there for everyone who uses the table', () => {
  const other = new SelectOptions('billStatus')
  new SelectOptions('billStatus').setOptions([{ label: '新', value: 'NEW' }])
  expect(other.getOptions()).toEqual([{ label: '新', value: 'NEW' }])
})
