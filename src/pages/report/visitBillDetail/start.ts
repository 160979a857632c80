import type { Criterion } from '@/domain/filterCriteria'
import type { DateRange } from '@/domain/dates'
import type { PageQuery } from '@/runtime/routeRecord'
import { FAMILIES, type Family } from './families'

/** Whose bills are looked for, and what is chosen at first. */
export interface Start {
  title: string
  /** All bills of one visit, without filters. */
  isVisit?: boolean
  /** The number of a visit. */
  billNo?: string
  /** The bills of one customer. */
  customerID?: string
  families: readonly Family[]
  /** The kind that was asked for. */
  family?: Family
  states?: readonly string[]
  subTypes?: readonly string[]
  range?: DateRange
  /** "清除" brings back so many days. */
  days?: number
  /** Somebody's bills, under the filter that he stands in. */
  person?: { filter: string; list: Criterion['list'] }
  /** Only what is paid or done, whatever the kind. */
  isPaid?: boolean
}

/** What the opener of one customer's bills, or of a visit, sends. */
export interface Payload {
  /** The number of the visit. */
  billNo?: string
  title?: string
  /** Only there when the bills of a customer are asked for. */
  salesmanID?: unknown
  customerID?: string
  current?: number
  billType?: string
  billStatus?: string[]
  beginDate?: string
  endDate?: string
}

const rangeOf = ({ beginDate, endDate }: Payload | PageQuery): DateRange | undefined =>
  beginDate && endDate ? [beginDate, endDate] : undefined

/** What happens in the warehouse is part of no visit. */
const MOVED = ['DBD', 'PKD']

const listed = (hasMaterials: boolean) =>
  FAMILIES.filter(({ billType }) => hasMaterials || !billType.startsWith('WL'))

/** All bills of the company, as the address of the page narrows them down. */
export function startOfHistory(query: PageQuery, title: string, hasMaterials: boolean): Start {
  const { billType, billTypeSelect, salesmanID, salesmanName, tag, from } = query
  const families = listed(hasMaterials)
  return {
    title,
    families,
    family: billType ? (families.find((each) => each.billType === billType) ?? families[0]) : undefined,
    subTypes: billType ? billTypeSelect?.split(',') : undefined,
    range: rangeOf(query),
    days: 3,
    person:
      salesmanID && salesmanName && tag
        ? { filter: tag, list: [{ value: salesmanID, text: salesmanName }] }
        : undefined,
    isPaid: from === 'myreport',
  }
}

/** The bills of one customer or of one visit. */
export function startOf(payload: Payload, hasMaterials: boolean): Start {
  const { billNo = '', title = '拜访单据详情', salesmanID, customerID, current = 0, billType } = payload
  const families = listed(hasMaterials)
  if (salesmanID === undefined)
    return {
      title,
      isVisit: true,
      billNo,
      families: families.filter(({ billType }) => !MOVED.includes(billType)),
    }
  return {
    title,
    billNo,
    customerID,
    families,
    family: families.find((each) => each.billType === billType) ?? families[current] ?? families[0],
    states: payload.billStatus,
    range: rangeOf(payload),
  }
}
