import { ACCOUNTS } from '../company/book.ts'
import { FEES } from '../company/history.ts'
import { MEETS } from '../company/orderMeets.ts'
import { listed, recorded, type Choice } from '../lists.ts'
import { BUSINESS, signedIn, type Area } from '../route.ts'

const choices = (texts: Record<string, string>): Choice[] =>
  Object.entries(texts).map(([value, text]) => ({ value, text }))

const BILL_TYPES = choices({
  XSD: '销售单',
  XST: '销售退货单',
  XSY: '销售订单',
  SKD: '收款单',
  FYD: '费用单',
})
const PURCHASES = choices({ A: '正常采购', B: '采购赠品', C: '采购换货' })
const BUSINESS_TYPES = choices({ 1: '销售收款', 2: '收欠款', 3: '收预收款', 4: '费用支出', 5: '采购付款' })

/** What only the filters of lists and reports offer. */
export default {
  [`${BUSINESS}dropDown/selectCustomerBillTypeList`]: recorded(() => BILL_TYPES),
  [`${BUSINESS}settlementCustomer/selectBillTypeList.html`]: signedIn(() => BILL_TYPES),
  [`${BUSINESS}common/selectBillTyeComboList.html`]: listed(() => BUSINESS_TYPES),
  [`${BUSINESS}dropDown/selectPurReturnCauseForVue`]: recorded(() => PURCHASES),
  [`${BUSINESS}dropDown/getCustomFeeTypeList`]: recorded(() =>
    FEES.map((text, at) => ({ value: String(701 + at), text })),
  ),
  [`${BUSINESS}common/selectCashAndBankAccountList.html`]: signedIn(() => ACCOUNTS),
  [`${BUSINESS}Account/salOrderMeetMange/selectOrderMeet.html`]: listed(() =>
    MEETS.map(({ salOrderMeetID, salOrderMeetName }) => ({ value: salOrderMeetID, text: salOrderMeetName })),
  ),
} satisfies Area
