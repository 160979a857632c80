/*
 * Builds the screen rows of receipts that cover several bills or visits. `trip` makes a section
 * from a kind of trip and a function giving the layout of one bill: top rows, then the bills, then
 * the sums. `DAILY` and `DXDH` go through visits instead. Each section gets the completed head and
 * returns finished rows; the closing text is added by the caller.
 */
import { isOn, listOf, type Fields } from '../fields'
import { numbered, type BillLayout } from '../layout'
import type { Receipt } from '../receipt'
import { inYuan, SUPERVISOR } from '../sharedRows'
import { notesOf, tripSums, VEHICLE_TRIP, VISIT_TRIP, type Trip } from '../trips'
import { balanceLeft, DAY, fullVisit, REPORTED_VISIT, reportedVisits, shortVisit } from '../visitRows'
import { GOODS, HEADING, vehicleGoods } from './goods'
import { billRows, cardsOf, rowsOf, type Row } from './rows'

export type Section = (receipt: Receipt, head: Fields) => Row[]

/**
 * With both flags on the texts go to opposite edges; with one, that text stands alone at the left.
 */
export const SIGNATURE = '[salesmanPhone]业务电话：{salesmanPhone} | [signer]签收人：__________'

const counted = (hasMoney: boolean) => `总数量：{billQtyFormat}${hasMoney ? ' | 总金额：{totalAmt}元' : ''}`

/** A bill without a list of goods shows its title alone. */
const trip =
  (kind: Trip, layoutOf: (heading: string, hasMoney: boolean) => BillLayout): Section =>
  ({ lines, flags }, head) => [
    ...rowsOf(['^{publicEnterpriseName}', '*{title}', ...kind.top], head, flags),
    ...lines.flatMap((bill) => {
      const billType = String(bill.printBillType)
      // A field `causeDesc` becomes `{(causeDesc)}`: '(临期)' when filled, nothing, brackets
      // included, when empty.
      const notes = notesOf(kind, billType).map((field) => `{(${field})}`)
      const layout = layoutOf(HEADING + notes.join(''), kind.hasMoney(billType))
      const goods = bill.printItemDetailModels
      // Only a missing list leads to the title alone. An empty array is truthy and still brings
      // the foot with its totals.
      return goods ? billRows(layout, bill, listOf(goods), flags) : rowsOf(layout.head, bill, flags)
    }),
    ...rowsOf(tripSums(kind), head, flags),
  ]

export const VISITS = {
  /** A salesman's day. */
  DAILY(receipt, head) {
    const { flags } = receipt
    // Numbers are given to the whole list first, so a visit keeps its number when `shortVisit`
    // leaves others out.
    const visits = numbered(listOf(head.visitPrintHeadResponses), flags)
    const listed = (item: string, layoutOf: (visit: Fields, index: number) => string[]) =>
      isOn(flags, item)
        ? [
            ...rowsOf(['*拜访明细'], head, flags),
            ...visits.flatMap((visit, index) => rowsOf(layoutOf(visit, index), visit, flags)),
          ]
        : []
    // The two lists depend on separate flags; with both on, both appear, each under its own title.
    return [
      ...rowsOf(['^{publicEnterpriseName}', ...DAY.map(inYuan)], head, flags),
      ...listed('visitPrintHeadResponses', () => fullVisit(receipt).map(inYuan)),
      ...listed('oldDaily', (visit, index) => shortVisit(visit, index, balanceLeft(receipt).map(inYuan))),
    ]
  },

  /** Visits, one after another. */
  DXDH: (receipt, head) => [
    ...rowsOf(['^{publicEnterpriseName}'], head, receipt.flags),
    ...cardsOf(REPORTED_VISIT.map(inYuan), reportedVisits(receipt), receipt.flags),
  ],

  DXD: trip({ ...VISIT_TRIP, end: [...VISIT_TRIP.end, SUPERVISOR, SIGNATURE] }, (heading, hasMoney) => ({
    head: ['*{title}'],
    card: [heading, ...GOODS, '-'],
    foot: [counted(hasMoney), '[billRemark]整单备注：{billRemark?}'],
  })),

  CXD: trip(VEHICLE_TRIP, (heading, hasMoney) => ({
    head: ['*{title}', '^{appPrintCount}'],
    card: [heading, ...vehicleGoods(hasMoney), '-'],
    foot: [
      counted(hasMoney),
      '[itemWeightSumFormat]总重量：{itemWeightSumFormat?} | [itemWeightAveragePrice]重量均价：{itemWeightAveragePrice?}',
    ],
  })),
} satisfies Record<string, Section>
