/*
 * Prepares the payment of a bill and then saves it. The balance routes turn the sent rows into
 * lines, add them up by financial brand and set them beside what the customer already owes or has
 * prepaid. The two saving routes check the user's right first and then hand over to the composite
 * bill, answering with the numbers of its parts. The account lists hold back online accounts, one
 * of them unless they are asked for.
 */
import type { Company } from '../company.ts'
import {
  ACCOUNTS,
  CASH,
  GENERAL_BRAND,
  isOnline,
  type BillLine,
  type CompositeBill,
} from '../company/book.ts'
import { classicLines } from '../company/classicBill.ts'
import { saveComposite, settleOpenPart } from '../company/compositeBill.ts'
import { checkRight } from '../company/menus.ts'
import { money } from '../company/money.ts'
import { brandOf, postedLines } from '../company/postedLines.ts'
import { signedLines } from '../company/signing.ts'
import { balanceOfUnit, unitOf } from '../company/units.ts'
import { BUSINESS, signedIn, type Area, type UserCall } from '../route.ts'

/** The menu "综合开单". */
const SALE = 63

/**
 * Brands without a line get no entry, so readers have to supply the 0 themselves.
 */
function amountsByBrand(company: Company, lines: readonly BillLine[]): Map<string, number> {
  const amounts = new Map<string, number>()
  for (const { goods, totalAmt } of lines) {
    const brandID = brandOf(company, goods)
    amounts.set(brandID, money((amounts.get(brandID) ?? 0) + totalAmt))
  }
  return amounts
}

/** The part of the bill and the customer's balances that belong to each financial brand. */
function brandRows(
  { company, body }: UserCall,
  soldLines: readonly BillLine[],
  returnedLines: readonly BillLine[],
) {
  const { customerID } = company.customerWith(body.customerID)
  const sold = amountsByBrand(company, soldLines)
  const returned = amountsByBrand(company, returnedLines)
  const all = (amounts: Map<string, number>) => money([...amounts.values()].reduce((a, b) => a + b, 0))
  // When the returns outweigh the sales, the signs turn so that the brands add up to a positive
  // sum. With 100 sold of one brand and 150 returned of another, the rows show -100 and 150,
  // together 50. A tie keeps the plain sign.
  const sign = all(sold) < all(returned) ? -1 : 1

  // Rows follow the order of the company's brands. Those without an amount, debt or prepayment are
  // dropped, except the general brand, which stays even when all is zero.
  return company.financialBrands
    .map(({ value, text }) => {
      // A brand may be found on one side only; the defaults make the missing side 0.
      const [sale = 0, back = 0] = [sold.get(value), returned.get(value)]
      const { arrearAmt, prePayAmt } = company.book.brandBalanceOf(customerID, value)
      return {
        financialBrandID: value,
        financialBrandName: text,
        totalAmt: money(sign * (sale - back)),
        oldArrearAmt: arrearAmt,
        oldPrePayAmt: prePayAmt,
      }
    })
    .filter(
      ({ financialBrandID: id, totalAmt, oldArrearAmt, oldPrePayAmt }) =>
        id === GENERAL_BRAND || totalAmt || oldArrearAmt || oldPrePayAmt,
    )
}

const numbersOf = ({ billNo, bills }: CompositeBill) => {
  // A composite bill needn't have both parts; a missing one gives undefined.
  const numberOf = (type: string) => bills.find(({ billType }) => billType === type)?.billNo
  return { ZHD: billNo, XSD: numberOf('XSD'), XST: numberOf('XST') }
}

/** How a bill is paid, and its end: the save. */
export default {
  [`${BUSINESS}customerDefine/selectCustomerSettlementBalance.html`]: signedIn(({ company, body }) => {
    const customer = company.customerWith(body.customerID)
    // The balances belong to the unit that settles for the customer, which can bear another id,
    // while isMonthCheck is the customer's own.
    const unit = unitOf(company, customer.customerID)
    return {
      settlementCustomerID: unit.settlementCustomerId,
      settlementCustomerName: unit.settlementCustomerName,
      isMonthCheck: customer.isMonthCheck,
      ...balanceOfUnit(company, unit),
    }
  }),
  [`${BUSINESS}publicRecord/selectSalPayBalanceByCustomerIDAPP`]: signedIn((call) => {
    // The first row decides how the whole list is read. A signed quantity of 0 still counts as
    // present, and an empty or missing list falls through to the ordinary case.
    const { itemList, returnItemList } = call.body
    // Of an order at the door, what was signed for counts; of a refused one that is nothing.
    if (itemList?.[0]?.consignSalUnitQty !== undefined) {
      // Sales and returns come in one list here, so they are split by part before being summed.
      // Elsewhere they arrive as two lists.
      const lines = signedLines(call.company, itemList)
      const isBack = ({ part }: BillLine) => part === 'XT'
      return brandRows(
        call,
        lines.filter((line) => !isBack(line)),
        lines.filter(isBack),
      )
    }
    const sold = postedLines(call.company, itemList, '销售')
    return brandRows(call, sold, postedLines(call.company, returnItemList, '退货'))
  }),
  ['/Account/mobileSearch/selectSalPayBalanceByCustomerID.html']: signedIn((call) => {
    const { company, body } = call
    const sold = classicLines(company, body.saleItemList, '销售')
    // This balance is the customer's as a whole; the rows below break it down by brand.
    const { arrearAmt, prePayAmt } = company.book.balanceOf(String(body.customerID))
    return {
      customerArrearAmt: arrearAmt,
      customerPrePayAmt: prePayAmt,
      balanceDetailList: brandRows(call, sold, classicLines(company, body.returnItemList, '退货')),
    }
  }),
  [`${BUSINESS}mobile/enterSearch/selectAccountTypeList.html`]: signedIn(() =>
    ACCOUNTS.filter(({ value }) => value !== CASH && !isOnline(value)),
  ),
  [`${BUSINESS}dropDown/selectAccountType`]: signedIn(({ body }) => ({
    pageData: { records: ACCOUNTS.filter(({ value }) => body.needZGF === 'Y' || !isOnline(value)) },
  })),

  [`${BUSINESS}saleMobile/saleRecordSave`]: signedIn((call) => {
    // The right asked for depends on the status sent: 'B' needs the one to settle, anything else
    // the one to save. It must come first, since saveComposite does the saving.
    checkRight(call, [SALE], call.body.billStatus === 'B' ? '结账' : '保存')
    return numbersOf(saveComposite(call))
  }),
  [`${BUSINESS}saleMobile/recordedSynthesizeByBillNo`]: signedIn((call) => {
    // Settling the open part always needs the right to settle.
    checkRight(call, [SALE], '结账')
    return numbersOf(settleOpenPart(call))
  }),
} satisfies Area
