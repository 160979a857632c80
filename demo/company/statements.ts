/*
 * Turns the postings of booked bills into entries, one for each posting that touches a partner's
 * debts or advances. `statementOf` picks the entries; `sumOfEntries`, `monthsOf` and `entryRow`
 * only read them and shape them for display. Balances take another path: `balancesOf` asks the
 * book for each brand's figure instead of adding up entries, and `behindFigure` and `balanceSums`
 * then work on its rows.
 */
import type { Company } from '../company.ts'
import { idsIn } from '../lists.ts'
import { isBooked } from './billKinds.ts'
import { billsMatching } from './billsMatching.ts'
import { headOf } from './billTexts.ts'
import { debtsOn, partnerOf, type Bill, type BillType } from './book.ts'
import { sum } from './money.ts'
import { gain, loss } from './moneyMoves.ts'

/** What a bill did under one brand to what a customer owes and has paid in advance; with a supplier it is the company. */
interface Entry {
  bill: Bill
  brandID: string
  arrearAmt: number
  prePayAmt: number
}

type Query = Record<string, unknown>
const text = (value: unknown) => String(value ?? '')

/**
 * A brand without a record on the bill counts as nothing cleared.
 */
const clearedOn = ({ bill, brandID }: Entry) => bill.cleared[brandID] ?? 0
/**
 * Judged by bill and brand, not by posting, so entries that share both are open or settled
 * together.
 */
const isOpen = ({ bill, brandID }: Entry) =>
  debtsOn(bill).some((debt) => debt.brandID === brandID && debt.openAmt)

/** All that has changed the balances of a customer or a supplier, the latest first. */
export function statementOf({ book }: Company, query: Query): Entry[] {
  const partner = text(query.customerID)
  // `text` makes a missing date an empty string, and `|| undefined` turns that into no limit at
  // all.
  const bills = billsMatching(book, {
    from: text(query.beginDate) || undefined,
    to: text(query.endDate) || undefined,
    types: idsIn(query.billType) as BillType[],
    users: idsIn(query.salesmanID),
    billNo: text(query.billNo),
    where: isBooked,
  })
  // A posting that names no partner belongs to the partner of its bill. The computed key comes
  // after the zeros and overwrites one of them, so an entry carries either a debt or an advance;
  // `payAmt` postings would fit neither and are left out.
  const entries = bills.flatMap((bill) =>
    bill.postings
      .filter(({ field, partnerID = partnerOf(bill) }) => field !== 'payAmt' && partnerID === partner)
      .map(({ field, id: brandID, amount }) => ({
        ...{ bill, brandID, arrearAmt: 0, prePayAmt: 0 },
        [field]: amount,
      })),
  )
  const { clearStatus } = query
  // "A" keeps what is open, any other value that isn't empty keeps what is settled, and without
  // one all entries stay.
  return clearStatus ? entries.filter((entry) => isOpen(entry) === (clearStatus === 'A')) : entries
}

export function sumOfEntries(entries: readonly Entry[]) {
  // With `Number` the amounts keep their signs, so the balance is net: 100 and -30 make 70.
  const [arrears, advances] = [entries.map((each) => each.arrearAmt), entries.map((each) => each.prePayAmt)]
  return {
    addArrearAmt: sum(arrears, gain),
    useArrearAmt: sum(arrears, loss),
    arrearBalanceAmt: sum(arrears, Number),
    addPrePayAmt: sum(advances, gain),
    usePrePayAmt: sum(advances, loss),
    prePayBalanceAmt: sum(advances, Number),
  }
}

export function entryRow(company: Company, entry: Entry) {
  const { bill, brandID, arrearAmt: arrearStrikAmt, prePayAmt: prePayStrikAmt } = entry
  // The head is spread first, so the fields below win where names coincide.
  return {
    ...headOf(company, bill),
    ...(bill.billType === 'SKJ' && { settlementCustomerBillNo: bill.billNo }),
    ...{ arrearStrikAmt, prePayStrikAmt },
    checkAmt: Math.abs(clearedOn(entry)),
    financialBrandName: company.financialBrands.find(({ value }) => value === brandID)?.text ?? '',
  }
}

/** The same by month, the latest first. */
export function monthsOf(entries: readonly Entry[]) {
  // A Map keeps the order of insertion, so the months come in the order of the entries: the latest
  // is first only if they were passed that way.
  const months = new Map<string, Entry[]>()
  for (const entry of entries) {
    const month = entry.bill.date.slice(0, 7)
    months.set(month, [...(months.get(month) ?? []), entry])
  }
  return [...months].map(([name, all]) => {
    const { useArrearAmt, ...sums } = sumOfEntries(all)
    // `Number` drops the leading zero: "03" becomes month 3.
    const [year, month] = name.split('-').map(Number)
    return { year, month, ...sums, useArrearAmt, checkArrearAmt: useArrearAmt }
  })
}

interface Partner {
  customerID: string
  customerName: string
}
export interface PartnerBalance extends Partner {
  arrearTotalAmt: number
  prePayTotalAmt: number
  brandAcountList: { brandName: string; arrearTotalAmt: number; prePayTotalAmt: number }[]
}

/** What is open with some customers or suppliers, under all brands or those that are named. */
export const balancesOf = (
  { book, financialBrands }: Company,
  partners: readonly Partner[],
  isAsked: (brandID: string) => boolean = () => true,
): PartnerBalance[] =>
  partners.map(({ customerID, customerName }) => {
    const brandAcountList = financialBrands
      .filter(({ value }) => isAsked(value))
      .map(({ value, text: brandName }) => {
        const { arrearAmt, prePayAmt } = book.brandBalanceOf(customerID, value)
        return { brandName, arrearTotalAmt: arrearAmt, prePayTotalAmt: prePayAmt }
      })
      .filter(({ arrearTotalAmt, prePayTotalAmt }) => arrearTotalAmt || prePayTotalAmt)
    // The totals cover only the brands kept above. A partner with nothing open still gets a row,
    // with an empty list and totals of 0.
    return {
      ...{ customerID, customerName, brandAcountList },
      arrearTotalAmt: sum(brandAcountList, (brand) => brand.arrearTotalAmt),
      prePayTotalAmt: sum(brandAcountList, (brand) => brand.prePayTotalAmt),
    }
  })

/**
 * The total over the brands decides: 50 under one and -80 under another make -30, and the partner
 * isn't listed as owing.
 */
const owing = (rows: readonly PartnerBalance[]) => rows.filter(({ arrearTotalAmt }) => arrearTotalAmt > 0)
const inAdvance = (rows: readonly PartnerBalance[]) => rows.filter(({ prePayTotalAmt }) => prePayTotalAmt > 0)

/** Those that the chosen figure stands for: 1 for debts, 2 for advances. */
export const behindFigure = (rows: readonly PartnerBalance[], status: unknown) =>
  status === 1 ? owing(rows) : status === 2 ? inAdvance(rows) : rows

/**
 * Negative totals are left out rather than set off: partners at 50 and -20 give a count of 1 and a
 * sum of 50. A partner with both debts and advances counts on both sides.
 */
export const balanceSums = (rows: readonly PartnerBalance[]) => ({
  arrearCount: owing(rows).length,
  arrearTotalAmt: sum(owing(rows), ({ arrearTotalAmt }) => arrearTotalAmt),
  prePayCount: inAdvance(rows).length,
  prePayTotalAmt: sum(inAdvance(rows), ({ prePayTotalAmt }) => prePayTotalAmt),
})
