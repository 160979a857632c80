import { ask, askByGet, post } from '@/common/request'
import type { Choice } from '@/domain/choice'
import type { Figure, QtyField, UnitNames, Prices } from '@/domain/bill/units'
import type { Paging } from '@/domain/paging'
import { busy, busyWhole, ERP, firstPageBusy } from './calls'

/*
 * Display agreements: a shop gives shelves to the company's goods and is paid for them month by month, in money or in
 * goods. Each paid period is a bill ("FHD"), or an order ("FOD") while its goods are still to be brought.
 */

const MOBILE = `${ERP}mobile/`

/** What tells one agreement from another, as its pages hand it on. */
export interface AgreementRef {
  id: string
  agreementNumber: string
  customerID: string
  customerName: string
  headline?: string
  /** The display form. */
  typeName?: string
}

/** Goods of one period, by the size of their units. */
export interface PeriodGoods {
  cashCountSalQty?: Figure
  cashCountMidQty?: Figure
  cashCountInvQty?: Figure
}

/** What an agreement gives for its shelves. */
export interface Redemption extends PeriodGoods {
  /** 0 money, 1 goods. */
  cashWay?: Figure
  /** The goods: 1 fixed ones, 2 any of a pool, 3 any of a range. */
  assignWay?: Figure
  /** How many periods, and the money of each. */
  cashPeriod?: Figure
  cashMoney?: Figure
  toloMoney?: Figure
}

export interface AgreementRow extends AgreementRef, Redemption {
  createTime: string
  signedName: string
  /** See `AGREEMENT_STATES`. */
  checkState: number
  /** Periods that are paid, and those that are not. */
  everyIssue: number
  haveNot: number
  startAgreementTimeStr: string
  endAgreementTimeStr: string
  startCashTimeStr: string
  endCashTimeStr: string
  /** 1: a revisit needs a photo. */
  huiFangIsMust: number
}

/** Goods that an agreement names: of fixed ones with what each period holds. */
export interface PromisedGoods extends UnitNames, Prices, Partial<Record<QtyField, Figure>> {
  itemID: string
  itemName: string
  picUrl?: string | null
  cashSalQty?: Figure
  cashMidQty?: Figure
  cashInvQty?: Figure
  totalAmt?: Figure
  amt?: Figure
  flavorDesc?: string
  productionDate?: string
  [field: string]: unknown
}

/** The whole agreement. A copy of it goes back to the server with all that it brought. */
export interface Agreement extends AgreementRef, Redemption {
  companyName?: string
  signedTime?: string
  signedName?: string
  checkState: number
  checkTime?: string
  typeID?: string
  agreementDateSum?: Figure
  startAgreementTime?: string
  endAgreementTime?: string
  startCashTime?: string
  startAgreementTimeStr?: string
  endAgreementTimeStr?: string
  startCashTimeStr?: string
  display?: string
  huiFangInterval?: Figure
  huiFangIsMust?: Figure
  remark?: string
  /** Addresses of pictures, joined by commas. */
  accessory?: string | null
  detailList?: PromisedGoods[] | null
  /** Of a range: large and small categories and brands, with their names. */
  brandIDList?: string[] | null
  brandNameList?: string[] | null
  itemTypeIDList?: string[] | null
  itemTypeNameList?: string[] | null
  itemBrandIDList?: string[] | null
  itemBrandNameList?: string[] | null
  [field: string]: unknown
}

const page = ({ page: current, size }: Paging) => ({ current, size })
const recordsOf = <R>(answer: { records?: R[] } | null) => answer?.records ?? []

/** What can be done with an agreement hangs on its state, which may come as a text. */
const withState = <A extends { checkState: number }>(agreement: A): A => ({
  ...agreement,
  checkState: Number(agreement.checkState),
})

export const listAgreements = (query: object, paging: Paging) =>
  ask<{ records?: AgreementRow[] }>(
    `${MOBILE}selectAgreement`,
    { ...query, ...page(paging) },
    firstPageBusy(paging),
  ).then((answer) => recordsOf(answer).map(withState))

/** The display forms are expenses of one account. */
export const listDisplayForms = () =>
  ask<Choice[]>(`${ERP}common/selectChildAccountListById.html`, { id: 6003 })

export const fetchAgreement = (agreement: { id?: string; agreementNumber?: string }) =>
  ask<Agreement>(`${MOBILE}selectDetailAgreement`, agreement, busyWhole).then(withState)
export const saveAgreement = (agreement: object) => ask(`${MOBILE}insertAgreement`, agreement, busy)

const change = (path: string, more: object) => (id: string) => ask(MOBILE + path, { id, ...more }, busy)
export const approveAgreement = change('updateCheckState', { checkState: 1 })
export const cancelAgreement = change('updateCancellation', {})
export const endAgreement = change('updateTermination', {})

/** An agreement that others are made after. */
export interface Template {
  id: string
  agreementNumber: string
  templateName: string
  signedName: string
  createTime: string
}
export const listTemplates = (keyWords: string, paging: Paging) =>
  ask<{ records?: Template[] }>(
    `${MOBILE}selectTemplateList`,
    { ...{ page: 1, keyWords }, ...page(paging) },
    firstPageBusy(paging),
  ).then(recordsOf)
export const deleteTemplate = change('updateTemplate', {})

/** An agreement whose periods are being paid. */
export interface RunningAgreement extends AgreementRef, Redemption {
  /** As the payments of a period name it. */
  billNo: string
  billType: string
  checkState: number
  /** The period that is due now. */
  expect?: Figure
  huiFangIsMust?: Figure
}
export const fetchRunningAgreement = (id: string) =>
  askByGet<RunningAgreement>(`${MOBILE}selectHeadById/${id}`, {}, busy).then(withState)

/** A period that was paid. */
export interface PaidPeriod {
  billNo: string
  billType: string
  billStatus: string
  /** Date and time with a blank between them. */
  createTime: string
  payAmt?: Figure
  billSalQty?: Figure
  billMidQty?: Figure
  billInvQty?: Figure
}
export interface Progress {
  salDockHeadResponsesList?: PaidPeriod[] | null
  countDone?: Figure
  doneSchedule?: string | null
  /** What is still to be paid. */
  waitingMoney?: Figure
  salAwaitQty?: Figure
  midAwaitQty?: Figure
  invAwaitQty?: Figure
}
export const fetchProgress = (id: string) =>
  askByGet<Progress>(`${MOBILE}selectAgreementList/${id}`, {}, busy)

/** Somebody has looked whether the display still stands. */
export interface Revisit {
  id: string
  createTime: string
  remark?: string
  /** Addresses, joined by commas. */
  picture?: string | null
}
export const listRevisits = (agreementNumber: string) =>
  askByGet<Revisit[] | null>(`${MOBILE}selectAnswerVisit/${agreementNumber}`, {}, busy).then(
    (rows) => rows ?? [],
  )
export const fetchRevisit = (id: string) =>
  askByGet<Revisit>(`${MOBILE}selectAnswerVisitByID/${id}`, {}, busy)
export const saveRevisit = (revisit: { id: string; remark: string; picture?: string }) =>
  ask(`${MOBILE}saveAnswerVisit`, revisit, busy)

/** Pays the period that is due, whichever it is by then. */
export const payPeriod = (period: object) => post(`${MOBILE}saveSalDocketHead`, period, busy)

/** Goods that a period can be paid with, as they lie in a warehouse. */
export interface RedeemableGoods extends PromisedGoods {
  id: string
  picUrl?: string
  /** Whether what is chosen of them is counted in large units (0) or in smallest ones (1). */
  unitState?: Figure
  availableQtyFormat?: string
}
export const listRedeemableGoods = (
  query: { id: string; warehouseID: string },
  paging: Paging,
): Promise<RedeemableGoods[]> =>
  ask<{ records?: RedeemableGoods[] }>(
    `${MOBILE}selectItem`,
    { ...query, ...page(paging) },
    firstPageBusy(paging),
  ).then((answer) => recordsOf(answer).map((goods) => ({ ...goods, itemID: goods.id })))

/** Fails, with a word to the user, when no goods can be handed over now, or not these. */
export const checkGoodsPeriod = (id: string) => ask(`${MOBILE}isSaveCommoditySalDocketUp`, { id }, busy)
export const checkPeriodGoods = (id: string, itemList: readonly object[]) =>
  ask(`${MOBILE}selectIfCommodityCount`, { itemList, id }, busy)

/** Pays the period that is due in goods, which leave their warehouse at once or are ordered. */
export const payPeriodInGoods = (period: object) => post(`${MOBILE}saveCommoditySalDocketHead`, period, busy)
export const orderPeriodGoods = (period: object) =>
  post(`${MOBILE}saveOrderCommoditySalDocketHead`, period, busy)

/** The bill of a paid period. */
export interface PeriodBill extends AgreementRef {
  billNo: string
  billType: string
  cashWay?: Figure
  assignWay?: Figure
  remark?: string
  /** Money: 1 paid out, 2 taken off the debts, 3 kept as an advance. */
  payState?: Figure
  payAmt?: Figure
  arrearAmt?: Figure
  prePayAmt?: Figure
  financialBrandName?: string
  pubBillPayDetailModelList?: { accountID: string; accountName: string; payAmt?: Figure }[] | null
  salDockDetailResponseList?: PromisedGoods[] | null
  /** "ORDER": the goods are ordered. */
  stillType?: string
  billStatus?: string
  billStatusStr?: string
  billOrderStatus?: string
  billOrderStatusStr?: string
  isPrintEd?: string
}
export const fetchPeriodBill = (billNo: string) =>
  askByGet<PeriodBill>(`${MOBILE}selectAgreementDetailList/${billNo}`, {}, busy)
export const strikePeriod = (billNo: string) => askByGet(`${MOBILE}updateRedPunch/${billNo}`, {}, busy)

/** The goods of a period can be chosen from these, by the ids of their brands and categories. */
export interface GoodsRange {
  itemBrandID: readonly Choice['value'][]
  brandID: readonly Choice['value'][]
  itemTypeID: readonly Choice['value'][]
}
export const countGoods = (range: GoodsRange) => ask<number>(`${MOBILE}selectItemCount`, range, busy)

/** Brands, or categories with those under them, from the path that belongs to them. */
export interface TickNode {
  value: string
  text: string
  subList?: readonly TickNode[] | null
}
export const listTickNodes = (url: string, query: object) => ask<TickNode[]>(url, query, busy)
