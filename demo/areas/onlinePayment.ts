/*
 * Plays the payment service for bills to be paid online, and lets the amount be moved to debt or
 * to an account instead. createCode stores an order in company.onlineOrders under a new id;
 * stateOf finds it there and counts how often it was asked about, so a code has to be made before
 * its state can be read. The two repost handlers rewrite the postings of the bills themselves.
 */
import { renderSVG } from 'uqr'
import { now } from '../clock.ts'
import type { Company } from '../company.ts'
import { ACCOUNTS, owed, paid, type Posting } from '../company/book.ts'
import { isPaidOnline, isToPayOnline, openOnline, QUESTIONS_TO_PAY } from '../company/payment.ts'
import { BUSINESS, Plain, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

/** The saved bill with this number, or all that stand in a composite bill with it. */
function billsOf({ book }: Company, billNo: unknown) {
  const bill = book.billWith(billNo)
  if (!bill) throw new Refusal('单据不存在')
  return bill.bills ?? [bill]
}

/** The payment service has an envelope of its own. */
const fromService = (answer: (call: UserCall) => object) =>
  signedIn((call) => {
    const reply = (result: object) =>
      new Plain('application/json;charset=utf-8', JSON.stringify({ code: 'SUCCESS', result }))
    try {
      return reply({ result_code: '0', result_msg: '', result_dataObj: answer(call) })
    } catch (error) {
      // A refusal becomes result_code '1' inside an envelope that still says SUCCESS; any other
      // error is thrown on, so that real failures aren't dressed up as answers.
      if (!(error instanceof Refusal)) throw error
      return reply({ result_code: '1', result_msg: error.message })
    }
  })

function createCode({ company, body }: UserCall) {
  const bills = billsOf(company, body.billNo)
  // Amounts are compared in whole fen, because 19.99 * 100 is 1998.9999999999998 in floating point
  // and would not equal 1999. An open amount of 0 is refused too.
  const fen = Math.round(openOnline(company, bills) * 100)
  if (!fen || Number(body.amount) !== fen) throw new Refusal('收款金额与单据不符')

  // The number of stored orders is part of the id, so two codes made in the same millisecond still
  // differ.
  const payOrderId = `P${now().valueOf()}${company.onlineOrders.size}`
  company.onlineOrders.set(payOrderId, { bills, questions: 0 })
  const text = `演示付款码 ${body.billNo} ￥${fen / 100}`
  // A function, so that the code is drawn only when the picture is what gets sent.
  const picture = () => `data:image/svg+xml,${encodeURIComponent(renderSVG(text, { border: 2 }))}`
  return { payData: body.payType === '100289' ? text : picture(), payOrderId, mchOrderNo: `M${payOrderId}` }
}

function stateOf({ company, body }: UserCall) {
  const order = company.onlineOrders.get(body.payOrderNo)
  if (!order) throw new Refusal('支付订单不存在')
  // Each question moves the order on: the answer is 1 until the count reaches QUESTIONS_TO_PAY,
  // and 2 from then on.
  order.questions++
  return { state: order.questions >= QUESTIONS_TO_PAY ? 2 : 1 }
}

/** Puts what the customer was to pay online elsewhere. */
const repost = (placeOf: (call: UserCall) => (amount: number) => Posting) =>
  signedIn((call) => {
    const { company, body } = call
    const bills = billsOf(company, body.billNo)
    if (isPaidOnline(company, bills)) throw new Refusal('客户已在线支付，不能再修改')
    // Worked out before the loop, so an unknown account refuses the request while all bills are
    // still unchanged.
    const place = placeOf(call)
    for (const bill of bills)
      company.book.settle(
        bill,
        bill.postings.map((posting) => (isToPayOnline(posting) ? place(posting.amount) : posting)),
      )
  })
const toDebt = repost(() => (amount) => owed(amount))
const toAccount = repost(({ body }) => {
  const account = ACCOUNTS.find(({ value }) => value === body.accountID)
  if (!account) throw new Refusal('收款账户不存在')
  return (amount) => paid(account.value, amount)
})

export default {
  '/Account/pay/QrCodePayServlet': fromService(createCode),
  '/Account/pay/GetOrderPayStatusServlet': fromService(stateOf),

  // Each for a composite bill and for a sale bill.
  [`${BUSINESS}saleMobile/partRedStrickSynthesize`]: toDebt,
  [`${BUSINESS}sale/zgf/updateRecordNewForPartRedStrick`]: toDebt,
  [`${BUSINESS}saleMobile/updateRecordPaymentStrick`]: toAccount,
  [`${BUSINESS}sale/updateRecordPaymentStrick`]: toAccount,
} satisfies Area
