const lastDay = (year: number, month: number) => new Date(year, month, 0).getDate()

/** First and last day of a day (2024-05-17), a month (2024-05) or a year (2024). */
export function periodRange(period: string): [begin: string, end: string] {
  const [year, month, day] = period.split('-')
  if (day) return [period, period]
  if (month) return [`${period}-01`, `${period}-${lastDay(Number(year), Number(month))}`]
  return [`${period}-01-01`, `${period}-12-31`]
}
