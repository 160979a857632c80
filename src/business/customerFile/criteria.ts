/*
 * Describes the filter of the customer list as data: a date range, choosers that take several
 * values, and radio groups. Two helpers give criteria of a kind the same shape, so an entry adds
 * only its label and its choices, and `satisfies` checks the entries while keeping their exact
 * keys.
 */
import { PRICE_PLANS } from '@/api/customerFile'
import { SOURCES } from '@/api/filterSources'
import { more, several } from '@/components/filter/criteria'
import type { ChooserOptions, Criterion } from '@/domain/filterCriteria'
import type { Choice } from '@/domain/choice'
import { ASSIGNMENTS, REVIEWS, STATES } from './states'

/**
 * These settings stand after the spread source, so they win over its own.
 */
const chosen = (field: string, label: string, source: ChooserOptions) =>
  several(field, label, { ...source, isMultiple: true, isNextPage: false, pageParams: 'page' })

/** The first is usual. */
const radio = (label: string, choices: readonly Choice[]): Criterion => ({
  type: 'radio',
  submitText: label,
  usual: choices[0]!.value,
  options: choices.map(({ value, text }) => ({ value, text, word: text })),
})

/** What the list of customers is narrowed down to. */
export const customerCriteria = {
  more,
  created: {
    type: 'date-picker',
    submitName: 'beginDate-endDate',
    submitText: '建档时间',
    title: '建档时间',
  },
  classifyID: chosen('classifyID', '客户类别', SOURCES.customerTypes),
  itemcodePriceID: chosen('itemcodePriceID', '价格方案', PRICE_PLANS),
  label: chosen('label', '客户标签', SOURCES.customerLabels),
  isEnabled: radio('客户状态', STATES),
  isUsePricePlan: radio('是否对应价格体系', ASSIGNMENTS),
  isConfirmed: radio('审核状态', REVIEWS),
} satisfies Record<string, Criterion>
