import dayjs from 'dayjs'

/** What time it is in the demo company: nothing else in it looks at the clock. */
export const now = () => dayjs()

/** The day and the minute that a new bill bears. */
export function thisMinute() {
  const time = now()
  return { date: time.format('YYYY-MM-DD'), time: time.format('HH:mm') }
}
