import { isUndone } from './billKinds.ts'
import { openAmt, type Bill, type BillStatus, type BillType, type Book } from './book.ts'

/** What is asked of a bill. A list lets through who is on it; nothing, or an empty list, lets all through. */
export interface BillQuery {
  /** yyyy-mm-dd, both included. */
  from?: string
  to?: string
  types?: readonly BillType[]
  states?: readonly BillStatus[]
  customers?: readonly string[]
  /** Who settles for the customers: what he has paid is found under each of them. */
  payers?: readonly string[]
  suppliers?: readonly string[]
  /** Whose bills they are, who wrote them, and who delivered. */
  users?: readonly string[]
  makers?: readonly string[]
  deliverers?: readonly string[]
  /** Any part that somebody had in it. */
  involved?: readonly string[]
  /** Either warehouse, or the one that goods left or came into. */
  houses?: readonly string[]
  out?: readonly string[]
  into?: readonly string[]
  goods?: readonly string[]
  /** Parts of the number and of the remark. */
  billNo?: string
  remark?: string
  visitNo?: string
  isPrinted?: boolean
  /** "none" was paid at once, "paid" later, "open" not yet. */
  debt?: readonly string[]
  /** Leaves out what was struck or called off. */
  isValid?: boolean
  /** Anything else. */
  where?(bill: Bill): boolean
}

export const makerOf = ({ entryUserID, userID }: Bill) => entryUserID ?? userID

/** Who sells in a shop hands the goods over himself. */
export const delivererOf = ({ billType, deliverUserID, userID }: Bill) =>
  deliverUserID ?? (['XSD', 'XST', 'CHD', 'HHD', 'JRD', 'FHD'].includes(billType) ? userID : undefined)

/** Who had a part in a bill. */
export const involvedIn = ({ userID, entryUserID, deliverUserID }: Bill) => [
  userID,
  entryUserID,
  deliverUserID,
]

const debtOf = (bill: Bill) => (bill.arrearAmt <= 0 ? 'none' : openAmt(bill) ? 'open' : 'paid')

type Test = (bill: Bill) => boolean

/** Only what was asked for is looked at: a year has some 50,000 bills. */
function testsOf(query: BillQuery): Test[] {
  const tests: Test[] = []
  const test = (isAsked: unknown, each: Test) => {
    if (isAsked) tests.push(each)
  }
  const among = <T>(list: readonly T[] | undefined, valuesOf: (bill: Bill) => readonly (T | undefined)[]) => {
    const wanted = new Set<T | undefined>(list)
    test(list?.length, (bill) => valuesOf(bill).some((value) => wanted.has(value)))
  }
  const types = new Set(query.types)
  const states = new Set(query.states)
  test(types.size, ({ billType }) => types.has(billType))
  test(states.size, ({ billStatus }) => states.has(billStatus))
  const [customers, payers] = [new Set(query.customers), new Set(query.payers)]
  test(
    customers.size,
    ({ billType, customerID = '' }) =>
      customers.has(customerID) || (billType === 'SKJ' && payers.has(customerID)),
  )
  among(query.suppliers, ({ supplierID }) => [supplierID])
  among(query.users, ({ userID }) => [userID])
  among(query.makers, (bill) => [makerOf(bill)])
  among(query.deliverers, (bill) => [delivererOf(bill)])
  among(query.involved, involvedIn)
  among(query.houses, housesOf)
  among(query.out, ({ outWarehouseID }) => [outWarehouseID])
  among(query.into, ({ inWarehouseID }) => [inWarehouseID])
  const goods = new Set(query.goods)
  test(goods.size, (bill) => linesOf(bill).some((line) => goods.has(line.goods.itemID)))
  among(query.debt, (bill) => [debtOf(bill)])
  const [billNo, remark] = [query.billNo?.trim().toUpperCase(), query.remark?.trim()]
  test(billNo, (bill) => bill.billNo.includes(billNo!))
  test(remark, (bill) => bill.remark.includes(remark!))
  test(query.visitNo, ({ visitNo }) => visitNo === query.visitNo)
  test(query.isPrinted !== undefined, ({ isPrinted }) => isPrinted === query.isPrinted)
  test(query.isValid, (bill) => !isUndone(bill))
  if (query.where) tests.push(query.where)
  return tests
}

/** The lines of a bill, or of all bills that were written as one. */
export const linesOf = ({ lines, bills }: Bill) => (bills ? bills.flatMap((part) => part.lines) : lines)

const housesOf = (bill: Bill): (string | undefined)[] =>
  (bill.bills ?? [bill]).flatMap(({ outWarehouseID, inWarehouseID }) => [outWarehouseID, inWarehouseID])

/** All bills that fit, the latest first. */
export function billsMatching({ byDate }: Book, query: BillQuery): Bill[] {
  const { from = '', to = '9999' } = query
  const tests = testsOf(query)
  const found: Bill[] = []
  for (const date of [...byDate.keys()].sort().reverse()) {
    if (date < from || date > to) continue
    const bills = byDate.get(date)!
    for (let at = bills.length - 1; at >= 0; at--)
      if (tests.every((isWanted) => isWanted(bills[at]!))) found.push(bills[at]!)
  }
  return found
}
