import type { Company } from '../company.ts'
import { isBooked } from './billKinds.ts'
import { smallestUnits } from './book.ts'
import { isBestseller, type Goods } from './goods.ts'
import { money, sum } from './money.ts'

/** Suppliers give prizes for what their goods have won: vouchers to pay with, and more of the goods. */
const VOUCHERS = 500
const BOXES = 3

const bought = ({ book }: Company, supplierID: string) =>
  book.billsWith(supplierID).filter((bill) => bill.billType === 'CGD' && isBooked(bill))

/** What the vouchers of a supplier are still worth. */
export const vouchersOf = (company: Company, supplierID: string) =>
  money(VOUCHERS - sum(bought(company, supplierID), ({ prizeAmt = 0 }) => prizeAmt))

/** How many smallest units of a goods he still gives as prizes. */
export function prizesOf(company: Company, supplierID: string, goods: Goods) {
  if (!isBestseller(goods)) return 0
  const given = bought(company, supplierID)
    .flatMap(({ lines }) => lines)
    .filter((line) => line.goods === goods && line.isLargess === 'D')
  return money(BOXES * goods.salUnitConversion - sum(given, smallestUnits))
}
