import type { Choice } from '../lists.ts'
import type { Goods, Prices } from './goods.ts'
import { money, sum } from './money.ts'

/** Sale, return, exchange, owed goods, sales order, collection, fee, purchase, transfer, stocktaking. */
export type BillType = 'XSD' | 'XST' | 'CHD' | 'HHD' | 'XSY' | 'SKD' | 'FYD' | 'CGD' | 'DBD' | 'PKD'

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
}

/** What a bill does to a money account or, under a financial brand, to what a customer owes or has paid in advance. */
export interface Posting {
  field: 'payAmt' | 'arrearAmt' | 'prePayAmt'
  /** Of the account or the brand. */
  id: string
  /** Below 0 money went out, debts were paid and advances used. */
  amount: number
}

export interface Bill {
  billNo: string
  billType: BillType
  /** "A" waits for review, "B" reviewed. An order: "A" to dispatch, "B" to deliver, "C" done, "D" void. */
  billStatus: 'A' | 'B' | 'C' | 'D'
  /** yyyy-mm-dd and hh:mm. */
  date: string
  time: string
  lines: BillLine[]
  /** What is left after the discount. */
  totalAmt: number
  discountAmt: number
  postings: Posting[]
  /** The postings of each kind together. */
  payAmt: number
  arrearAmt: number
  prePayAmt: number
  /** The salesman, keeper or office worker whose bill it is. */
  userID: string
  deliverUserID?: string
  customerID?: string
  supplierID?: string
  outWarehouseID?: string
  inWarehouseID?: string
  feeName?: string
  /** Whether the user has handed the money in. */
  isHandedIn: boolean
}

/** Several bills that were written as one: a sale, a return, an exchange and owed goods. */
export interface CompositeBill {
  billNo: string
  /** "A" waits for review, "B" reviewed, "D" void. */
  billStatus: 'A' | 'B' | 'D'
  customerID: string
  userID: string
  remark: string
  /** Addresses of its pictures. */
  pictures: string[]
  bills: Bill[]
  /** The bill that is still to be settled, where sales and returns are settled apart. */
  openBillNo?: string
}

interface Visit {
  date: string
  userID: string
  customerID: string
  /** What colleagues wrote about it and the salesman hasn't read. */
  unreadComments: number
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

function listAt<T>(lists: Map<string, T[]>, key: string): T[] {
  let list = lists.get(key)
  if (!list) lists.set(key, (list = []))
  return list
}

type Balance = Record<'arrearAmt' | 'prePayAmt', number>
type Computed = 'billNo' | Posting['field']
export type Draft = Partial<Omit<Bill, Computed>> & Pick<Bill, 'billType' | 'date' | 'userID'>

/** All bills and visits by date, and what follows from them: the balances of each customer. */
export class Book {
  readonly byDate = new Map<string, Bill[]>()
  readonly visits = new Map<string, Visit[]>()
  /** The day on which somebody last visited each customer. */
  readonly lastVisits = new Map<string, string>()
  readonly composites: CompositeBill[] = []
  private readonly byCustomer = new Map<string, Bill[]>()
  private readonly balances = new Map<string, Map<string, Balance>>()
  private readonly numbers = new Map<string, number>()

  add({ postings = [], ...draft }: Draft): Bill {
    const { billType, date, lines = [] } = draft
    const bill: Bill = {
      billNo: this.nextNumber(billType, date),
      billStatus: 'B',
      time: '08:00',
      lines,
      totalAmt: sum(lines, (line) => line.totalAmt),
      discountAmt: 0,
      postings: [],
      payAmt: 0,
      arrearAmt: 0,
      prePayAmt: 0,
      isHandedIn: false,
      ...draft,
    }
    for (const list of this.listsOf(bill)) list.push(bill)
    this.settle(bill, postings)
    return bill
  }

  /** Settles a bill; how it was settled before is undone. */
  settle(bill: Bill, postings: Posting[]) {
    this.post(bill, -1)
    bill.postings = postings.filter(({ amount }) => amount)
    bill.payAmt = bill.arrearAmt = bill.prePayAmt = 0
    for (const { field, amount } of bill.postings) bill[field] = money(bill[field] + amount)
    this.post(bill, 1)
  }

  private post({ customerID, postings }: Bill, sign: 1 | -1) {
    if (!customerID) return
    for (const { field, id, amount } of postings) {
      if (field === 'payAmt') continue
      const balance = this.brandBalanceOf(customerID, id)
      balance[field] = money(balance[field] + sign * amount)
    }
  }

  /** Takes a bill out, as if it had never been written. */
  remove(bill: Bill) {
    this.settle(bill, [])
    for (const list of this.listsOf(bill)) list.splice(list.indexOf(bill), 1)
  }

  combine(draft: Omit<CompositeBill, 'billNo'>, date: string): CompositeBill {
    const composite = { billNo: this.nextNumber('ZHD', date), ...draft }
    this.composites.push(composite)
    return composite
  }

  visit(visit: Visit) {
    listAt(this.visits, visit.date).push(visit)
    this.lastVisits.set(visit.customerID, visit.date)
  }

  balanceOf(customerID: string): Balance {
    const brands = [...(this.balances.get(customerID)?.values() ?? [])]
    return {
      arrearAmt: sum(brands, ({ arrearAmt }) => arrearAmt),
      prePayAmt: sum(brands, ({ prePayAmt }) => prePayAmt),
    }
  }

  brandBalanceOf(customerID: string, brandID: string): Balance {
    let brands = this.balances.get(customerID)
    if (!brands) this.balances.set(customerID, (brands = new Map()))
    let balance = brands.get(brandID)
    if (!balance) brands.set(brandID, (balance = { arrearAmt: 0, prePayAmt: 0 }))
    return balance
  }

  /** Bills from one date to another, both included. */
  between(from: string, to: string): Bill[] {
    return [...this.byDate].flatMap(([date, bills]) => (date >= from && date <= to ? bills : []))
  }

  visitsBetween(from: string, to: string): Visit[] {
    return [...this.visits].flatMap(([date, visits]) => (date >= from && date <= to ? visits : []))
  }

  /** All that a customer bought, gave back and was given, the latest first. */
  billsWith(customerID: string): Bill[] {
    return [...(this.byCustomer.get(customerID) ?? [])].reverse()
  }

  private nextNumber(billType: string, date: string): string {
    const key = billType + date.replaceAll('-', '')
    const number = (this.numbers.get(key) ?? 0) + 1
    this.numbers.set(key, number)
    return key + String(number).padStart(4, '0')
  }

  private listsOf({ date, customerID }: Bill): Bill[][] {
    const ofDay = listAt(this.byDate, date)
    return customerID ? [ofDay, listAt(this.byCustomer, customerID)] : [ofDay]
  }
}
