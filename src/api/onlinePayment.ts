import { ask, post } from '@/common/request'
import { busy, ERP } from './calls'

/** A bill that is paid online. */
export interface OnlinePayment {
  /** The composite bill's number for "ZHD", else the sale bill's. */
  billNo: string
  billType: string
  /** In yuan. */
  amount: number
  enterpriseCode: string
  /** "100289" through the bank, else empty. */
  payType: string
}

interface OldAnswer<T> {
  code: string
  result?: { result_code: string; result_msg?: string; result_dataObj?: T }
}

/** What the payment service refused, in its own words. */
export class PaymentRefused extends Error {}

async function askService<T>(path: string, data: object, showLoading: boolean): Promise<T> {
  const { code, result } = (await post(path, data, {
    showLoading,
    formEncoded: true,
  })) as unknown as OldAnswer<T>
  if (code !== 'SUCCESS' || result?.result_code !== '0' || !result.result_dataObj)
    throw new PaymentRefused((code === 'SUCCESS' && result?.result_msg) || '')
  return result.result_dataObj
}

export interface PaymentCode {
  /** With the bank the text of the code, else the address of its picture. */
  payData: string
  payOrderId?: string
  mchOrderNo?: string
}

export const requestPaymentCode = ({ billNo, enterpriseCode, amount, payType, billType }: OnlinePayment) =>
  askService<PaymentCode>(
    '/Account/pay/QrCodePayServlet',
    // In fen, and whole: 19.99 yuan are 1998.9999999999998.
    { billNo, enterpriseCode, amount: Math.round(amount * 100), payType, billType },
    true,
  )

export const askPaymentState = ({ enterpriseCode, payType }: OnlinePayment, code: PaymentCode) =>
  askService<{ state: number | string }>(
    '/Account/pay/GetOrderPayStatusServlet',
    { payOrderNo: code.payOrderId ?? '', billNo: code.mchOrderNo ?? '', enterpriseCode, payType },
    false,
  )

const isComposite = ({ billType }: Pick<OnlinePayment, 'billType'>) => billType === 'ZHD'

/** What was to be paid online becomes a debt. */
export const turnIntoDebt = (bill: OnlinePayment) =>
  ask(
    isComposite(bill)
      ? `${ERP}saleMobile/partRedStrickSynthesize`
      : `${ERP}sale/zgf/updateRecordNewForPartRedStrick`,
    { billNo: bill.billNo, enterpriseCode: bill.enterpriseCode },
  )

export const payOnAccount = (bill: OnlinePayment, account: { value: string; text: string }) =>
  ask(
    isComposite(bill) ? `${ERP}saleMobile/updateRecordPaymentStrick` : `${ERP}sale/updateRecordPaymentStrick`,
    { accountID: account.value, accountName: account.text, billNo: bill.billNo },
    busy,
  )

export const strikeBill = (bill: Pick<OnlinePayment, 'billNo' | 'billType'>) => {
  const { billNo, billType } = bill
  return isComposite(bill)
    ? ask(`${ERP}saleMobile/redSynthesize`, { billNo, billType }, busy)
    : ask(
        '/Account/vehicleMobile/updateRedStrikVehicleMobile.html',
        { billNo, billType },
        { ...busy, formEncoded: true },
      )
}
