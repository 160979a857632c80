/*
 * Offers fixed choices for filters, each as pairs of value and text. No handler here reads the
 * call or the company, so everyone who is signed in gets the same answer. The bill types go out at
 * two addresses in different wrappings.
 */
import { ACCOUNTS } from '../company/book.ts'
import { REPORTED_FEES } from '../company/fees.ts'
import { MONEY_MOVES } from '../company/moneyMoves.ts'
import { MEETS } from '../company/orderMeets.ts'
import { listed, recorded, type Choice } from '../lists.ts'
import { BUSINESS, signedIn, type Area } from '../route.ts'

/**
 * The key becomes the value: `{ Z: '正常' }` gives `{ value: 'Z', text: '正常' }`. Keys that aren't
 * whole numbers keep the order in which they are written, which is the order of the choices.
 */
const choices = (texts: Record<string, string>): Choice[] =>
  Object.entries(texts).map(([value, text]) => ({ value, text }))

const BILL_TYPES = choices({
  XSD: '销售单',
  XST: '销售退货单',
  XSY: '销售订单',
  SKD: '收款单',
  FYD: '费用单',
})
const PURCHASES = choices({ Z: '正常', L: '赠品', T: '搭赠补货' })

/** What only the filters of lists and reports offer. */
export default {
  [`${BUSINESS}dropDown/selectCustomerBillTypeList`]: recorded(() => BILL_TYPES),
  [`${BUSINESS}settlementCustomer/selectBillTypeList.html`]: signedIn(() => BILL_TYPES),
  [`${BUSINESS}common/selectBillTyeComboList.html`]: listed(() => MONEY_MOVES),
  [`${BUSINESS}dropDown/selectPurReturnCauseForVue`]: recorded(() => PURCHASES),
  [`${BUSINESS}dropDown/getCustomFeeTypeList`]: recorded(() => REPORTED_FEES),
  [`${BUSINESS}common/selectCashAndBankAccountList.html`]: signedIn(() => ACCOUNTS),
  [`${BUSINESS}Account/salOrderMeetMange/selectOrderMeet.html`]: listed(() =>
    MEETS.map(({ salOrderMeetID, salOrderMeetName }) => ({ value: salOrderMeetID, text: salOrderMeetName })),
  ),
} satisfies Area
