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
