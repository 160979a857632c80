import type { PeriodQuery } from '@/api/home'

export interface Period {
  text: string
  periodType: PeriodQuery['periodType']
  columns: ('year' | 'month' | 'day')[]
  /** What its changes are measured against. */
  label: string
  value: string
}

/** The spans an owner looks at; each keeps the value that was chosen last. */
export function periodsOf(today: string): Period[] {
  return [
    { text: '按天', periodType: 'Day', columns: ['year', 'month', 'day'], label: '较昨天', value: today },
    {
      text: '按月',
      periodType: 'Month',
      columns: ['year', 'month'],
      label: '较上月',
      value: today.slice(0, 7),
    },
    { text: '按年', periodType: 'Year', columns: ['year'], label: '较去年', value: today.slice(0, 4) },
  ]
}
