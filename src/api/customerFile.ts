import { ask } from '@/common/request'
import type { Choice } from '@/domain/choice'
import type { Figure } from '@/domain/bill/units'
import { askString, busy, busyWhole, ERP, records } from './calls'
import type { YesNo } from './enterprise'

/** All that is known of a customer. */
export interface CustomerFile {
  id?: string
  customerName: string
  /** Short, for the search. */
  helpCode?: string
  classifyID?: string | number
  classifyName?: string
  domainID?: string | number
  domainDesc?: string
  smallDomainID?: string | number
  smallDomainDesc?: string
  /** The price plan that it began with; the newer paths name it. */
  itemcodePriceID?: string | number
  itemcodePriceName?: string
  address?: string
  longitude?: string | number
  latitude?: string | number
  /** "Y" for a point that comes from this phone. */
  newLocation?: string
  /** Who pays for it. */
  settlementCustomerId?: string | number
  settlementCustomerName?: string
  customerCode?: string
  boss?: string
  phoneNumber?: string
  /** It is visited every so many days, and settles on that day of the month. */
  numberVisit?: string
  checkArrearDate?: string
  isEnabled?: YesNo
  /** It sells on to shops; it pays by the month. */
  isSecondBatch?: YesNo | ''
  isMonthCheck?: YesNo
  remark?: string
  /** The photo of its front, and its papers. */
  image?: string
  imageArrayList?: readonly Paper[] | ''
  /** Who gets its bills in the chat app, since when, and who invited him. */
  openID?: string
  openDate?: string
  inviterName?: string
  /** What the older forms ask beside: who else sells to it, and how much a month. */
  competitorUnit?: string
  amountByMonth?: string
  /** How often it was visited like a prospect, and when last; since when it is a customer. */
  visitNum?: string | number
  lastVisitDate?: string
  entryDate?: string
}

export interface Paper {
  typeCode: string
  typeName: string
  image?: string
}

const FILE = `${ERP}customer/`

/** A customer as the list of files shows it. */
export interface CustomerRow {
  value: string
  text: string
  image?: string
  address?: string
  /** How far away it is, worded by the server. */
  distanceStr?: string
  longitude?: string | number
  latitude?: string | number
}
export const listCustomerFiles = records<CustomerRow>('customer/selectCustomerList')

/** Two generations of forms keep the same files, each by paths of its own. */
const filesAt = (folder: string, ending: string, options?: object) => ({
  read: (id: string) =>
    ask<CustomerFile>(`${ERP}${folder}selectCustomerInfoById${ending}`, { id }, busyWhole),
  add: (file: CustomerFile) => ask(`${ERP}${folder}addCustomerInfo${ending}`, file, options),
  update: (file: CustomerFile) => ask(`${ERP}${folder}updateCustomerInfo${ending}`, file, options),
})
export type CustomerFiles = ReturnType<typeof filesAt>
export const customerFiles = filesAt('customer/', '', busy)
export const olderCustomerFiles = filesAt('pubcustomer/', '.html', busy)

/** A void customer is out of sight everywhere but here. */
export const setCustomerEnabled = (customerID: string, isEnabled: boolean) =>
  ask(FILE + (isEnabled ? 'enableCustomer' : 'cancelCustomer'), { customerID }, busy)

/** What no name of a customer may hold, as one text. */
export const fetchForbiddenCharacters = () => askString(`${FILE}customerName`, {}, busy)

/** What a customer owes, and what it has paid in advance; with a financial brand, under that alone. */
export const fetchCustomerBalance = (customerID: string, financialBrandID?: string) =>
  ask<{ customerArrearAmt?: Figure; customerPrePayAmt?: Figure }>(
    `${ERP}mobile/enterSearch/selectCustomerBalance.html`,
    { customerID, financialBrandID },
    busy,
  )

const planQuery = { isPage: 'N', selectType: 'B', templateNumber: '006' }

/** The price plans for new customers, where the bottom sheet finds them. */
export const PRICE_PLANS = {
  url: `${FILE}selectItemPriceColumn`,
  queryForm: planQuery,
  isNextPage: false,
}
export const SETTLEMENT_CUSTOMERS = {
  url: `${FILE}settlementCustomerList`,
  queryForm: { isPage: 'Y', current: 1, size: 20 },
  isNextPage: true,
  isNewQuery: true,
  showSearch: true,
}

interface PlanColumn {
  fieldColumn: string
  fieldIsShow: string
}
const toChoice = ({ fieldColumn, fieldIsShow }: PlanColumn): Choice => ({
  value: fieldColumn,
  text: fieldIsShow,
})

/** The price plans as the older pages know them: by the column that holds their prices. */
export const listPricePlans = async () =>
  (
    await ask<PlanColumn[]>(
      '/Account/mobileSearch/selectPricePlanColumnForMobile.html',
      {},
      { formEncoded: true },
    )
  ).map(toChoice)

/** The same, as the older card of a customer names them. */
export const listPlanNames = async () =>
  (await ask<PlanColumn[]>(`${ERP}common/selectItemPriceColumn.html`, planQuery)).map(toChoice)
