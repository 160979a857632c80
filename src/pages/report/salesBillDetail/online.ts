/*
 * Decides whether a sale can still be paid online and offers two ways to do it: showing a payment
 * code or sharing the bill. Both are given the same two records, one about the payment and one
 * about the payer, built from the saved bill when the user taps. Number and type of a payment
 * change together: with a composite number the type is ZHD, otherwise XSD.
 */
import type { SavedBill } from '@/api/bills'
import PayByCode from '@/components/PayByCode.vue'
import { num } from '@/domain/bill/units'
import { BANK_ONLINE } from '@/domain/settlement/payment'
import { openOverlay } from '@/runtime/overlay'
import { readPower, readUser } from '@/store/session'
import type { Operations } from '@/use/bill'
import { shareAsDebt } from '@/use/shareBill'

/** Whether the customer can still pay the sale himself. */
export const isPayable = ({ zgfPayAmt, thirdPayStatus }: SavedBill) =>
  readPower().isPayModular === 'Y' && num(zgfPayAmt) > 0 && thirdPayStatus !== 'Y'

/** A part of a composite bill is paid with all of it. */
const payment = ({ synthesizeBillNo, billNo, zgfPayAmt }: SavedBill) => ({
  billNo: synthesizeBillNo || billNo,
  billType: synthesizeBillNo ? 'ZHD' : 'XSD',
  amount: num(zgfPayAmt),
  enterpriseCode: readUser()?.enterpriseCode ?? '',
  payType: readPower().payBank === 'D' ? BANK_ONLINE : '',
})
/**
 * The customer who settles goes before the one who bought.
 */
const payer = ({ billDate = '', settlementCustomerName, customerName = '' }: SavedBill) => ({
  billDate,
  customerName: settlementCustomerName || customerName,
})

export const ONLINE = {
  二维码收款: {
    run: (bill) => openOverlay(PayByCode, { params: payment(bill), subParams: payer(bill) }),
    success: '',
    then: 'reload',
  },
  分享单据: {
    run: (bill) => shareAsDebt(payment(bill), payer(bill)),
    success: '',
    then: 'reload',
  },
} satisfies Operations<SavedBill>
