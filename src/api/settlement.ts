import { ask, post } from '@/common/request'
import type { BillLine } from '@/domain/bill/line'
import type { Figure } from '@/domain/bill/units'
import type { PayBalance } from '@/domain/settlement/classicSettlement'
import type { BrandRow } from '@/domain/settlement/payment'
import { busy, busyWhole, ERP } from './calls'
import type { YesNo } from './enterprise'

/** Who pays for a customer, with all he owes and has paid in advance. */
export interface SettlementUnit {
  settlementCustomerID?: string
  settlementCustomerName?: string
  arrearAmt?: Figure
  prePayAmt?: Figure
  /** "Y": he pays once a month. */
  isMonthCheck?: YesNo
}

export const fetchSettlementUnit = (customerID: string) =>
  ask<SettlementUnit>(`${ERP}customerDefine/selectCustomerSettlementBalance.html`, { customerID }, busy)

/** The bill's amount and the customer's balances, by financial brand. */
export const listBrandBalances = (
  customerID: string,
  itemList: readonly BillLine[],
  returnItemList?: readonly BillLine[],
) =>
  ask<BrandRow[]>(
    `${ERP}publicRecord/selectSalPayBalanceByCustomerIDAPP`,
    { customerID, itemList, returnItemList },
    busyWhole,
  )

/** The same for the older bills, together with what the customer owes and has paid in advance. The lists are texts. */
export async function fetchPayBalance(bill: {
  customerID: string
  saleItemList: string
  returnItemList?: string
}): Promise<PayBalance> {
  const { customerPrePayAmt, customerArrearAmt, balanceDetailList } = await ask<{
    [field in keyof PayBalance]?: PayBalance[field] | null
  }>('/Account/mobileSearch/selectSalPayBalanceByCustomerID.html', bill, { ...busyWhole, formEncoded: true })
  return {
    customerPrePayAmt: customerPrePayAmt ?? '0',
    customerArrearAmt: customerArrearAmt ?? '0',
    balanceDetailList: balanceDetailList ?? [],
  }
}

export interface Account {
  value: string
  text: string
}

/** Some accounts have rules of their own here, and are known by their number as a text. */
const withTextIds = (accounts: readonly Account[]) =>
  accounts.map((account) => ({ ...account, value: String(account.value) }))

const accounts = (query: object) => () =>
  ask<{ pageData?: { records?: Account[] } }>(`${ERP}dropDown/selectAccountType`, query, busy).then((data) =>
    withTextIds(data.pageData?.records ?? []),
  )
/** The accounts that money is received on, and those that customers pay to online. */
export const listAccounts = accounts({ needZGF: 'Y' })
export const listOwnAccounts = accounts({})

/** The accounts beside the cash, for the older bills. */
export const listAccountTypes = () =>
  ask<Account[]>(`${ERP}mobile/enterSearch/selectAccountTypeList.html`, {}, busy).then(withTextIds)

/** The numbers of a saved composite bill and of its sale and return bills. */
export interface SavedBill {
  ZHD: string
  XSD?: string
  XST?: string
}

export const saveComposite = (bill: object) => post<SavedBill>(`${ERP}saleMobile/saleRecordSave`, bill, busy)

/** The second part of a bill whose sales and returns are settled apart. */
export const settleSecondPart = (payment: object) =>
  post<SavedBill>(`${ERP}saleMobile/recordedSynthesizeByBillNo`, payment, busy)
