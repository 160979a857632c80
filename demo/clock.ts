import dayjs from 'dayjs'

let told: dayjs.Dayjs | undefined

/** What time it is in the demo company: nothing else in it looks at the clock. */
export const now = () => told ?? dayjs()

/** Does what was done at another time; yyyy-mm-dd hh:mm. */
export function atTime(time: string, act: () => void) {
  told = dayjs(time)
  try {
    act()
  } finally {
    told = undefined
  }
}

/** The day and the minute that a new bill bears. */
export function thisMinute() {
  const time = now()
  return { date: time.format('YYYY-MM-DD'), time: time.format('HH:mm') }
}
