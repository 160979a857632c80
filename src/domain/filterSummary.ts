import { MORE, type FilterEntry } from './filterCriteria'

function summaryOf(entry: FilterEntry) {
  const { type, prop, hide, submitText, summaryText = submitText, word, selected, usual } = entry
  if (hide || prop === MORE || selected === usual) return ''
  if (type === 'single-check') return word
  if (!Array.isArray(selected)) return word || selected ? `${summaryText}：${word || selected}` : ''
  const [begin, end] = selected
  return begin && end ? `${summaryText}：${begin} 至 ${end}` : ''
}

/** The filters in force, in one line. */
export const filterSummary = (entries: readonly FilterEntry[]) =>
  entries
    .map((entry) => summaryOf(entry))
    .filter(Boolean)
    .join('；')

/** The same as reports and files word it; the hand-in ends its parts without a blank. */
export const endedParts = (summary: string, end = '； ') =>
  summary
    .split('；')
    .filter(Boolean)
    .map((part) => part.replace(' 至 ', '至') + end)
    .join('')

/** How many filters of the panel are in force. */
export const activeCount = (entries: readonly FilterEntry[]) =>
  entries.filter((entry) => entry.placement !== 'out' && summaryOf(entry)).length

/** A report's line of filters with its dates brought up to what was asked; "无" stands for no filter yet. */
export function getQueryStr(summary: string, { beginDate, endDate }: { beginDate: string; endDate: string }) {
  const dates = `日期：${beginDate}至${endDate}； `
  if (summary === '无') return dates
  return summary
    .split('；')
    .map((part) => {
      if (part.includes('日期：') && /[至到]/.test(part)) return dates
      const text = part.replace(/\s/g, '')
      return text && `${text}； `
    })
    .join('')
}
