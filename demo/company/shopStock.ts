/*
 * Keeps the reports in one in-memory array and seeds it from the company's customers and
 * bestsellers when it is built. Seeded reports go through the same `add` as later ones, which
 * gives out ids and bill numbers from the end of the array.
 */
import dayjs from 'dayjs'
import type { Company } from '../company.ts'
import type { BillLine } from './book.ts'
import { isBestseller } from './goods.ts'

/** What a salesman counted in a shop. */
export interface ShopStockReport {
  id: string
  billNo: string
  customerID: string
  userID: string
  /** yyyy-mm-dd hh:mm */
  time: string
  lines: readonly BillLine[]
  remark: string
}

/** The stock of the shops, as it was reported; the latest last. */
export class ShopStock {
  reports: ShopStockReport[] = []

  constructor(private readonly company: Company) {
    const goods = company.goods.filter(isBestseller)
    for (const [at, { customerID, salesmanID: userID }] of company.customers.entries()) {
      if (at % 4) continue
      // Customer 52 gets the bestsellers at 2, 3 and 4, in quantities 1, 2 and 3; past the end of
      // the list the slice is shorter or empty.
      const lines = goods.slice(at % 50, (at % 50) + 3).map((each, more) => this.lineOf(each, 1 + more))
      const time = `${dayjs(company.today)
        .subtract(3 + (at % 9), 'day')
        .format('YYYY-MM-DD')} 10:20`
      this.add({ customerID, userID, time, lines, remark: '' })
    }
  }

  private lineOf = (goods: BillLine['goods'], salUnitQty: number): BillLine => ({
    ...{ goods, isLargess: 'Z', salUnitQty, midUnitQty: 0, invUnitQty: 0, totalAmt: 0 },
    productionDate: dayjs(this.company.today).subtract(90, 'day').format('YYYY-MM-DD'),
  })

  add(report: Omit<ShopStockReport, 'id' | 'billNo'>): ShopStockReport {
    // Counts on from the last report: the first gets 70001, and its bill number ends in 0001.
    const id = String(Number(this.reports.at(-1)?.id ?? 70000) + 1)
    const added = {
      ...report,
      id,
      billNo: `KCSB${report.time.slice(0, 10).replaceAll('-', '')}${id.slice(-4)}`,
    }
    this.reports.push(added)
    return added
  }

  /**
   * Compares by identity, so a copy of a report removes nothing.
   */
  remove = (report: ShopStockReport) => (this.reports = this.reports.filter((each) => each !== report))
}
