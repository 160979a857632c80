/*
 * Runs one form through `readScreen` with a field for each way it writes the request.
 */
import { expect, test } from 'vitest'
import { readScreen } from './filterScreen'

// Ticked ids win over the `selected` text: quoted in the request, a plain list in `chosen`. For
// "array", `selected` is an index, so 1 picks the second sort.
test('a filter page gives the request its fields and gets its own choices back', () => {
  const sorts = [
    { sortField: 'itemName', sortBy: 'ASC' },
    { sortField: 'entryDate', sortBy: 'DESC' },
  ]
  expect(
    readScreen({
      range: { submitName: 'range', selected: ['2026-01-01', '2026-01-31'] },
      label: { submitName: 'label', selected: '重点客户,有冷柜', check: ['801', '802'] },
      isEnabled: { submitName: 'isEnabled', selected: 'Y' },
      array: { submitName: 'array', selected: 1, list: sorts },
    }),
  ).toEqual({
    fields: {
      beginDate: '2026-01-01',
      endDate: '2026-01-31',
      label: "'801','802'",
      isEnabled: 'Y',
      sortField: 'entryDate',
      sortBy: 'DESC',
    },
    chosen: { range: ['2026-01-01', '2026-01-31'], label: ['801', '802'], isEnabled: 'Y', array: 1 },
  })
})
