import { ask } from '@/common/request'
import type { Choice } from '@/domain/choice'
import type { Paging } from '@/domain/paging'
import { busy, busyWhole, ERP, records } from './calls'
import type { YesNo } from './enterprise'

/** A shop that is no customer yet. */
export interface Prospect {
  id: string
  customerName: string
  helpCode?: string
  classifyID?: string | number
  classifyName?: string
  domainID?: string | number
  domainDesc?: string
  /** "0" may become a customer, "1" has just become one. */
  customerStatus?: string | number
  boss?: string
  post?: string
  phoneNumber?: string
  address?: string
  longitude?: string | number
  latitude?: string | number
  /** What it buys from others: the brand, the price of a unit, and how many it uses in a month. */
  competitorBrand?: string
  competitorUnit?: string
  competitorPrice?: string | number
  amountByMonth?: string | number
  remark?: string
  image?: string
}

export const listProspects = records<Prospect>('intentioncustomer/selectIntentionCustomerList.html')

/** With what its visits brought to light. */
export interface ProspectCard extends Prospect {
  isConfirmed?: YesNo
  visitNum?: number | string
  intentionDescStr?: string
  /** yyyy-mm-dd, like the two below. */
  entryDate?: string
  tryoutDate?: string
  lastVisitDate?: string
}

export const fetchProspect = (id: string) =>
  ask<ProspectCard>(`${ERP}intentioncustomer/selectIntentionCustomerDetail.html`, { id }, busyWhole)

export const addProspect = (prospect: object) =>
  ask(`${ERP}intentioncustomer/addIntentionCustomerInfo.html`, prospect, busy)
export const updateProspect = (prospect: object) =>
  ask(`${ERP}intentioncustomer/updateIntentionCustomerInfo.html`, prospect, busy)

/** It becomes a customer. */
export const confirmProspect = (id: string) =>
  ask(`${ERP}intentioncustomer/updateConfirmIntentionCustomer.html`, { id })

/** How likely a prospect is to buy. */
export const listIntentions = () => ask<Choice[]>(`${ERP}common/selectIntentionDescList.html`)

/** What a shop buys from others. */
export interface CompetitorSale {
  itemID: string | number
  itemName: string
  unitNameID: string | number
  unitName: string
  billQty: string
  billPrice: string
}

export interface NewProspectVisit {
  incustomerID: string
  incustomerName: string
  contacts: string
  post?: string
  contactsPhone?: string
  intentionDesc: string | number
  isSale: string
  saleDetailList: CompetitorSale[]
  isSample?: string
  remark?: string
  visitPlan?: string
  /** Addresses, joined by commas. */
  picUrl: string
}

/** Customers are asked about other suppliers too; their answers are kept apart. */
const pathOf = (isCustomer: boolean, prospects: string) => (isCustomer ? 'pubcustomer/' : prospects)

export const addProspectVisit = (visit: NewProspectVisit, isCustomer: boolean) =>
  ask(`${ERP}${pathOf(isCustomer, 'competitorvisit/')}addCompetitorVisit.html`, visit, busy)

export interface ProspectVisit {
  singeManName: string
  intentionDescStr?: string
  contacts?: string
  post?: string
  contactsPhone?: string
  isSample?: YesNo
  customerName: string
  entryDateTime?: string
  remark?: string
  visitPlan?: string
  saleDetail?: string
  picList?: { picURL: string }[] | null
}

export const listProspectVisits = (query: object, paging: Paging, isCustomer: boolean) =>
  records<ProspectVisit>(`${pathOf(isCustomer, 'intentionvisit/')}selectIntentionVisitResponseList.html`)(
    query,
    paging,
  )

/** What a salesman did on his visits to prospects. */
export interface ProspectVisitor {
  singeManID: string
  singeManName: string
  customerNum?: number
  visitNum?: number
  /** On how many of them he left a sample, worded by the server. */
  tryPercentage?: string
}

export const listProspectVisitors = records<ProspectVisitor>(
  'intentionvisit/selectIntentionCustomerVisit.html',
)

/** Names that anybody may add to, each under a path of its own. */
const nameList = <I extends string, N extends string>(list: string, add: string, id: I, name: N) => ({
  async list(query: object, paging: Paging): Promise<Choice[]> {
    const rows = await records<Record<I | N, string>>(list)(query, paging)
    return rows.map((row) => ({ value: row[id], text: row[name] }))
  },
  add: (text: string) => ask(ERP + add, { [name]: text }),
})

export const competitorBrands = nameList(
  'competitorbrand/selectCompetitorBrandList.html',
  'competitorbrand/addCompetitorBrand.html',
  'competitorBrandID',
  'competitorBrand',
)
export const unitNames = nameList(
  'unitName/selectUnitNameList.html',
  'unitName/addUnitName.html',
  'unitNameID',
  'unitName',
)
