/*
 * Checks what `readFilter` makes of a filter page's answer: the fields to send and the summary in
 * words. The helpers below build one field each, in the shapes that lead to its different
 * branches.
 */
import { expect, test } from 'vitest'
import { readFilter } from './reportFilter'

const BILLS = [
  { value: 'XSD', text: '销售单' },
  { value: 'XST', text: '退货单' },
]
/**
 * An array with a list means ticked codes. They are sent in the order of ticking, but named in the
 * order of the list.
 */
const bills = (...selected: string[]) => ({
  billType: { submitName: 'billType', submitText: '单据状态', selected, list: BILLS },
})
const range = (...selected: string[]) => ({ range: { submitName: 'range', submitText: '日期', selected } })
const customers = (...ids: string[]) => ({
  customerID: {
    submitName: 'customerID',
    submitText: '客户名称',
    selected: ids.map((id) => `店${id}`).join(','),
    list: ids.map((value) => ({ value, text: `店${value}` })),
  },
})

// With only one of two days given, the summary leaves out the range; with nothing ticked, the
// label still appears, followed by no names.
test.each([
  [
    { ...customers('1', '2'), ...range('2026-05-01', '2026-05-31'), ...bills('XST', 'XSD') },
    { customerID: "'1','2'", billType: 'XST,XSD' },
    '客户名称：店1,店2； 日期：2026-05-01至2026-05-31； 单据状态：全部； ',
  ],
  [
    { ...customers(), ...range('', '2026-05-31'), ...bills('XST') },
    { customerID: '', billType: 'XST' },
    '单据状态：退货单； ',
  ],
  [{ ...bills() }, { billType: '' }, '单据状态：； '],
  [
    { billNo: { submitName: 'billNo', submitText: '单号', selected: 'XSD1' } },
    { billNo: 'XSD1' },
    '单号：XSD1； ',
  ],
])('a filter is sent and told as it was chosen (%#)', (answer, fields, summary) => {
  expect(readFilter(answer)).toMatchObject({ fields, summary })
})

test('an id that would end the quoted list is refused', () => {
  expect(() => readFilter(customers("1') OR ('1"))).toThrow()
})
