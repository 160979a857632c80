import { renderSVG } from 'uqr'
import type { Company } from '../company.ts'
import { ACCOUNTS, isOnline, owed, paid, type Posting } from '../company/book.ts'
import { strike } from '../company/compositeBill.ts'
import { sum } from '../company/money.ts'
import { BUSINESS, Plain, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

/** Nobody scans the codes here: after so many questions the customer has paid. */
const QUESTIONS_TO_PAY = 3

const isToPayOnline = ({ field, id }: Posting) => field === 'payAmt' && isOnline(id)

/** The saved bill with this number, or all that stand in a composite bill with it. */
function billsOf({ book }: Company, billNo: unknown) {
  for (const composite of book.composites) {
    const bills = composite.bills.filter((bill) => bill.billNo === billNo || composite.billNo === billNo)
    if (bills.length) return { composite, bills }
  }
  throw new Refusal('单据不存在')
}

/** The payment service has an envelope of its own. */
const fromService = (answer: (call: UserCall) => object) =>
  signedIn((call) => {
    const reply = (result: object) =>
      new Plain('application/json;charset=utf-8', JSON.stringify({ code: 'SUCCESS', result }))
    try {
      return reply({ result_code: '0', result_msg: '', result_dataObj: answer(call) })
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      return reply({ result_code: '1', result_msg: error.message })
    }
  })

function createCode({ company, body }: UserCall) {
  const { bills } = billsOf(company, body.billNo)
  const postings = bills.flatMap((bill) => bill.postings.filter(isToPayOnline))
  const fen = Math.round(sum(postings, ({ amount }) => amount) * 100)
  if (!fen || Number(body.amount) !== fen) throw new Refusal('收款金额与单据不符')

  const payOrderId = `P${Date.now()}${company.onlineOrders.size}`
  company.onlineOrders.set(payOrderId, { bills, questions: 0 })
  const text = `演示付款码 ${body.billNo} ￥${fen / 100}`
  const picture = () => `data:image/svg+xml,${encodeURIComponent(renderSVG(text, { border: 2 }))}`
  return { payData: body.payType === '100289' ? text : picture(), payOrderId, mchOrderNo: `M${payOrderId}` }
}

function stateOf({ company, body }: UserCall) {
  const order = company.onlineOrders.get(body.payOrderNo)
  if (!order) throw new Refusal('支付订单不存在')
  order.questions++
  return { state: order.questions >= QUESTIONS_TO_PAY ? 2 : 1 }
}

/** For bills that the customer has not paid yet. */
const unpaid = (change: (call: UserCall, found: ReturnType<typeof billsOf>) => void) =>
  signedIn((call) => {
    const found = billsOf(call.company, call.body.billNo)
    for (const { bills, questions } of call.company.onlineOrders.values())
      if (questions >= QUESTIONS_TO_PAY && bills.some((bill) => found.bills.includes(bill)))
        throw new Refusal('客户已在线支付，不能再修改')
    change(call, found)
  })

/** Puts what was to be paid online elsewhere. */
const repost = (placeOf: (call: UserCall) => (amount: number) => Posting) =>
  unpaid((call, { bills }) => {
    const place = placeOf(call)
    for (const bill of bills)
      call.company.book.settle(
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
const undo = unpaid(({ company }, { composite, bills }) => strike(company, composite, bills))

export default {
  '/Account/pay/QrCodePayServlet': fromService(createCode),
  '/Account/pay/GetOrderPayStatusServlet': fromService(stateOf),

  // Each for a composite bill and for a sale bill.
  [`${BUSINESS}saleMobile/partRedStrickSynthesize`]: toDebt,
  [`${BUSINESS}sale/zgf/updateRecordNewForPartRedStrick`]: toDebt,
  [`${BUSINESS}saleMobile/updateRecordPaymentStrick`]: toAccount,
  [`${BUSINESS}sale/updateRecordPaymentStrick`]: toAccount,
  [`${BUSINESS}saleMobile/redSynthesize`]: undo,
  '/Account/vehicleMobile/updateRedStrikVehicleMobile.html': undo,
} satisfies Area
