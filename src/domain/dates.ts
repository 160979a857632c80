import dayjs from 'dayjs'

/** The date as 2024-05-15, or in a pattern like "yyyy-MM-dd hh:mm:ss", whose hours count to 24. */
export const getNowFormatDate = (date: Date, pattern = 'yyyy-MM-dd') =>
  dayjs(date).format(pattern.replace(/[ydh]/g, (letter) => letter.toUpperCase()))

/** The day so many days after today, or before it when negative. */
export const getAddDate = (days: number, now: Date) => getNowFormatDate(prevDate(now, -days))

/** First or last day of the month that lies so many months from this one. */
export function getDatePickerMonth(monthOffset: number, isEnd: boolean, now: Date) {
  const month = dayjs(now).add(monthOffset, 'month')
  return getNowFormatDate((isEnd ? month.endOf('month') : month.startOf('month')).toDate())
}

/** Monday or Sunday of the week so many weeks ago; a Sunday ends its week. */
export const getDatePickerWeekNew = (weeksBack: number, isEnd: boolean, now: Date) =>
  getAddDate((isEnd ? 7 : 1) - (now.getDay() || 7) - 7 * weeksBack, now)

export const getFirstDayOfMonth = (date: Date) => dayjs(date).date(1).toDate()
export const prevDate = (date: Date, days = 1) => dayjs(date).subtract(days, 'day').toDate()
/** 31 January becomes the last day of February. */
export const nextMonth = (date: Date) => dayjs(date).add(1, 'month').toDate()

export type DateRange = [begin: string, end: string]

/** First and last day of a day (2024-05-17), a month (2024-05) or a year (2024). */
export function periodRange(period: string): DateRange {
  const unit = ({ 4: 'year', 7: 'month' } as const)[period.length] ?? 'day'
  const date = dayjs(period)
  return [getNowFormatDate(date.toDate()), getNowFormatDate(date.endOf(unit).toDate())]
}

const days = (begin: number, end: number) => (now: Date) => [getAddDate(begin, now), getAddDate(end, now)]
const week = (back: number) => (now: Date) =>
  [false, true].map((isEnd) => getDatePickerWeekNew(back, isEnd, now))
const month = (offset: number) => (now: Date) =>
  [false, true].map((isEnd) => getDatePickerMonth(offset, isEnd, now))

const SHORTCUTS = {
  今天: days(0, 0),
  昨天: days(-1, -1),
  前天: days(-2, -2),
  '7天': days(-7, 0),
  '7天内': days(-7, 0),
  近7天: days(-7, 0),
  '30天': days(-30, 0),
  '30天内': days(-30, 0),
  近30天: days(-30, 0),
  本周: week(0),
  上周: week(1),
  本月: (now: Date) => [getDatePickerMonth(0, false, now), getNowFormatDate(now)],
  上月: month(-1),
  上上月: month(-2),
}
export type DateShortcut = keyof typeof SHORTCUTS

/** The range behind a shortcut's label. 本周 ends on its Sunday, 本月 today; a page that ends them otherwise says so itself. */
export const shortcutRange = (label: DateShortcut, now: Date) => SHORTCUTS[label](now) as DateRange
