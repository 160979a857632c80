import { SOURCES } from '@/api/filterSources'
import { getAddDate, getNowFormatDate } from '@/domain/dates'
import type { Choice } from '@/domain/choice'
import { datePresets, MORE, type ChooserOptions, type Criterion } from '@/domain/filterCriteria'
import { quotedId } from '@/domain/quotedIds'

/**
 * The filters that many lists share, by name. A list puts them into the record that it gives `useFilters`, and adds
 * what is its own: `{ customer: customers(), shop: { ...customers('shopID'), placement: 'in' } }`.
 */

/** Up to today. With a number of days the list begins with these, and "清除" brings them back. */
export const dates = (days?: number, now = new Date()): Criterion => ({
  type: 'date-picker',
  placement: 'out',
  submitName: 'beginDate-endDate',
  submitText: '日期范围',
  ...(days !== undefined && {
    defaultDay: days,
    selected: [getAddDate(-days, now), getNowFormatDate(now)],
  }),
})

/**
 * The period in a bar that tells which one it is. Of two shortcuts with the same days the later one is told: "本月" on the
 * first of a month. "清除" leaves it.
 */
export const period = (days = 0, now = new Date()): Criterion => ({
  ...dates(days, now),
  submitText: '请选择',
  summaryText: '日期',
  title: '日期',
  presets: (today) => datePresets(today).reverse(),
  otherDates: '范围',
  isKept: true,
})

/** Several records, whose ids the server reads in quotes. */
export const several = (submitName: string, submitText: string, more: Criterion = {}): Criterion => ({
  type: 'select',
  submitName,
  submitText,
  selectFormat: quotedId,
  ...more,
})

export const customers = (field = 'customerID', label = '客户名称') =>
  several(field, label, { commonName: 'customer', placement: 'out' })

/** One by one, or by department. */
export const staff = (field = 'salesmanID', label = '业务员') =>
  several(field, label, { type: 'select-radio', ...SOURCES.staff, showSearch: true })

export const warehouses = (field = 'warehouseID', label = '仓库') =>
  several(field, label, { commonName: 'warehouse' })

export const vehicles = (field = 'vehicleID', label = '配送车辆') =>
  several(field, label, { prop: 'vehicle' })

export const goods = (field = 'itemID', label = '商品') => several(field, label, { commonName: 'item' })

/** Records of one source, whose ids go out joined by commas; `withLists` makes lists of them. */
export const chooser = (label: string, source: ChooserOptions, options?: Criterion): Criterion => ({
  type: 'select',
  placement: 'in',
  submitText: label,
  title: `选择${label}`,
  ...source,
  ...options,
})

/** Some of a few fixed words. */
export const among = (field: string, label: string, options: Choice[] = []) =>
  several(field, label, { options })

/** Words by the letters that stand for them. */
export const lettered = (...texts: string[]): Choice[] =>
  texts.map((text, at) => ({ value: String.fromCharCode(65 + at), text }))

export const typed = (field: string, label: string): Criterion => ({
  type: 'input',
  submitName: field,
  submitText: label,
})

export const printed: Criterion = { type: 'radio', prop: 'isPrintEd' }

/** Opens the panel with everything that has no place in the bar. */
export const more: Criterion = { prop: MORE, placement: 'out' }
