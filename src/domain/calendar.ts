import dayjs from 'dayjs'

// Days are texts like 2024-05-15: they compare as they are.

/** Today's month with some before and after it, as 2024-05. */
export const monthsAround = (today: string, before: number, after: number) =>
  Array.from({ length: before + 1 + after }, (_, at) =>
    dayjs(today)
      .startOf('month')
      .add(at - before, 'month')
      .format('YYYY-MM'),
  )

/** The weekday that weeks begin with: 0 is Sunday. */
export type FirstDay = 0 | 1

/** The days of a month, and how many cells stay blank before the first. */
export function monthGrid(month: string, firstDay: FirstDay = 1) {
  const first = dayjs(`${month}-01`)
  return {
    blanks: (first.day() + 7 - firstDay) % 7,
    days: Array.from({ length: first.daysInMonth() }, (_, at) => first.date(at + 1).format('YYYY-MM-DD')),
  }
}

export interface RangeChoice {
  start: string
  end: string
  /** The days tapped for it, two at most. */
  picks: string[]
}

export const toRange = (start: string, end: string): RangeChoice => ({
  start,
  end,
  picks: [start, end].filter(Boolean),
})

/** The first tap gives a range of one day; later ones begin a new range and end it in turn. */
export function pickDay({ picks }: RangeChoice, day: string): RangeChoice {
  if (picks.length !== 1) return { start: day, end: picks.length ? '' : day, picks: [day] }
  const [start, end] = [picks[0]!, day].sort() as [string, string]
  return { start, end, picks: [start, end] }
}

/** A range with a new day at one side; the earlier day always comes first. */
export function withSide(range: readonly [string, string], side: 0 | 1, day: string): [string, string] {
  const [begin, end] = side ? [range[0], day] : [day, range[1]]
  return begin && end && begin > end ? [end, begin] : [begin, end]
}
