/*
 * Supplies what a printing client needs: printers, receipt settings, models, and the heads and
 * lines of bills. Many routes are built with printed, which finds the bill, or makes one from an
 * unsaved transfer, and hands it to a layout function. headFor and linesFor send their fields
 * through withoutCosts, so what they return depends on the user and the company's settings. Copies
 * are counted by requests of their own, apart from those that fetch the content.
 */
import type { Company } from '../company.ts'
import type { Bill, BillLine } from '../company/book.ts'
import {
  printedApart,
  printedCart,
  printedComposite,
  printedRun,
  printedUnloading,
  printedVisit,
  visitRecord,
} from '../company/printedParts.ts'
import {
  amountText,
  countCopy,
  printedCollection,
  printedFee,
  printedHead,
  printedLines,
} from '../company/printing.ts'
import { PRINT_MODELS } from '../company/printModels.ts'
import { fillTemplate } from '../company/printTemplate.ts'
import { adjustedAmt } from '../company/stocktaking.ts'
import { transferPrices } from '../company/transferPrices.ts'
import { drawStrip } from '../printer/draw.ts'
import { anyone, BUSINESS, Plain, Refusal, signedIn, type Area, type UserCall } from '../route.ts'
import { seesCosts } from './settings.ts'
import { unsavedTransfer } from './transfers.ts'
import { visitsAsked } from './visitReports.ts'

const PRINT = `${BUSINESS}print/`

const PRINTERS = [
  { id: '701', name: '办公室打印机', description: '二楼办公室，A4', status: 'ONLINE', statusDesc: '在线' },
  {
    id: '702',
    name: '总仓发货打印机',
    description: '鹭岛总仓发货口，三联单',
    status: 'OFFLINE',
    statusDesc: '离线',
  },
]

/** What the company wants on its receipts. */
const SHOWN =
  'priceFormat billQtySumFormat salesmanPhone signer billRemark remark productionDate totalAmt invPriceFormat'
/**
 * Turns each word into a switch: 'signer' becomes signerIsShow with 'Y'.
 */
const FLAGS = Object.fromEntries(SHOWN.split(' ').map((item) => [`${item}IsShow`, 'Y']))

/** Sales, returns, orders of both, transfers, order meetings, stocktaking, purchases and their returns. */
const BILLS = 'Sale Return SaleOrder ReturnOrder InvMove OrderMeet InvCheck Receive ReceiveReturn'.split(' ')

function billOf({ company, body }: UserCall): Bill {
  const bill = company.book.billWith(body.billNo)
  if (!bill) throw new Refusal('单据不存在')
  return bill
}
/** What it doesn't know it leaves out. */
const namedIn = ({ book }: Company, { billInfoList }: UserCall['body']): Bill[] =>
  billInfoList.flatMap(({ billNo }: { billNo: string }) => book.billWith(billNo) ?? [])
/**
 * Makes a route out of a layout function. The unsaved case is tested first because billOf refuses
 * a request without a known number. isUnsaved is defined further down, which works since it is not
 * called before a request comes in.
 */
const printed = (answer: (company: Company, bill: Bill, call: UserCall) => unknown) =>
  signedIn((call) => answer(call.company, isUnsaved(call) ? unsavedTransfer(call) : billOf(call), call))

/**
 * Purchases and their returns are at cost throughout, but for a transfer each line's goods decide,
 * so one bill can mix both kinds.
 */
const isAtCost = ({ billType }: Bill, { goods }: BillLine) =>
  billType === 'CGD' || billType === 'CGT' || (billType === 'DBD' && transferPrices(goods).moneyType === 'A')

/** Who may not see what goods cost doesn't read it on paper either, nor anybody what a hidden transfer is worth. */
function withoutCosts<P extends object>(
  { company, user }: UserCall,
  bill: Bill,
  lines: readonly BillLine[],
  paper: P,
) {
  // The setting hides the amounts of transfers from everybody. The second reason depends on the
  // user and needs just one line at cost among those passed in, so the result differs for a whole
  // bill and for a single line.
  const isHidden =
    (bill.billType === 'DBD' && company.settings.isShowMoveTotalAmt === 'N') ||
    (seesCosts(user.userTypeCode) !== 'Y' && lines.some((line) => isAtCost(bill, line)))
  if (!isHidden) return paper
  // Goes by the field's name, in any case: totalAmt and invPriceFormat both match. Empty texts and
  // zero amounts stay readable, and everything else in such a field becomes '**'.
  const isMoney = (field: string, text: unknown) =>
    /Amt$|priceFormat$/i.test(field) && text && text !== amountText(0)
  return Object.fromEntries(
    Object.entries(paper).map(([field, text]) => [field, isMoney(field, text) ? '**' : text]),
  )
}
/**
 * The adjusted total of a 'PKD' bill is put in before masking, so it is hidden under the same
 * rules as the total it replaces.
 */
const headFor = (company: Company, bill: Bill, call: UserCall) =>
  withoutCosts(call, bill, bill.lines, {
    ...printedHead(company, bill),
    ...(bill.billType === 'PKD' && { totalAmt: amountText(adjustedAmt(company, bill)) }),
  })
/**
 * Row and line are paired by position, so printedLines has to give one row per line in the same
 * order. In a transfer with one line at cost out of two, a user without the right sees '**' on
 * that row only, while the head is masked as a whole.
 */
const linesFor = (_: Company, bill: Bill, call: UserCall) =>
  printedLines(bill.lines).map((row, at) => withoutCosts(call, bill, [bill.lines[at]!], row))

/** A transfer may be printed before it is saved. */
const isUnsaved = ({ path, body }: UserCall) => path.includes('InvMove') && !body.billNo

export default {
  [`${PRINT}printer/list`]: signedIn(() => PRINTERS),
  [`${PRINT}task`]: signedIn(({ body }) => {
    if (!PRINTERS.some(({ id }) => id === body.logicPrinterId)) throw new Refusal('打印机不存在')
    // Nothing is queued here; the number is merely handed back.
    return { billNo: body.billNo }
  }),

  [`${PRINT}selectCustPrintParam.html`]: signedIn(({ company, body }) =>
    body.printSetType === 'PUBLIC'
      ? { enterpriseName: company.enterpriseName, printspecs: '58', remark: '货款当面点清，谢谢惠顾！' }
      : FLAGS,
  ),
  [`${PRINT}selectPrintModelList.html`]: signedIn(({ body }) => {
    // A type without a model gets an empty list, not a refusal. The model itself travels as JSON
    // text inside the answer.
    const model = PRINT_MODELS[body.printSetType]
    return model ? [{ printModel: JSON.stringify(model), isMultilayer: 'N' }] : []
  }),
  [`${PRINT}updatePrintCount.html`]: signedIn((call) => {
    // An agreement is printed like a bill, but is none.
    const agreement = call.company.agreements.numbered(call.body.billNo)
    // Agreements are looked up first, because billOf would refuse a number that belongs to no
    // bill.
    if (agreement) agreement.copies++
    else countCopy(billOf(call))
  }),
  [`${PRINT}selectBatchPrintHeadObj.html`]: signedIn((call) =>
    namedIn(call.company, call.body).map((bill) => ({
      billNo: bill.billNo,
      billType: bill.billType,
      headData: headFor(call.company, bill, call),
      detailData: linesFor(call.company, bill, call),
    })),
  ),
  [`${PRINT}updateBatchPrintCount.html`]: signedIn(({ company, body }) =>
    namedIn(company, body).forEach(countCopy),
  ),
  [`${BUSINESS}printsetCustomized/*`]: signedIn((call) => {
    const { company, body } = call
    const bill = company.book.billWith(body.billNos)
    if (!bill) throw new Refusal('单据不存在')
    // A bill that holds other bills gives one paper for each part, with the part's lines split
    // from its remaining fields, which form the head. Any other bill gives a single paper with
    // costs masked.
    const papers = bill.bills
      ? printedApart(company, bill).map(({ printItemDetailModels: lines, ...head }) => ({ head, lines }))
      : [{ head: headFor(company, bill, call), lines: linesFor(company, bill, call) }]
    return { printTemplate: fillTemplate(company, papers), width: 241 }
  }),

  ...Object.fromEntries(
    BILLS.flatMap((name) => [
      [`${PRINT}select${name}PrintHeadObj.html`, printed(headFor)],
      [`${PRINT}select${name}PrintDetailList.html`, printed(linesFor)],
    ]),
  ),
  [`${PRINT}selectSynthesizeObj.html`]: signedIn((call) =>
    call.body.billNo ? printedComposite(call.company, billOf(call)) : printedCart(call),
  ),
  [`${PRINT}selectSynthesizeGraduallyObj.html`]: printed(printedApart),
  [`${PRINT}selectVehiclesPrintDetailList.html`]: signedIn((call) =>
    call.body.billNo ? printedRun(call.company, billOf(call)) : printedUnloading(call),
  ),
  ...Object.fromEntries(
    ['VisitSale', 'Loan', 'LoanReturn'].map((name) => [
      `${PRINT}select${name}Obj.html`,
      printed((company, bill) => [printedHead(company, bill), ...printedLines(bill.lines)]),
    ]),
  ),
  ...Object.fromEntries(
    ['WLTF', 'WLHSB'].map((name) => [
      `${PRINT}select${name}Obj.html`,
      printed((company, bill) => [
        { ...printedHead(company, bill), totalAmt: amountText(bill.totalAmt) },
        ...company.materials.printedLines(bill),
      ]),
    ]),
  ),
  [`${PRINT}selectPayArrearObj.html`]: printed(printedCollection),
  [`${PRINT}selectFeeObj.html`]: printed(printedFee),
  [`${PRINT}selectFeeItemObj.html`]: printed((company, bill) => [
    printedFee(company, bill),
    ...printedLines(bill.lines),
  ]),
  [`${PRINT}selectShopPrintDetailList.html`]: signedIn(printedVisit),
  [`${PRINT}selectCustomerVisitPrintDetailList.html`]: signedIn(printedVisit),
  [`${PRINT}selectCustomerVisitPrintHeadObj.html`]: signedIn((call) => {
    const { visits, billsOf } = visitsAsked(call)
    return visits.map((visit) => visitRecord(call.company, visit, billsOf(visit)))
  }),

  /** The paper of the made-up printer. */
  '/demo/strip': anyone(({ body }) => new Plain('image/svg+xml', drawStrip(body.bytes, body.dots))),
} satisfies Area
