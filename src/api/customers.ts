import { ask } from '@/common/request'
import type { Paging } from '@/domain/paging'
import type { Branch, Choice } from '@/domain/choice'
import { quotedId } from '@/domain/quotedIds'
import { askString, busy, ERP, firstPageBusy, records } from './calls'
import type { Refusals } from './masterRecords'

export interface CustomerChoice {
  value: string
  text: string
  /** The address of its picture. */
  image?: string
}

export const listCustomers = records<CustomerChoice>('common/selectCustomerInfoComboListWithPage.html', {
  isPage: 'Y',
})

const LABELS = 'common/selectLabelList.html'
const TYPES = 'common/selectCustomerTypeComboList.html'
export const listLabels = records(LABELS)
export const listCustomerTypes = records(TYPES)
export const listAllLabels = () => ask<Choice[]>(ERP + LABELS, {})
export const listAllCustomerTypes = () => ask<Choice[]>(ERP + TYPES, {})

export const addCustomerType = (classifyName: string) =>
  ask<Refusals>(`${ERP}mobile/insertCustomerType.html`, { list: [{ classifyName }] }, busy)

/** Delivery routes. */
export const listLines = records('mobile/selectLineList.html')

export interface CustomerLine {
  id: string
  text: string
  customerCount: number
}

/** Delivery routes with the number of their customers. */
export async function listCustomerLines(query: object, paging: Paging): Promise<CustomerLine[]> {
  const { data = [] } = await ask<{ data?: { id: string; lineName: string; customerCount: number }[] }>(
    `${ERP}mobile/pubLine/selectLineListForSearch.html`,
    { ...query, ...paging },
    firstPageBusy(paging),
  )
  return data.map(({ id, lineName, customerCount }) => ({ id, text: lineName, customerCount }))
}

/** The big areas, or the small ones of one big area. */
export const listAreas = (parentDomainID = '') =>
  parentDomainID
    ? ask<Choice[]>(
        `${ERP}common/selectDomainInfoComboList.html`,
        { domainLevel: 2, isPage: 'N', parentDomainID },
        busy,
      )
    : ask<Choice[]>(`${ERP}common/selectDomainInfoComboList.html`, { domainLevel: 1, isPage: 'N' })

/** A big area with its small ones. */
export type AreaBranch = Choice & { subList?: Choice[] }

export const listAreaTree = () =>
  ask<AreaBranch[]>(`${ERP}common/selectDomainInfoTreeComboList.html`, {}, busy)

interface AreaNode {
  id: string
  domainDesc: string
  customerCount?: number
  secondList?: readonly AreaNode[] | null
}
const toBranch = ({ id, domainDesc, customerCount, secondList }: AreaNode): Branch => ({
  value: id,
  text: domainDesc,
  count: customerCount,
  secondList: secondList?.map(toBranch),
})

/** The areas to choose among. The server begins with a row that stands for all of them. */
export const listAreaBranches = async () =>
  (await ask<AreaNode[]>(`${ERP}customer/selectDomainTreeList`, { queryType: 'A' })).slice(1).map(toBranch)

/** The areas with the number of customers that pass the filters of their list. */
export const countAreas = async (query: object) =>
  (await ask<AreaNode[]>(`${ERP}customer/selectDomainTreeList`, query)).map(toBranch)

/** A new big area, or a known one (with its `id`), and small areas to add to it. */
export interface NewAreas {
  parent: { domainLevel: 1; domainDesc: string; id?: Choice['value'] }
  child?: { domainLevel: 2; domainDesc: string }[]
}

export const addAreas = (areas: NewAreas) => ask<Refusals>(`${ERP}mobile/insertDomain.html`, areas, busy)

/** The ticket of a code; the shop that scans it gets its bills in the chat app from then on. */
export const fetchLedgerTicket = (customerID: string) =>
  askString(
    '/Account/mobileSearch/selectQRCodeByCustomerID.html',
    { customerID },
    { ...busy, formEncoded: true },
  )

export const unbindLedger = (customerID: string) =>
  ask(`${ERP}mobile/customerUnbindingWxOpenID.html`, { customerID: quotedId({ value: customerID }) }, busy)
