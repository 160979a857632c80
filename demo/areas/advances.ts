/*
 * Takes advances in the two forms that clients send, and gives one back for printing. Both ways
 * write a bill; one answers with the bare number, the other with an object around it.
 */
import { advanceFromShop, advanceFromUnit, printedAdvance } from '../company/advances.ts'
import { BUSINESS, Refusal, signedIn, type Area } from '../route.ts'

/** What customers pay in advance. */
export default {
  [`${BUSINESS}settlementCustomer/payPreAmtMobile.html`]: signedIn((call) => advanceFromUnit(call).billNo),
  '/Account/salPayVueMobile/addAndRecordPrePayForMobile.html': signedIn((call) => ({
    billNo: advanceFromShop(call).billNo,
  })),
  [`${BUSINESS}print/selectPayPreObj.html`]: signedIn(({ company, body }) => {
    const bill = company.book.billWith(body.billNo)
    // A missing bill and one of another kind get the same refusal.
    if (bill?.payType !== 'A') throw new Refusal('单据不存在')
    return printedAdvance(company, bill)
  }),
} satisfies Area
