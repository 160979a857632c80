/*
 * Prints receipts that cover several bills or visits at once. `trip` makes the printers for CXD
 * and DXD: a common head, then each bill with its own goods, then the sums of the whole trip. DXDH
 * and DAILY go through visits instead, with rows from `visitRows`. In all of them the rows are
 * filled from whichever record is passed along, so the same field name can mean the whole trip or
 * one bill.
 */
import { isOn, listOf, type Fields } from '../fields'
import { numbered, UNIT_PRICES, type BillLayout } from '../layout'
import { DATE_AND_REMARK, FACTS, SUPERVISOR } from '../sharedRows'
import { notesOf, tripSums, VEHICLE_TRIP, VISIT_TRIP, type Trip } from '../trips'
import { balanceLeft, DAY, fullVisit, REPORTED_VISIT, reportedVisits, shortVisit } from '../visitRows'
import { BAR_CODES, HEADING, sums } from './goods'
import { printBill, printCards, printEnterprise, printRows, SIGNATURE, type Print } from './rows'

/**
 * `layoutOf` runs once for each bill, so that notes and amounts can follow its type. In a
 * vehicle's trip, XST gets the notes `priceTypeDesc` and `causeDesc` and shows money; HHD gets
 * `priceTypeDesc` and `salOrderMeetName` and shows none in its foot.
 */
const trip =
  (kind: Trip, layoutOf: (bill: Fields, heading: string, hasMoney: boolean) => BillLayout): Print =>
  (printer, receipt) => {
    const { head, lines } = receipt
    printEnterprise(printer, receipt)
    printRows(printer, receipt, ['*{title}', ...kind.top], head)
    for (const bill of lines) {
      const billType = String(bill.printBillType)
      const notes = notesOf(kind, billType).map((field) => `{ (${field})}`)
      const layout = layoutOf(bill, HEADING + notes.join(''), kind.hasMoney(billType))
      // The bill serves as the head of its own layout, so its title and totals are its own, and
      // `numbered` runs separately on its goods.
      printBill(printer, receipt, layout, bill, listOf(bill.printItemDetailModels))
    }
    // Back to the head of the receipt: these sums are for all bills together.
    printRows(printer, receipt, tripSums(kind), head)
  }

/**
 * `signedFoot` gives nothing for DXD, which is not in `SIGNED`, so DXD adds its supervisor and
 * signature rows through `end`.
 */
export const VISITS = {
  CXD: trip(
    // Nobody shall overlook the notice.
    { ...VEHICLE_TRIP, top: [...VEHICLE_TRIP.top, '{unRemark?}', '{unRemark?}', '{unRemark?}'] },
    ({ itemWeightSumFormat: weight, itemWeightAveragePrice: price }, heading, hasMoney) => ({
      head: ['*{title}', '^{appPrintCount}'],
      card: [
        heading,
        ...sums([...UNIT_PRICES, 'priceFormat'], hasMoney ? '{totalAmt}元' : '', '{totalAmt}元'),
        ...BAR_CODES,
        ...FACTS,
        ...DATE_AND_REMARK,
        '-',
      ],
      foot: [
        `总数量：{billQtyFormat} | ${hasMoney ? '总金额：{totalAmt}' : ''}`,
        ...(weight || price
          ? [
              `总重量：${weight ? '{itemWeightSumFormat}' : 0} | 重量均价：${price ? '{itemWeightAveragePrice}' : 0}`,
            ]
          : []),
      ],
    }),
  ),

  DXD: trip({ ...VISIT_TRIP, end: [...VISIT_TRIP.end, SUPERVISOR, SIGNATURE] }, (_, heading, hasMoney) => ({
    head: ['*{title}'],
    card: [
      heading,
      // The quantity's flag counts as one of a price here.
      ...sums([...UNIT_PRICES, 'invQtyFormat'], hasMoney ? '{totalAmt}元' : '', '{totalAmt}'),
      ...BAR_CODES,
      ...FACTS,
      '-',
    ],
    foot: [
      `总数量：{billQtyFormat} | ${hasMoney ? '总金额：{totalAmt}' : ''}`,
      '[billRemark]整单备注：{billRemark?}',
    ],
  })),

  /** Visits, one after another. */
  DXDH(printer, receipt) {
    printEnterprise(printer, receipt)
    printRows(printer, receipt, ['*'], receipt.head)
    // The rows read the warehouse from the visit, so `reportedVisits` first copies it there from
    // the head.
    printCards(printer, receipt, REPORTED_VISIT, reportedVisits(receipt))
  },

  /** A salesman's day. */
  DAILY(printer, receipt) {
    const { head, flags } = receipt
    printEnterprise(printer, receipt)
    printRows(printer, receipt, [...DAY, '*拜访明细'], head)
    // Numbers are given before `shortVisit` leaves anyone out: if the second of three visits moved
    // no money, the short form shows 1 and 3. With both flags on, each visit is printed short and
    // then in full.
    for (const [index, visit] of numbered(listOf(head.visitPrintHeadResponses), flags).entries()) {
      if (isOn(flags, 'oldDaily'))
        printRows(printer, receipt, shortVisit(visit, index, balanceLeft(receipt)), visit)
      if (isOn(flags, 'visitPrintHeadResponses')) printRows(printer, receipt, fullVisit(receipt), visit)
    }
  },
} satisfies Record<string, Print>
