import { headOf, nameOf } from '../company/billTexts.ts'
import { BUSINESS, Refusal, signedIn, type Area } from '../route.ts'
import { askedBill, paymentOf } from './billDetail.ts'

/** Money that was collected from customers: paid in advance ("A"), or for what they owed ("B"). */
export default {
  [`${BUSINESS}settlementCustomer/selectArrearsDetailCustomer.html`]: signedIn((call) => {
    const { company, body } = call
    const bill = askedBill({ ...call, body: { billNo: body.billNo, billType: 'SKD' } })
    if (bill.payType !== body.billType) throw new Refusal('单据不存在')
    const { billNo, billStatus, billStatusStr, ...head } = headOf(company, bill)
    const { payList, arrearAmtList, prePayAmtList } = paymentOf(company, bill)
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
      collectionInfo: payList.map(({ accountName, payAmt }) => `${accountName}￥${payAmt}`).join(' '),
      remark: bill.remark,
      isPrintEd: head.isPrintEd,
      arrearsList: bill.clearings.map(({ bill: cleared, amount }) => ({
        billType: headOf(company, cleared).billTypeName,
        salesmanName: nameOf(company, cleared.userID),
        billNo: cleared.billNo,
        entryDate: cleared.date,
        financialBrandName,
        payArrearAmt: amount,
      })),
    }
  }),
} satisfies Area
