import dayjs from 'dayjs'
import type { Choice } from '../lists.ts'
import { isBooked, isUndone, type BillStatus, type BillType } from './billKinds.ts'
import type { FeeFacts } from './fees.ts'
import type { Goods, Prices } from './goods.ts'
import { money, sum } from './money.ts'

export type { BillStatus, BillType }

export interface BillLine {
  goods: Goods
  /** The sale type: "Z" sold, "L" given … */
  isLargess: string
  salUnitQty: number
  midUnitQty: number
  invUnitQty: number
  totalAmt: number
  /** Where they are not the goods' own. */
  prices?: Prices
  flavorDesc?: string
  causeDesc?: string
  remark?: string
  productionDate?: string
  /** Of the goods that came back in exchange. */
  returnProductionDate?: string
  /** The order meeting that the goods were owed from. */
  salOrderMeetID?: string
  /** In a visit-sale order: sold, given back or exchanged; without a word it is sold. */
  part?: 'XS' | 'XT' | 'XH'
  /** The promotion whose sets it belongs to. */
  plan?: { planID: string; sets: number }
  /** Counted goods: how many smallest units the books held. Only the difference moves. */
  bookQty?: number
}

/** What a bill does to a money account or, under a financial brand, to debts and to what was paid in advance. */
export interface Posting {
  field: 'payAmt' | 'arrearAmt' | 'prePayAmt'
  /** Of the account or the brand. */
  id: string
  /**
   * Below 0 money went out, debts were paid and advances used. With a customer the debts are his and the advances
   * were paid by him; with a supplier both are the company's.
   */
  amount: number
}

/** A part of a collection, and the bill whose debt it paid. */
export interface Clearing {
  bill: Bill
  amount: number
}

export interface Bill {
  billNo: string
  billType: BillType
  billStatus: BillStatus
  /** yyyy-mm-dd and hh:mm. */
  date: string
  time: string
  lines: BillLine[]
  /** What is left after the discount. */
  totalAmt: number
  discountAmt: number
  postings: readonly Posting[]
  /** The postings of each kind together. */
  payAmt: number
  arrearAmt: number
  prePayAmt: number
  /** How much of its debt was paid since. */
  clearedAmt: number
  /** The debts that a collection paid. */
  clearings: readonly Clearing[]
  /** The salesman, keeper or office worker whose bill it is. */
  userID: string
  /** Who wrote it down for him, and who approved it and when, where the books know. */
  entryUserID?: string
  reviewerID?: string
  reviewTime?: string
  deliverUserID?: string
  /** An order that the customer wrote in the company's online shop. */
  isMall?: boolean
  /** The vehicle that brings an order, and who helps. */
  vehicleID?: string
  assistantIDs?: readonly string[]
  /** Of a signed order: the customer took a part ("B") or nothing ("C"); else all of it. */
  signState?: 'B' | 'C'
  /** Its goods had left the warehouse before it was written: they can't run short. */
  hasLeft?: boolean
  customerID?: string
  supplierID?: string
  outWarehouseID?: string
  inWarehouseID?: string
  /** A collection: "A" paid in advance, "B" debts. A fee: "A" to "C" for a customer, "D" and on the company's own. */
  payType?: string
  feeName?: string
  fee?: FeeFacts
  remark: string
  /** Addresses of its pictures. */
  pictures: readonly string[]
  isPrinted: boolean
  /** Whether the user has handed the money in. */
  isHandedIn: boolean
  /** How the customer of an order will pay, in words. */
  paymentType?: string
  /** Whether the warehouse system has heard of the order. */
  isSynced?: boolean
  /** The visit on which it was written. */
  visitNo?: string
  /** The bills that were written as one with this number, and for each of them that number. */
  bills?: Bill[]
  coverNo?: string
  /** The bill that an order became when it was delivered. */
  delivery?: Bill
  /** The part of a composite bill that is still to be settled, where sales and returns are settled apart. */
  openBillNo?: string
}

/** Several bills that were written as one: a sale, a return, an exchange and owed goods. */
export type CompositeBill = Bill & { bills: Bill[]; customerID: string }

export interface VisitComment {
  userID: string
  text: string
  /** yyyy-mm-dd hh:mm */
  time: string
  isRead: boolean
}

/** What was counted for one item of a rating, and the points for it. */
export interface RatedItem {
  id: number
  number: number
  score: number
  modelRoom: string
  displayPhotos: string
}

export interface Visit {
  /** The bills that carry it belong to the visit. */
  billNo: string
  date: string
  /** hh:mm of signing in and out. */
  beginTime: string
  endTime: string
  userID: string
  customerID: string
  /** Where he signed in, and how many metres from the shop that was. */
  longitude: number
  latitude: number
  distance: number
  /** Addresses. */
  photos: readonly string[]
  /** The points, once it was rated. */
  rating?: number
  ratedItems?: readonly RatedItem[]
  /** Ids of the colleagues who like it. */
  likes: readonly string[]
  comments: readonly VisitComment[]
}

export const CASH = '1001'
export const BANK = '100201'
export const ACCOUNTS: readonly Choice[] = [
  { value: CASH, text: '现金' },
  { value: BANK, text: '农商银行对公账户' },
  { value: '100202', text: '微信' },
  { value: '100290', text: '在线支付' },
  { value: '100289', text: '银行在线支付' },
]
/** The customer pays there himself, with a code on the salesman's phone. */
export const isOnline = (accountID: string) => accountID === '100290' || accountID === '100289'

/** Balances that belong to no brand with an account of its own. */
export const GENERAL_BRAND = '2010010101010000000'

export const paid = (id: string, amount: number): Posting => ({ field: 'payAmt', id, amount })
export const owed = (amount: number, id = GENERAL_BRAND): Posting => ({ field: 'arrearAmt', id, amount })
export const advanced = (amount: number, id = GENERAL_BRAND): Posting => ({ field: 'prePayAmt', id, amount })

export const smallestUnits = ({ goods, salUnitQty, midUnitQty, invUnitQty }: BillLine) =>
  salUnitQty * goods.salUnitConversion + midUnitQty * goods.midUnitConversion + invUnitQty
export const costOf = (bill: Bill) => sum(bill.lines, (line) => smallestUnits(line) * line.goods.costPrice)
/** What is still owed on it. */
export const openAmt = ({ arrearAmt, clearedAmt }: Bill) => money(arrearAmt - clearedAmt)
/** Whose balances it changes: a customer's or a supplier's. */
export const partnerOf = ({ customerID, supplierID }: Pick<Bill, 'customerID' | 'supplierID'>) =>
  customerID ?? supplierID

function listAt<T>(lists: Map<string, T[]>, key: string): T[] {
  let list = lists.get(key)
  if (!list) lists.set(key, (list = []))
  return list
}

type Balance = Record<'arrearAmt' | 'prePayAmt', number>
type Computed = 'billNo' | 'clearedAmt' | 'coverNo' | 'delivery' | Posting['field']
export type Draft = Partial<Omit<Bill, Computed>> & Pick<Bill, 'billType' | 'date' | 'userID'>

const NONE: readonly never[] = []

function setPostings(bill: Bill, postings: readonly Posting[]) {
  bill.postings = postings.filter(({ amount }) => amount)
  bill.payAmt = bill.arrearAmt = bill.prePayAmt = 0
  for (const { field, amount } of bill.postings) bill[field] = money(bill[field] + amount)
}

/**
 * All bills and visits by date, and what follows from them: the balances of each customer and supplier.
 * New bills come in through `postBills`, which looks after the stock as well.
 */
export class Book {
  readonly byDate = new Map<string, Bill[]>()
  readonly visits = new Map<string, Visit[]>()
  /** The day on which somebody last visited each customer. */
  readonly lastVisits = new Map<string, string>()
  private readonly byPartner = new Map<string, Bill[]>()
  private readonly balances = new Map<string, Map<string, Balance>>()
  private readonly numbers = new Map<string, Map<string, number>>()

  add(draft: Draft): Bill {
    const { billType, date, lines = [] } = draft
    // What most bills have, in one order: there are many, and of one shape they take less time and room.
    const bill: Bill = {
      billNo: this.nextNumber(billType, date),
      billType,
      billStatus: 'B',
      date,
      time: '',
      lines,
      totalAmt: 0,
      discountAmt: 0,
      postings: NONE,
      payAmt: 0,
      arrearAmt: 0,
      prePayAmt: 0,
      clearedAmt: 0,
      clearings: NONE,
      userID: '',
      customerID: undefined,
      outWarehouseID: undefined,
      inWarehouseID: undefined,
      remark: '',
      pictures: NONE,
      isPrinted: false,
      isHandedIn: false,
      visitNo: undefined,
      coverNo: undefined,
    }
    Object.assign(bill, draft)
    bill.postings = NONE
    bill.time ||= dayjs().format('HH:mm')
    if (draft.totalAmt === undefined) bill.totalAmt = sum(lines, (line) => line.totalAmt)
    for (const part of bill.bills ?? NONE) part.coverNo = bill.billNo
    listAt(this.byDate, date).push(bill)
    const partner = partnerOf(bill)
    if (partner) listAt(this.byPartner, partner).push(bill)
    if (draft.postings) setPostings(bill, draft.postings)
    this.post(bill, 1)
    return bill
  }

  /** Settles a bill; how it was settled before is undone. */
  settle(bill: Bill, postings: readonly Posting[]) {
    this.post(bill, -1)
    setPostings(bill, postings)
    this.post(bill, 1)
  }

  /** Moves a bill on to another state. The balances follow. */
  setStatus(bill: Bill, billStatus: BillStatus) {
    this.post(bill, -1)
    bill.billStatus = billStatus
    this.post(bill, 1)
  }

  private post(bill: Bill, sign: 1 | -1) {
    const partner = partnerOf(bill)
    if (!partner || !isBooked(bill)) return
    for (const { field, id, amount } of bill.postings) {
      if (field === 'payAmt') continue
      const balance = this.brandBalanceOf(partner, id)
      balance[field] = money(balance[field] + sign * amount)
    }
    for (const { bill: cleared, amount } of bill.clearings)
      cleared.clearedAmt = money(cleared.clearedAmt + sign * amount)
  }

  /** A visit that has ended. */
  visit(draft: Pick<Visit, 'date' | 'userID' | 'customerID'> & Partial<Visit>): Visit {
    const { date, userID, customerID } = draft
    const visit: Visit = {
      billNo: draft.billNo ?? this.nextNumber('DXD', date),
      date,
      beginTime: draft.beginTime ?? '',
      endTime: draft.endTime ?? '',
      userID,
      customerID,
      longitude: draft.longitude ?? 0,
      latitude: draft.latitude ?? 0,
      distance: draft.distance ?? 0,
      photos: draft.photos ?? NONE,
      rating: draft.rating,
      ratedItems: draft.ratedItems,
      likes: draft.likes ?? NONE,
      comments: draft.comments ?? NONE,
    }
    listAt(this.visits, visit.date).push(visit)
    this.lastVisits.set(visit.customerID, visit.date)
    return visit
  }

  /** Of a customer or a supplier. */
  balanceOf(partnerID: string): Balance {
    const brands = [...(this.balances.get(partnerID)?.values() ?? [])]
    return {
      arrearAmt: sum(brands, ({ arrearAmt }) => arrearAmt),
      prePayAmt: sum(brands, ({ prePayAmt }) => prePayAmt),
    }
  }

  brandBalanceOf(partnerID: string, brandID: string): Balance {
    let brands = this.balances.get(partnerID)
    if (!brands) this.balances.set(partnerID, (brands = new Map()))
    let balance = brands.get(brandID)
    if (!balance) brands.set(brandID, (balance = { arrearAmt: 0, prePayAmt: 0 }))
    return balance
  }

  /** All bills from one date to another, both included; those that were undone too. */
  between(from: string, to: string): Bill[] {
    return [...this.byDate].flatMap(([date, bills]) => (date >= from && date <= to ? bills : []))
  }

  visitsBetween(from: string, to: string): Visit[] {
    return [...this.visits].flatMap(([date, visits]) => (date >= from && date <= to ? visits : []))
  }

  /** All that a customer or a supplier bought, gave back and was given, the latest first. */
  billsWith(partnerID: string): Bill[] {
    return (this.byPartner.get(partnerID) ?? []).filter((bill) => !isUndone(bill)).reverse()
  }

  /** The sales that a customer hasn't paid in full, the oldest first. */
  openBillsOf(customerID: string): Bill[] {
    return (this.byPartner.get(customerID) ?? []).filter(
      (bill) => bill.arrearAmt > bill.clearedAmt && isBooked(bill),
    )
  }

  /** The debts under a financial brand that an amount pays, the oldest first. */
  debtsPaidBy(customerID: string, amount: number, brandID = GENERAL_BRAND): Clearing[] {
    const clearings: Clearing[] = []
    let left = amount
    for (const bill of this.openBillsOf(customerID)) {
      if (!left) break
      const debts = bill.postings.filter(({ field, id }) => field === 'arrearAmt' && id === brandID)
      const part = Math.min(
        left,
        openAmt(bill),
        sum(debts, (debt) => debt.amount),
      )
      if (part > 0) clearings.push({ bill, amount: part })
      left = money(left - part)
    }
    return clearings
  }

  /** Its number tells the day of a bill. */
  billWith(billNo: unknown): Bill | undefined {
    const [, year, month, day] = /^[A-Z]+(\d{4})(\d\d)(\d\d)/.exec(String(billNo)) ?? []
    return this.byDate.get(`${year}-${month}-${day}`)?.find((bill) => bill.billNo === billNo)
  }

  /** "XSD202405170003": the third of its type on that day. */
  nextNumber(type: string, date: string): string {
    let counts = this.numbers.get(date)
    if (!counts) this.numbers.set(date, (counts = new Map()))
    const number = (counts.get(type) ?? 0) + 1
    counts.set(type, number)
    return `${type}${date.slice(0, 4)}${date.slice(5, 7)}${date.slice(8)}${String(number).padStart(4, '0')}`
  }
}
