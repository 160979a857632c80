/*
 * Answers two questions about one goods, one customer and one salesman: how much moved under each
 * bill type in TYPES, and which lines made it up. Both routes start from the same flat list of
 * bill and line pairs, so they agree on what counts. The count route folds that list into one
 * quantity text per type, while the page route turns each pair into a record.
 */
import { smallestUnits, type Bill, type BillLine, type BillType } from '../company/book.ts'
import { qtyText } from '../company/goods.ts'
import { sum } from '../company/money.ts'
import { BUSINESS, signedIn, type Area, type UserCall } from '../route.ts'

const TYPES: BillType[] = ['XSD', 'XST', 'HHD']

/** What a salesman sold of a goods to a customer, took back or handed over, the latest first. */
function soldLines({ company, body }: UserCall): { bill: Bill; line: BillLine }[] {
  // The ids are turned into strings below because the comparisons are strict: a numeric id in the
  // body would otherwise match nothing.
  const { itemID, customerID, salesmanID } = body
  return company.book
    .billsWith(String(customerID))
    .filter(({ billType, userID }) => TYPES.includes(billType) && userID === String(salesmanID))
    .flatMap((bill) =>
      bill.lines.filter(({ goods }) => goods.itemID === String(itemID)).map((line) => ({ bill, line })),
    )
}

export default {
  [`${BUSINESS}saleMobile/selectSaleHistoryCount`]: signedIn((call) => {
    const sold = soldLines(call)
    return Object.fromEntries(
      TYPES.flatMap((type) => {
        const lines = sold.flatMap(({ bill, line }) => (bill.billType === type ? [line] : []))
        // A type without lines is left out of the answer instead of standing there with a zero.
        // All lines carry the goods asked for, so the first one supplies the units for the whole
        // sum.
        return lines[0] ? [[type, qtyText(lines[0].goods, sum(lines, smallestUnits))]] : []
      }),
    )
  }),
  [`${BUSINESS}saleMobile/selectSaleHistoryPage`]: signedIn((call) => ({
    records: soldLines(call).map(({ bill, line }) => {
      // A line without prices of its own falls back on those of its goods.
      const { goods, prices = goods, salUnitQty, midUnitQty, invUnitQty } = line
      const { salUnitName, midUnitName, invUnitName, salUnitConversion } = goods
      const { salUnitPrice, midUnitPrice, invUnitPrice } = prices
      return {
        billDate: bill.date,
        billType: bill.billType,
        salesmanName: call.company.staff.find(({ id }) => id === bill.userID)?.userName,
        ...{ salUnitName, midUnitName, invUnitName, salUnitConversion },
        ...{ salUnitQty, midUnitQty, invUnitQty },
        ...{ salUnitPrice, midUnitPrice, invUnitPrice },
      }
    }),
  })),
} satisfies Area
