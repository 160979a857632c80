/*
 * Keeps the search state of an order list and turns it into the form's fields, the query for the
 * server and a one-line summary. The pairs of name and label for the plain texts drive both the
 * form and the summary, while customer and dates keep the shape their controls need until the
 * query flattens them.
 */
import type { OrderFilter } from '@/api/mall'
import type { RecordField } from '@/components/RecordForm.vue'
import type { Choice } from '@/domain/choice'
import type { DateRange } from '@/domain/dates'
import { namesOf } from '@/domain/values'
import { pickOne } from '@/use/picker'

type Texts = Omit<OrderFilter, 'beginDate' | 'endDate' | 'memberId'>
export type Filters = Texts & { member: readonly Choice[]; dates: DateRange }

export const EMPTY: Filters = {
  member: [],
  dates: ['', ''],
  orderSn: '',
  driverName: '',
  driverTelephone: '',
  licensePlateNumber: '',
}

const TEXTS: [name: keyof Texts, label: string][] = [
  ['orderSn', '订单号'],
  ['driverName', '司机'],
  ['driverTelephone', '司机电话'],
  ['licensePlateNumber', '车牌号'],
]

/** Only the company asks who has ordered: a buyer sees his own. */
export const fieldsFor = (isBuyer: boolean): RecordField<keyof Filters>[] => [
  { name: 'dates', label: '日期', kind: 'range' },
  ...(isBuyer ? [] : [{ name: 'member' as const, label: '下单客户', choose: pickOne('mallMember') }]),
  ...TEXTS.map(([name, label]) => ({ name, label })),
]

/**
 * Just the first member is sent, as a string: `[{ value: 7 }]` gives memberId '7', and an empty
 * list gives ''.
 */
export const queryOf = ({ member, dates, ...texts }: Filters): OrderFilter => ({
  beginDate: dates[0] ?? '',
  endDate: dates[1] ?? '',
  memberId: String(member[0]?.value ?? ''),
  ...texts,
})

/**
 * Parts without a value vanish, and a range needs both its ends to be shown. With nothing but
 * orderSn 12 the result is "订单号：12； ".
 */
export const summaryOf = (filters: Filters): string =>
  [
    ['下单客户', namesOf(filters.member, '')],
    ['日期', filters.dates[0] && filters.dates[1] && filters.dates.join('至')],
    ...TEXTS.map(([name, label]) => [label, filters[name]]),
  ]
    .map(([label, value]) => (value ? `${label}：${value}； ` : ''))
    .join('')
