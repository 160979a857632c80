import type { Company } from '../company.ts'
import type { Bill } from './book.ts'
import { bookedBetween, ofType, profitOf } from './figures.ts'
import { money, sum } from './money.ts'

/** An item of the statement as the client draws it. */
interface Item {
  id: string
  label: string
  money: string
  explain?: string
  /** "Y": the owner may leave it out, and whether it counts. */
  isUp?: 'Y' | 'N'
  isShow?: 'Y' | 'N'
  children?: Item[]
}

/** The fees by the letters of their kinds. The last three can be left out. */
const FEES = [
  { id: 'ABC', label: '门店费用', isUp: 'N' },
  { id: 'D', label: '普通费用', isUp: 'N' },
  { id: 'E', label: '车辆费用', isUp: 'Y' },
  { id: 'F', label: '人员费用', isUp: 'Y' },
  { id: 'G', label: '库房费用', isUp: 'Y' },
] as const

const total = (bills: readonly Bill[]) => sum(bills, ({ totalAmt }) => totalAmt)
const item = (id: string, label: string, amount: number, more: Partial<Item> = {}): Item => ({
  ...{ id, label, money: amount.toFixed(2) },
  ...more,
})

/** By name: what a kind of fees was spent on. */
function namedFees(bills: readonly Bill[]): Item[] {
  const names = new Set(bills.map(({ feeName }) => feeName ?? ''))
  return [...names].map((name) =>
    item(`fee-${name}`, name, total(bills.filter(({ feeName }) => feeName === name))),
  )
}

/** The profit of a period, and what it is made of. What the owner has left out doesn't lower it. */
export function profitStatement({ book, leftOut }: Company, from: string, to: string): Item[] {
  const bills = bookedBetween(book, [from, to])
  const { sales, margin } = profitOf(bills)
  const fees = FEES.map(({ id, label, isUp }) => {
    const some = ofType(bills, 'FYD', 'FHD').filter(({ payType = 'D' }) => id.includes(payType))
    return { isCounted: !leftOut.has(id), amount: total(some), id, label, isUp, children: namedFees(some) }
  })
  const counted = sum(fees, ({ isCounted, amount }) => (isCounted ? amount : 0))
  return [
    item('margin', '销售毛利', margin, {
      explain: '销售收入减去销售成本',
      children: [
        item('sales', '销售收入', sales, {
          explain: '销售金额减去退货金额',
          children: [
            item('sold', '销售', total(ofType(bills, 'XSD'))),
            item('returned', '退货', total(ofType(bills, 'XST'))),
          ],
        }),
        item('cost', '销售成本', money(sales - margin)),
      ],
    }),
    item('fees', '费用', counted, {
      explain: '只合计参与利润计算的费用',
      children: fees.map(({ id, label, amount, isUp, isCounted, children }) =>
        item(id, label, amount, { isUp, isShow: isCounted ? 'Y' : 'N', children }),
      ),
    }),
    item('profit', '利润合计', money(margin - counted)),
  ]
}

/** What the owner has left out in the items that he stores. */
export const leftOutIn = (items: readonly Partial<Item>[]): string[] =>
  items.flatMap(({ id = '', isUp, isShow, children = [] }) => [
    ...(isUp === 'Y' && isShow === 'N' ? [id] : []),
    ...leftOutIn(children),
  ])
