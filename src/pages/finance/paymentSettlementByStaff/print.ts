import { readStored } from '@/platform/storage'
import { navigateToPrint } from '@/use/print/navigateToPrint'

const PARTS = [
  { name: '打印收欠款明细', value: 'collectOutstandingDebts', detial: '' },
  { name: '打印单据收款信息明细', value: 'needHand', detial: '' },
  { name: '商品汇总信息', value: 'itemSum' },
  { name: '客户商品汇总信息', value: 'customerItemSum', detial: '' },
]

/** The statement of what the query finds; the user ticks its parts, which stand as he left them. */
export function printStatement(query: object) {
  const ticked = readStored<string[]>('beforePrintPower') ?? []
  return navigateToPrint({
    ...query,
    isPrintBtn: true,
    billType: 'YGJZ',
    billNo: 'YGJZ',
    printPowerList: PARTS.map((part) => ({ ...part, checked: ticked.includes(part.value) })),
  })
}
