import type { Choice } from '@/domain/choice'
import { getAddDate, getNowFormatDate, shortcutRange, type DateRange, type DateShortcut } from './dates'

/** Where a bottom-sheet chooser finds its rows, and how it lets the user choose. */
export interface ChooserOptions {
  /** The server path of the rows; without one the rows are fixed. */
  url?: string
  /** Further fields of the request. */
  queryForm?: object
  showSearch?: boolean
  isMultiple?: boolean
  /** The path answers page by page. */
  isNextPage?: boolean
  /** Names the request field that takes the page's number; `page` and `current` both when missing. */
  pageParams?: string
  /** The rows lie in `records` of the answer's data, or in that of its `pageData`. */
  isNewQuery?: boolean
  /** The fields of a row that become its `value` and `text`. */
  valueKey?: string
  textKey?: string
  /** One more request field that takes the search text. */
  searchKey?: string
  isTree?: boolean
  /** Where a node holds its children. */
  childKey?: string
  /** The tree starts expanded. */
  showChild?: boolean
  /** Nodes are ticked one by one, and a tick is the answer. */
  checkStrictly?: boolean
  /** The first node stands for "all" and is left out. */
  isHideAll?: boolean
}

/** What a bottom-sheet chooser is opened with. */
export interface ChooserSheet extends ChooserOptions {
  title?: string
  /** The rows chosen so far. */
  selectDataList?: Choice[]
  /** The rows, when no path is given. */
  tableData?: Choice[]
  /** One of them is always chosen: a tap takes none away, and closing changes nothing. */
  isRadio?: boolean
  /** The page's own name for what is being chosen. */
  tag?: string
  /** In the search field, which is there with a path and `showSearch`. */
  placeholder?: string
  /** Of the button that takes all ticks back; "清除". */
  clearText?: string
  /** A button that adds a row; after it the rows are asked for again. */
  addition?: { text: string; run(): Promise<unknown> }
}

export interface DatePreset {
  text: string
  beginDate: string
  endDate: string
}

/** One filter of a list, as its page describes it. */
export interface Criterion extends ChooserOptions {
  /** Its id, by which it takes a preset; its name in the page's record when missing. */
  prop?: string
  /** The request field, `prop` when missing; two for a range of dates, as in "beginDate-endDate". */
  submitName?: string
  type?:
    | 'input'
    | 'input-search'
    | 'select'
    | 'tree-select'
    | 'select-radio'
    | 'radio'
    | 'date-picker'
    | 'date'
    | 'single-check'
    | 'custom'
  /** "out" stands in the bar, everything else in the panel. */
  placement?: 'out' | 'in' | ''
  submitText?: string
  /** Heads its popup, or stands in the summary, where the label says something else. */
  title?: string
  summaryText?: string
  /** What its row in the panel shows of nothing. */
  emptyText?: string
  /** "清除" leaves it as it is. */
  isKept?: boolean
  hide?: boolean
  selected?: string | number | DateRange
  /** What a radio stands on without `selected`, and after "清除". It filters like the others, but isn't told. */
  usual?: string | number
  list?: Choice[]
  word?: string
  options?: { value: string | number; text: string; word?: string }[]
  /** A preset for a criterion that has an id of its own. */
  commonName?: 'customer' | 'salesman' | 'warehouse' | 'item'
  /** What a chosen row adds to `selected` and to `word`. */
  selectFormat?(row: Choice): string | number
  selectFormatText?(row: Choice): string
  /** The date shortcuts on a day. The first one with the chosen dates names them. */
  presets?(now: Date): DatePreset[]
  /** What all other dates are called. */
  otherDates?: string
  /** The dates that it begins with are called so, whatever they are. */
  isNameless?: boolean
  /** Months that the calendar reaches back and forward. */
  limit?: number | string
  nextLimit?: number | string
  /** "清除" brings back the range from so many days ago to today. */
  defaultDay?: number | string
  /** The value while no box is ticked. */
  defaultValue?: string
  checked?: (string | number)[]
}

/** A criterion with its defaults and its preset. */
export interface FilterEntry extends Criterion {
  prop: string
  submitName: string
  submitText: string
  hide: boolean
  selected: string | number | DateRange
  list: Choice[]
  word: string
  /** What "清除" brings back. */
  initial?: Pick<FilterEntry, 'list' | 'selected' | 'word'>
}

export const MORE = 'more'
const SHORTCUTS: DateShortcut[] = ['今天', '昨天', '近7天', '本月', '上月', '近30天']

export const datePresets = (now: Date): DatePreset[] =>
  SHORTCUTS.map((text) => {
    const [beginDate, endDate] = shortcutRange(text, now)
    return { text, beginDate, endDate }
  })

export const rangeOf = ({ selected }: Criterion): DateRange => (Array.isArray(selected) ? selected : ['', ''])

/** What the bar shows of a range: the name of its shortcut on that day, or the label for none. */
export function rangeLabel(entry: FilterEntry, now: Date) {
  const { presets = datePresets, otherDates = '日期', isNameless, submitText } = entry
  const [begin, end] = rangeOf(entry)
  if (!begin && !end) return submitText
  const shortcut = presets(now).find(({ beginDate, endDate }) => beginDate === begin && endDate === end)
  return (!isNameless && shortcut?.text) || otherDates
}

/** Categories with the chosen kinds of each: "饮料(果汁,茶饮料),乳品". */
function groupedText(rows: readonly Choice[]) {
  const groups = new Map<string, string[]>()
  for (const { text, parents } of rows) {
    const [top] = (parents ?? []) as { text: string }[]
    const name = top?.text ?? text
    const members = groups.get(name) ?? []
    groups.set(name, top ? [...members, text] : members)
  }
  return [...groups].map(([name, members]) => name + (members.length ? `(${members})` : '')).join(',')
}

export function takeRange(entry: FilterEntry, range: DateRange) {
  entry.selected = range
  entry.isNameless = false
}

/** Changes nothing when a row can't be written into the request. */
export function takeRows(entry: FilterEntry, rows: Choice[]) {
  const { selectFormat = ({ value }) => value, selectFormatText = ({ text }) => text } = entry
  const selected = rows.map((row) => selectFormat(row)).join(',')
  entry.word =
    entry.prop === 'brandList' && entry.isMultiple
      ? groupedText(rows)
      : rows.map((row) => selectFormatText(row)).join(',')
  entry.selected = selected
  entry.list = rows
}

/** The rows that are chosen: a radio knows them by its value. */
export const chosenRows = ({ type, options = [], selected, list }: FilterEntry): readonly Choice[] =>
  type === 'radio' ? options.filter(({ value }) => value === selected) : list

export function takeTicks(entry: FilterEntry, checked: (string | number)[]) {
  entry.checked = checked
  entry.selected = checked[0] ?? entry.defaultValue ?? ''
  entry.word = (entry.options ?? [])
    .filter(({ value }) => checked.includes(value))
    .map(({ text }) => text)
    .join(',')
}

/** Other rows to choose among, and which of them are chosen at first: "清除" brings those back. */
export function offer(entry: FilterEntry, options: readonly Choice[], chosen: Choice[] = []) {
  entry.options = [...options]
  takeRows(entry, chosen)
  entry.initial = initialOf(entry)
}

export const initialOf = ({ list, selected, word }: FilterEntry) =>
  list.length ? { list, selected, word } : undefined

/** What "清除" does. What a page draws itself is the page's own. */
export function resetEntry(entry: FilterEntry, now: Date) {
  const { type, defaultDay = '', initial, usual = '' } = entry
  if (entry.hide || entry.isKept || type === 'custom') return
  if (type === 'date-picker')
    takeRange(
      entry,
      defaultDay === '' ? ['', ''] : [getAddDate(-Number(defaultDay), now), getNowFormatDate(now)],
    )
  else if (type === 'single-check') takeTicks(entry, [])
  else Object.assign(entry, { list: [], selected: usual, word: '' }, initial)
}

/** The fields of a request with the ids of some in lists, which are empty where nobody is chosen. */
export const withLists = (fields: Record<string, string | number>, ...names: string[]) => ({
  ...fields,
  ...Object.fromEntries(names.map((name) => [name, String(fields[name]).split(',').filter(Boolean)])),
})

/** The request fields of all criteria; a hidden one sends nothing. */
export function requestFields(entries: readonly FilterEntry[]) {
  const fields: Record<string, string | number> = {}
  for (const entry of entries) {
    const { prop, submitName, selected, hide } = entry
    if (prop === MORE) continue
    if (!Array.isArray(selected)) fields[submitName] = hide ? '' : selected
    else if (submitName.includes('-'))
      submitName.split('-').forEach((name, at) => (fields[name] = (!hide && selected[at]) || ''))
  }
  return fields
}
