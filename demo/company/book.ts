import { now } from '../clock.ts'
import type { Choice } from '../lists.ts'
import { isBooked, isUndone, type BillStatus, type BillType } from './billKinds.ts'
import type { FeeFacts } from './fees.ts'
import type { Goods, Prices } from './goods.ts'
import type { LendFacts } from './lending.ts'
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
  /** The customer's own prices when it was written. */
  usualPrices?: Prices
  /** What a smallest unit had cost the company when the goods changed hands. */
  costPrice?: number
  flavorDesc?: string
  /** Of a purchase. */
  batchName?: string
  causeDesc?: string
  remark?: string
  productionDate?: string
  /** Of the goods that came back in exchange. */
  returnProductionDate?: string
  /** The order meeting that the goods were owed from. */
  salOrderMeetID?: string
  /** The bill that promised the goods for display materials. */
  cashBillId?: string
  /** Display materials that came with the goods, where the bill tells of them. */
  materials?: readonly { materialID: string; qty: number }[]
  /** In a visit-sale order: sold, given back or exchanged; without a word it is sold. */
  part?: 'XS' | 'XT' | 'XH'
  /** The promotion whose sets it belongs to. */
  plan?: { planID: string; sets: number }
  /** Counted goods: how many smallest units the books held. Only the difference moves. */
  bookQty?: number
  /** The line of borrowed goods, by its place, that it gives back. */
  lentLine?: number
}

/** What a bill does to a money account or, under a financial brand, to debts and to what was paid in advance. */
export interface Posting {
  field: 'payAmt' | 'arrearAmt' | 'prePayAmt'
  /** Of the account or the brand. */
  id: string
  /** Whose balance it changes, where the bill is with several shops. */
  partnerID?: string
  /**
   * Below 0 money went out, debts were paid and advances used. With a customer the debts are his and the advances
   * were paid by him; with a supplier both are the company's.
   */
  amount: number
  /** How much of an advance was a discount. */
  discountAmt?: number
}

/** A part of a collection: the bill whose debt it paid, and under which brand. Below 0 it used up a credit. */
export interface Clearing {
  bill: Bill
  brandID: string
  amount: number
  /** How much of it was a discount. */
  discountAmt?: number
}

/** What is open on a bill under one brand; below 0 the company owes it. */
export interface Debt {
  bill: Bill
  brandID: string
  /** At first, and now. */
  arrearAmt: number
  openAmt: number
}

export interface Bill {
  billNo: string
  billType: BillType
  billStatus: BillStatus
  /** yyyy-mm-dd and hh:mm. */
  date: string
  time: string
  lines: BillLine[]
  /** What is left after the discount; of a collection all that it settles. */
  totalAmt: number
  discountAmt: number
  postings: readonly Posting[]
  /** The postings of each kind together. */
  payAmt: number
  arrearAmt: number
  prePayAmt: number
  /** How much of a purchase was paid with the supplier's vouchers. */
  prizeAmt?: number
  /** How much of its debt was paid since, by brand. */
  cleared: Readonly<Record<string, number>>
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
  /** A transfer that loads orders ("Y"), or takes off what came back ("A") or was left of them ("B"). */
  movedFor?: 'Y' | 'A' | 'B'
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
  /** Who in the office has taken it from its salesman, and who the money that he got on it. */
  billTakenBy?: string
  moneyTakenBy?: string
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
  /** Of borrowed goods; and of what gives them back: their bill, and whether the rest is let go. */
  lend?: LendFacts
  lendBillNo?: string
  settlesRest?: boolean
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
export const costOfLine = (line: BillLine) =>
  money(smallestUnits(line) * (line.costPrice ?? line.goods.costPrice))
export const costOf = (bill: Bill) => sum(bill.lines, costOfLine)
/** Nearly all bills are: they are told apart before anything is added up. */
const isPaidUp = ({ postings, arrearAmt, cleared, clearings }: Bill) =>
  clearings.length
    ? !money(arrearAmt + sum(clearings, ({ amount }) => amount))
    : postings.every(({ field, id, amount }) => field !== 'arrearAmt' || cleared[id] === amount)

/** Whether some of it was paid since. */
export const isCleared = ({ cleared }: Bill) => Object.values(cleared).some(Boolean)
/** What is still owed on it. Nobody owes anything on a bill that was undone. */
export const openAmt = (bill: Bill) => (isUndone(bill) ? 0 : sum(debtsOn(bill), (debt) => debt.openAmt))

/** What a bill has put on credit, by brand, less what was paid. What it paid itself is nobody's debt. */
export function debtsOn(bill: Bill): Debt[] {
  const amounts = new Map<string, number>()
  const add = (brandID: string, amount: number) =>
    amounts.set(brandID, money((amounts.get(brandID) ?? 0) + amount))
  for (const { field, id, amount } of bill.postings) if (field === 'arrearAmt') add(id, amount)
  for (const { brandID, amount } of bill.clearings) add(brandID, amount)
  return [...amounts].map(([brandID, arrearAmt]) => ({
    ...{ bill, brandID, arrearAmt },
    openAmt: money(arrearAmt - (bill.cleared[brandID] ?? 0)),
  }))
}
/** Whose balances it changes: a customer's or a supplier's. */
export const partnerOf = ({ customerID, supplierID }: Pick<Bill, 'customerID' | 'supplierID'>) =>
  customerID ?? supplierID

function listAt<T>(lists: Map<string, T[]>, key: string): T[] {
  let list = lists.get(key)
  if (!list) lists.set(key, (list = []))
  return list
}

/** By date: what is told afterwards has its place among the others. */
function enter(bills: Bill[], bill: Bill) {
  let at = bills.length
  while (at && bills[at - 1]!.date > bill.date) at--
  bills.splice(at, 0, bill)
}

type Balance = Record<'arrearAmt' | 'prePayAmt', number>
type Computed = 'billNo' | 'cleared' | 'coverNo' | 'delivery' | Posting['field']
export type Draft = Partial<Omit<Bill, Computed>> & Pick<Bill, 'billType' | 'date' | 'userID'>

const NONE: readonly never[] = []
const NOTHING = {}

/** A bill that nobody has entered yet. */
export function unsavedBill(draft: Draft): Bill {
  const { billType, date, lines = [] } = draft
  // What most bills have, in one order: there are many, and of one shape they take less time and room.
  const bill: Bill = {
    billNo: '',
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
    cleared: NOTHING,
    clearings: NONE,
    userID: '',
    customerID: undefined,
    outWarehouseID: undefined,
    inWarehouseID: undefined,
    remark: '',
    pictures: NONE,
    isPrinted: false,
    billTakenBy: undefined,
    moneyTakenBy: undefined,
    visitNo: undefined,
    coverNo: undefined,
  }
  return Object.assign(bill, draft)
}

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
    const bill = unsavedBill(draft)
    bill.billNo = this.nextNumber(billType, date)
    bill.postings = NONE
    bill.time ||= now().format('HH:mm')
    if (draft.totalAmt === undefined) bill.totalAmt = sum(lines, (line) => line.totalAmt)
    for (const part of bill.bills ?? NONE) part.coverNo = bill.billNo
    listAt(this.byDate, date).push(bill)
    // The shops whose debts it paid know it, too.
    const partners = new Set([partnerOf(bill), ...bill.clearings.map(({ bill: paid }) => paid.customerID)])
    for (const partner of partners) if (partner) enter(listAt(this.byPartner, partner), bill)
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
    for (const { field, id, amount, partnerID = partner } of bill.postings) {
      if (field === 'payAmt') continue
      const balance = this.brandBalanceOf(partnerID, id)
      balance[field] = money(balance[field] + sign * amount)
    }
    for (const { bill: paid, brandID, amount } of bill.clearings)
      paid.cleared = { ...paid.cleared, [brandID]: money((paid.cleared[brandID] ?? 0) + sign * amount) }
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

  /** What a customer hasn't paid, and his credits, the oldest first. */
  openDebtsOf(customerID: string): Debt[] {
    return (this.byPartner.get(customerID) ?? [])
      .filter((bill) => isBooked(bill) && !isPaidUp(bill))
      .flatMap(debtsOn)
      .filter(({ openAmt: amount }) => amount)
  }

  /** The debts under a financial brand that an amount pays, the oldest first. */
  debtsPaidBy(customerID: string, amount: number, brandID = GENERAL_BRAND): Clearing[] {
    const clearings: Clearing[] = []
    let left = amount
    for (const debt of this.openDebtsOf(customerID)) {
      if (!left) break
      const part = debt.brandID === brandID ? Math.min(left, debt.openAmt) : 0
      if (part > 0) clearings.push({ bill: debt.bill, brandID, amount: part })
      left = money(left - part)
    }
    return clearings
  }

  /** The bills that an order became when it was delivered. */
  deliveredBy({ delivery }: Bill): readonly Bill[] {
    return delivery ? (this.billWith(delivery.coverNo)?.bills ?? [delivery]) : []
  }

  /** The order that became this bill. */
  orderBehind(bill: Bill): Bill | undefined {
    const [part = bill] = bill.bills ?? []
    if (!part.customerID) return undefined
    return this.billsWith(part.customerID).find((order) => this.deliveredBy(order).includes(part))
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
