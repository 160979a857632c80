import { ask } from '@/common/request'
import type { ByBillType } from '@/domain/bill/billType'
import type { Fields } from '@/domain/print/fields'
import { ERP } from './calls'

/** What a receipt is made of. */
export interface BillData {
  head: Fields
  lines: Fields[]
}

/** Where the server keeps what is printed of a bill, and how it answers. */
interface Source {
  /** The path of the head, or of everything. */
  main?: string
  /** The answer is the head; the head and then the lines; or the lines alone. */
  form: 'head' | 'all' | 'lines'
  /** The path of the lines, where they come apart. */
  lines?: string
  /** A field of the head that holds the lines. */
  linesField?: string
  /** A list or a report: the server doesn't count how often it is printed. */
  isReport?: true
}

/** Head and lines apart. */
const pair = (name: string): Source => ({
  main: `select${name}PrintHeadObj`,
  form: 'head',
  lines: `select${name}PrintDetailList`,
})
const head = (name: string): Source => ({ main: `select${name}Obj`, form: 'head' })
const all = (name: string): Source => ({ main: `select${name}Obj`, form: 'all' })
const report = (name: string): Source => ({ main: `select${name}`, form: 'all', isReport: true })

/** No bill is printed under this type. Fees, collections and promised goods have a code for each of their kinds. */
const NO_PAPER = undefined

const BILL_DATA: ByBillType<Source | undefined> = {
  XSD: pair('Sale'),
  HHD: pair('Sale'),
  XST: pair('Return'),
  CHD: pair('Return'),
  XSY: pair('SaleOrder'),
  HDD: pair('SaleOrder'),
  XTY: pair('ReturnOrder'),
  CHDD: pair('ReturnOrder'),
  DBD: pair('InvMove'),
  DHD: pair('OrderMeet'),
  PKD: pair('InvCheck'),
  CGD: pair('Receive'),
  CGDD: pair('Receive'),
  CGT: pair('ReceiveReturn'),
  CGTD: pair('ReceiveReturn'),

  JHD: all('Loan'),
  JRD: all('LoanReturn'),
  FXYQ: head('FXYQ'),
  FXYSA: all('FXYSA'),
  FXYSB: all('FXYSB'),
  FXYSC: head('FXYSC'),
  FHDQ: head('FHDQ'),
  FHYSA: all('FHYSA'),
  FHYSB: all('FHYSB'),
  FYDA: head('Fee'),
  FYDB: all('FeeItem'),
  FYDC: head('Fee'),
  FYDD: head('Fee'),
  FYDE: head('Fee'),
  FYDF: head('Fee'),
  FYDG: head('Fee'),
  WLHS: all('WLHSB'),
  WLTF: all('WLTF'),
  SYSD: all('PayPre'),
  SQKD: all('PayArrear'),
  ZHD: all('Synthesize'),
  ZHDG: { main: 'selectSynthesizeGraduallyObj', form: 'lines' },
  FX: all('VisitSale'),

  DH: NO_PAPER,
  FYD: NO_PAPER,
  SKD: NO_PAPER,
  SKJ: NO_PAPER,
  JOD: NO_PAPER,
  FHD: NO_PAPER,
  FOD: NO_PAPER,
  TZD: NO_PAPER,

  // The bills of one visit are counted, though they come as a list.
  CXD: { main: 'selectVehiclesPrintDetailList', form: 'all' },
  CINV: report('InvPrintObj'),
  DXD: report('CustomerVisitPrintDetailList'),
  XSIHZ: report('ItemSaleSumPrintDetailList'),
  YGJZ: report('CheckOutObj'),
  DXDD: report('ShopPrintDetailList'),
  DXDH: { form: 'lines', lines: 'selectCustomerVisitPrintHeadObj', isReport: true },
  DAILY: {
    main: 'selectDailyPrintObj',
    form: 'head',
    linesField: 'visitPrintHeadResponses',
    isReport: true,
  },
}

const sourceOf = (billType: string): Source | undefined =>
  Object.hasOwn(BILL_DATA, billType) ? BILL_DATA[billType] : undefined

/** Whether the server has anything to print under this type. */
export const hasPaper = (billType: string) => !!sourceOf(billType)

/** Whether the server counts the copies of such a bill. */
export function isCounted(billType: string) {
  const source = sourceOf(billType)
  return !!source && !source.isReport
}

function readMain(answer: Fields | Fields[], { form, linesField }: Partial<Source> = {}): Partial<BillData> {
  if (!Array.isArray(answer))
    return { head: answer, ...(linesField && { lines: (answer[linesField] ?? []) as Fields[] }) }
  if (form === 'lines') return { head: {}, lines: answer }
  const [head = {}, ...lines] = answer
  return { head, lines }
}

/** The head and, for some types, the lines with it. `request` names the bill, or is the filter of a report. */
export async function fetchBillHead(billType: string, request: object): Promise<Partial<BillData>> {
  const source = sourceOf(billType)
  return source?.main ? readMain(await ask(`${ERP}print/${source.main}.html`, request), source) : {}
}

/** The lines, where they come apart from the head. */
export async function fetchBillLines(billType: string, request: object): Promise<Partial<BillData>> {
  const path = sourceOf(billType)?.lines
  return path ? { lines: await ask<Fields[]>(`${ERP}print/${path}.html`, request) } : {}
}

export interface BillName {
  billNo: string
  billType: string
}

/** Many bills at once, by their numbers. The server may leave some out. */
export async function fetchBatch(billInfoList: readonly BillName[]): Promise<Map<string, BillData>> {
  type Answer = BillName & { headData?: Fields | Fields[]; detailData?: Fields[] }
  const answers = await ask<Answer[]>(`${ERP}print/selectBatchPrintHeadObj.html`, { billInfoList })
  return new Map(
    answers.flatMap(({ billNo, billType, headData, detailData }) =>
      headData
        ? [[billNo, { head: {}, lines: detailData ?? [], ...readMain(headData, sourceOf(billType)) }]]
        : [],
    ),
  )
}
