import type { Goods } from './goods.ts'

/** Sale, return, sales order, collection, fee, purchase, transfer, stocktaking. */
export type BillType = 'XSD' | 'XST' | 'XSY' | 'SKD' | 'FYD' | 'CGD' | 'DBD' | 'PKD'

export interface BillLine {
  goods: Goods
  /** "Z" sold, "L" given. */
  isLargess: 'Z' | 'L'
  salUnitQty: number
  midUnitQty: number
  invUnitQty: number
  totalAmt: number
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
  totalAmt: number
  /** Money that came in (or, below 0, went out), and the account it moved on. */
  payAmt: number
  accountID: string
  /** What the customer owes more, and what he has paid in advance more. */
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

export interface Visit {
  date: string
  userID: string
  customerID: string
  /** What colleagues wrote about it and the salesman hasn't read. */
  unreadComments: number
}

export const ACCOUNTS = [
  { accountID: '501', accountName: '现金' },
  { accountID: '502', accountName: '微信' },
  { accountID: '503', accountName: '支付宝' },
  { accountID: '504', accountName: '农商银行对公账户' },
]

export const money = (amount: number) => Math.round(amount * 100) / 100
export const sum = <T>(rows: readonly T[], amountOf: (row: T) => number): number =>
  money(rows.reduce((total, row) => total + amountOf(row), 0))

export const smallestUnits = ({ goods, salUnitQty, midUnitQty, invUnitQty }: BillLine) =>
  salUnitQty * goods.salUnitConversion + midUnitQty * goods.midUnitConversion + invUnitQty
export const costOf = (bill: Bill) => sum(bill.lines, (line) => smallestUnits(line) * line.goods.costPrice)

type Draft = Partial<Omit<Bill, 'billNo'>> & Pick<Bill, 'billType' | 'date' | 'userID'>

/** All bills and visits by date, and what follows from them: the balance of each customer. */
export class Book {
  readonly byDate = new Map<string, Bill[]>()
  readonly visits = new Map<string, Visit[]>()
  private readonly balances = new Map<string, { arrearAmt: number; prePayAmt: number }>()
  private readonly numbers = new Map<string, number>()

  add(draft: Draft): Bill {
    const { billType, date, lines = [] } = draft
    const key = billType + date.replaceAll('-', '')
    const number = (this.numbers.get(key) ?? 0) + 1
    this.numbers.set(key, number)
    const bill: Bill = {
      billNo: key + String(number).padStart(4, '0'),
      billStatus: 'B',
      time: '08:00',
      lines,
      totalAmt: sum(lines, (line) => line.totalAmt),
      payAmt: 0,
      accountID: '',
      arrearAmt: 0,
      prePayAmt: 0,
      isHandedIn: false,
      ...draft,
    }
    this.day(this.byDate, date).push(bill)
    if (bill.customerID) {
      const balance = this.balanceOf(bill.customerID)
      balance.arrearAmt = money(balance.arrearAmt + bill.arrearAmt)
      balance.prePayAmt = money(balance.prePayAmt + bill.prePayAmt)
    }
    return bill
  }

  visit(visit: Visit) {
    this.day(this.visits, visit.date).push(visit)
  }

  balanceOf(customerID: string) {
    let balance = this.balances.get(customerID)
    if (!balance) this.balances.set(customerID, (balance = { arrearAmt: 0, prePayAmt: 0 }))
    return balance
  }

  /** Bills from one date to another, both included. */
  between(from: string, to: string): Bill[] {
    return [...this.byDate].flatMap(([date, bills]) => (date >= from && date <= to ? bills : []))
  }

  visitsBetween(from: string, to: string): Visit[] {
    return [...this.visits].flatMap(([date, visits]) => (date >= from && date <= to ? visits : []))
  }

  private day<T>(days: Map<string, T[]>, date: string): T[] {
    let list = days.get(date)
    if (!list) days.set(date, (list = []))
    return list
  }
}
