/*
 * Serves the routes for money that customers pay: lists of open debts, balances of the units that
 * settle for shops, the taking of a payment and the reading back of a collection bill. Requests
 * narrow debts through isAsked, debtsOfUnit gathers them over the shops of a unit, and debtRow
 * shapes them for the client. matched proposes which debts an amount would cover but takes no
 * payment; that is left to collectFromShop and collectFromUnit. The two detail routes start from a
 * stored bill instead and follow its clearings to the bills that were paid.
 */
import { advancesOn } from '../company/advances.ts'
import { isBooked, kindOf } from '../company/billKinds.ts'
import { headOf, nameOf } from '../company/billTexts.ts'
import { debtsOn, type Debt } from '../company/book.ts'
import { collectFromShop, collectFromUnit, debtID } from '../company/collections.ts'
import { money } from '../company/money.ts'
import { balanceOfUnit, unitOf, unitWith } from '../company/units.ts'
import { amongQuoted, idsIn, pageOf } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'
import { accountsText, askedBill, paymentOf } from './billDetail.ts'

const UNIT = `${BUSINESS}settlementCustomer/`

/** What is asked of debts: dates, number, salesmen. */
function isAsked({ body }: UserCall) {
  // The request is read once, and the returned test then runs on the debts. An empty list of
  // salesmen, an absent date or an empty number filters nothing out. Both dates are inclusive and
  // are compared as they stand, so they must have the same form as bill.date.
  const users = idsIn(body.salesmanID)
  const billNo = String(body.billNo ?? '').toUpperCase()
  return ({ bill }: Debt) =>
    (!body.beginDate || bill.date >= body.beginDate) &&
    (!body.endDate || bill.date <= body.endDate) &&
    (!users.length || users.includes(bill.userID)) &&
    bill.billNo.includes(billNo)
}

/** The open bills of a unit's shops, the oldest first. */
function debtsOfUnit(call: UserCall, id: unknown) {
  const { shops } = unitWith(call.company, id)
  // flatMap leaves the debts shop by shop, so they are sorted by date afterwards; matched relies
  // on this order when it spends an amount. Bills of the same day stay in shop order, as the sort
  // is stable.
  return shops
    .flatMap(({ customerID }) => call.company.book.openDebtsOf(customerID))
    .sort((a, b) => a.bill.date.localeCompare(b.bill.date))
}

function brandName({ company }: UserCall, id: string) {
  // An id that no brand carries gives an empty name rather than an error.
  return company.financialBrands.find(({ value }) => value === id)?.text ?? ''
}

/**
 * Takes the call first and returns the mapper, so that it can be handed straight to map.
 * payArrearAmt is the part already settled: 100 owed with 30 still open gives 70.
 */
function debtRow(call: UserCall) {
  return (debt: Debt) => {
    const { bill, brandID, arrearAmt, openAmt } = debt
    const { customerName, salesmanName, billTypeName } = headOf(call.company, bill)
    return {
      id: debtID(debt),
      billNo: bill.billNo,
      billType: bill.billType,
      billTypeFormat: billTypeName,
      entryDate: bill.date,
      customerID: bill.customerID,
      customerName,
      settlementCustomerName: unitOf(call.company, bill.customerID).settlementCustomerName,
      salesmanName,
      financialBrandID: brandID,
      financialBrandName: brandName(call, brandID),
      arrearAmt,
      payArrearAmt: money(arrearAmt - openAmt),
      billArrearBalance: openAmt,
    }
  }
}

/** The oldest bills that an amount reaches; on a visit those of the shop alone. */
function matched(call: UserCall) {
  const { payAmt, prePayAmt, discountAmt, financialBrandID, settlementCustomerId, customerID } = call.body
  const brands = idsIn(financialBrandID)
  // The three amounts count alike, and an absent one is 0. left shrinks while the filter below
  // runs, so the result depends on the filter meeting the oldest debt first.
  let left = money(Number(payAmt || 0) + Number(prePayAmt || 0) + Number(discountAmt || 0))
  return debtsOfUnit(call, settlementCustomerId).filter(({ bill, brandID, openAmt }) => {
    const isMeant =
      openAmt > 0 &&
      (!brands.length || brands.includes(brandID)) &&
      (!customerID || bill.customerID === String(customerID))
    // With 100 to spend on open debts of 60, 50 and 40, left goes to 40, then to -10, and the
    // third is refused. The last bill taken may thus be covered only in part, and an amount of 0
    // selects nothing. A debt that is not meant leaves the amount untouched.
    if (!isMeant || left <= 0) return false
    left = money(left - openAmt)
    return true
  })
}

/** Money that was collected from customers: paid in advance ("A"), or for what they owed ("B"). */
export default {
  [`${BUSINESS}mobile/enterSalPay/selectSalPayList.html`]: signedIn((call) => {
    const { company, body } = call
    const brands = idsIn(body.financialBrandID)
    // Debts come customer by customer in the order of the ids; unlike in debtsOfUnit, nothing here
    // sorts them by date across customers.
    const debts = idsIn(body.customerID).flatMap((id) => company.book.openDebtsOf(id))
    const rows = debts
      .filter(isAsked(call))
      .filter(({ brandID }) => !brands.length || brands.includes(brandID))
    // The page is cut before the rows are built, so headOf runs just for the bills that are sent.
    return pageOf(rows, body).map(({ bill, brandID, arrearAmt, openAmt }) => {
      const { billTypeName, billDate, customerName, salesmanName, remark } = headOf(company, bill)
      return {
        soureBillNo: bill.billNo,
        ...{ billTypeName, billDate, customerName, salesmanName, remark },
        financialBrandName: brandName(call, brandID),
        arrearStrikAmt: arrearAmt,
        strikAmt: openAmt,
        unCheckAmt: openAmt,
      }
    })
  }),
  '/Account/salPayVueMobile/addAndRecordPayInfoForMobile.html': signedIn((call) => ({
    billNo: collectFromShop(call).billNo,
  })),

  [`${UNIT}selectArrearsAllListMobile.html`]: signedIn((call) => {
    const { settlementCustomerId, customerID, billType } = call.body
    // Both tests are built once and stand beside isAsked, which looks at neither shop nor bill
    // type.
    const [isOfShop, isOfType] = [amongQuoted(customerID), amongQuoted(billType)]
    const debts = debtsOfUnit(call, settlementCustomerId)
      .filter(isAsked(call))
      .filter(({ bill }) => isOfShop(bill.customerID) && isOfType(bill.billType))
    return { data: pageOf(debts, call.body).map(debtRow(call)) }
  }),
  [`${UNIT}autoSelectArrearsListMobile.html`]: signedIn((call) => ({
    data: matched(call).map(debtRow(call)),
  })),
  [`${UNIT}selectCustomerArrearsAndBalanceMobile.html`]: signedIn(({ company, body }) => {
    // No brand is passed here, whereas the two routes below ask the same function once for each
    // brand.
    const { arrearAmt, prePayAmt } = balanceOfUnit(company, unitWith(company, body.settlementCustomerId))
    return { arrearAmt, customerPrePayAmt: prePayAmt }
  }),
  [`${UNIT}selectFinanceBrandPreAndArrearListMobile.html`]: signedIn(({ company, body }) => {
    const unit = unitWith(company, body.settlementCustomerId)
    const records = company.financialBrands.map(({ value, text }) => ({
      financialBrandID: value,
      financialBrandName: text,
      ...balanceOfUnit(company, unit, value),
    }))
    // total counts the brands before the page is cut, so it does not shrink with the page.
    return { total: records.length, records: pageOf(records, body) }
  }),
  // The general brand comes first, whether there is anything under it or not.
  [`${UNIT}selectCustomerBalanceMobile.html`]: signedIn(({ company, body }) => {
    const unit = unitWith(company, body.settlementCustomerId)
    // The filter's at is the position in financialBrands, so the order of that list decides which
    // brand is kept with nothing paid in advance. A later brand with 0 is dropped.
    return company.financialBrands
      .map(({ value, text }) => ({
        financialBrandID: value,
        financialBrandName: text,
        customerPrePayAmt: balanceOfUnit(company, unit, value).prePayAmt,
      }))
      .filter(({ customerPrePayAmt }, at) => !at || customerPrePayAmt)
  }),
  [`${UNIT}updateArrearsMobile.html`]: signedIn((call) => collectFromUnit(call).billNo),

  [`${UNIT}selectArrearsDetail.html`]: signedIn((call) => {
    const { company, body } = call
    const bill = company.book.billWith(body.billNo)
    // A bill that is not found is refused here too, because undefined is not 'SKJ'. The billType
    // of the request is held against the payType of the bill, and is not checked when it is absent
    // or empty.
    if (bill?.billType !== 'SKJ' || (body.billType && body.billType !== bill.payType))
      throw new Refusal('单据不存在')
    const { payList, prePayAmtList } = paymentOf(company, bill)
    const head = headOf(company, bill)
    return {
      billNo: bill.billNo,
      settlementCustomerName: head.customerName,
      billStatus: bill.billStatus,
      billStatusFormat: head.billStatusStr,
      entryDateTime: head.entryDateTime,
      entryUserName: head.entryUserName,
      handleName: head.salesmanName,
      recordDateTime: bill.reviewTime ?? '',
      recordUserName: nameOf(company, bill.reviewerID),
      prepayTotalAmt: head.prePayAmt,
      prepayList: prePayAmtList.map(({ financialBrandName, prePayStrikAmt }) => ({
        financialBrandName,
        prePayAmt: prePayStrikAmt,
      })),
      payPreList: advancesOn(company, bill),
      payTotalAmt: bill.payAmt,
      payList,
      discountAmtTotalAmt: bill.discountAmt,
      arrearsList: bill.clearings.map(({ bill: paid, brandID, amount }) => {
        // The debt is picked by the brand of the clearing, as one bill can owe under several. The
        // ! counts on such a debt being there; otherwise reading arrearAmt below would throw.
        const debt = debtsOn(paid).find((each) => each.brandID === brandID)!
        // payArrearAmt below is what was paid apart from this bill. With 100 owed, 50 open and 30
        // paid here, a booked bill gives 20. While the bill is not booked its amount is not taken
        // off, so 100 owed with 80 open gives 20 as well.
        const { billTypeName, customerName } = headOf(company, paid)
        return {
          billNo: paid.billNo,
          billTypeFormat: paid.billType,
          billType: billTypeName,
          entryDate: paid.date,
          customerName,
          payArrearAmt: money(debt.arrearAmt - debt.openAmt - (isBooked(bill) ? amount : 0)),
          financialBrandName: brandName(call, brandID),
          thisPayAmt: amount,
          billArrearBalance: debt.openAmt,
        }
      }),
      remark: bill.remark,
      totalAmt: bill.totalAmt,
      isPrintEd: head.isPrintEd,
    }
  }),

  [`${UNIT}selectArrearsDetailCustomer.html`]: signedIn((call) => {
    const { company, body } = call
    // In this request billType holds the payType, as the next line shows, so askedBill gets a body
    // of its own with the fixed type 'SKD'.
    const bill = askedBill({ ...call, body: { billNo: body.billNo, billType: 'SKD' } })
    if (bill.payType !== body.billType) throw new Refusal('单据不存在')
    const { billNo, billStatus, billStatusStr, ...head } = headOf(company, bill)
    const { arrearAmtList, prePayAmtList } = paymentOf(company, bill)
    // One brand name stands for the whole bill: that of the first debt row, else of the first
    // advance row, else ''. The default in the pattern keeps a bill with neither from throwing.
    // The rows of arrearsList repeat this name.
    const [{ financialBrandName } = { financialBrandName: '' }] = [...arrearAmtList, ...prePayAmtList]
    return {
      ...{ billNo, billStatus, billStatusFormat: billStatusStr },
      customerName: head.customerName,
      entryDateTime: head.entryDateTime,
      salesmanName: head.salesmanName,
      financialBrandName,
      totalAmt: bill.totalAmt,
      discountAmtTotalAmt: bill.discountAmt,
      payTotalAmt: head.payAmt,
      collectionInfo: accountsText(bill),
      remark: bill.remark,
      isPrintEd: head.isPrintEd,
      arrearsList: bill.clearings.map(({ bill: cleared, amount }) => ({
        billType: kindOf(cleared).name,
        salesmanName: nameOf(company, cleared.userID),
        billNo: cleared.billNo,
        entryDate: cleared.date,
        financialBrandName,
        payArrearAmt: amount,
      })),
    }
  }),
} satisfies Area
