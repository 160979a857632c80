/*
 * Checks how the transfer report's filter opens, and how an answer of the filter page becomes
 * query fields, remembered choices and a summary.
 */
import { expect, test } from 'vitest'
import type { FilterAnswer } from '@/domain/reportFilter'
import { firstFilter, readMoveFilter } from './filter'

const entry = (submitName: string, submitText: string, more: object) => ({
  [submitName]: { submitName, submitText, selected: '', ...more },
})
const ways = (selected: string[], word: string) => entry('isOrderMove', '调拨类型', { selected, word })

// The query gets the quoted value '1002', the summary the name, and the whole list entry is kept
// for reopening the filter. The ways come last in the summary.
test('the applicant is asked for, told and handed back', () => {
  const list = [{ value: '1002', text: '林小燕' }]
  const entryUserID = entry('entryUserID', '申请人', { selected: '林小燕', list })
  const answer = { ...entryUserID, ...ways(['Y', 'A'], '订单装车,退货审核') } as FilterAnswer
  expect(readMoveFilter(false)(answer)).toMatchObject({
    fields: { entryUserID: "'1002'", isOrderMove: "'Y','A'", moveType: '' },
    chosen: { entryUserID: list, isOrderMove: ['Y', 'A'] },
    summary: '申请人：林小燕； 调拨类型：订单装车,退货审核； ',
  })
})

// An answer without ticks must clear the opening 'N' and not fall back to it, while `moveType`
// keeps its 'A'.
test('without a way all are meant; who comes from the work-bench stays there', () => {
  expect(firstFilter(true).fields).toEqual({ isOrderMove: "'N'", moveType: 'A' })
  expect(readMoveFilter(true)(ways([], '') as FilterAnswer)).toMatchObject({
    fields: { isOrderMove: '', moveType: 'A' },
    chosen: { isOrderMove: [], moveType: 'A' },
    summary: '',
  })
})
