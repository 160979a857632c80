/*
 * Tells choosers where their rows come from and brings those rows into one shape. An entry of
 * `SOURCES` goes to `listSourceRows`, which asks its `url` and takes the rows out of the answer;
 * `toChoice` then gives a row its `value` and `text`. Both need the same options, since these name
 * the wrapping of the answer as well as the fields of a row. Neither reads `queryForm`, so the
 * caller has to put it into `request`.
 */
import { ask } from '@/common/request'
import type { ChooserOptions } from '@/domain/filterCriteria'
import type { Choice } from '@/domain/choice'
import type { Paging } from '@/domain/paging'
import { ERP, firstPageBusy } from './calls'

/**
 * The fields differ from path to path, so values stay `unknown` and `toChoice` casts without a
 * check. With `valueKey` "id" and `textKey` "customerName", a row `{ id: "7", customerName: "A" }`
 * keeps both fields and gains `value` "7" and `text` "A"; a key that the row lacks gives
 * `undefined`.
 */
export type SourceRow = Record<string, unknown>
interface Records {
  records?: SourceRow[]
}

/** The rows or tree nodes that a bottom-sheet chooser offers, as its options say. */
export async function listSourceRows(
  { url = '', isNewQuery }: ChooserOptions,
  request: object,
  paging: Paging,
) {
  // `paging` only goes into the request options here; the page number and size must already stand
  // in `request`, or the server never gets them.
  const data = await ask<SourceRow[] | (Records & { pageData?: Records }) | null>(
    url,
    request,
    firstPageBusy(paging),
  )
  // With `isNewQuery`, both `{ pageData: { records } }` and `{ records }` are unwrapped, while a
  // bare array passes as it is. A null answer gives `undefined` instead of throwing.
  const rows = isNewQuery && !Array.isArray(data) ? (data?.pageData ?? data)?.records : data
  // Callers can count on an array: null, or a wrapped answer whose options lack `isNewQuery`, ends
  // as an empty list that looks the same as no matches.
  return Array.isArray(rows) ? rows : []
}

/** Rows of one path are told by `value` and `text`, those of another by fields of their own. */
export const toChoice = (row: SourceRow, { valueKey = 'value', textKey = 'text' }: ChooserOptions) =>
  ({ ...row, value: row[valueKey], text: row[textKey] }) as Choice

/** Every row at once. */
const all = { current: 1, size: 1000 }
/**
 * Shared by `customers` and `salesmen`, so changing this object in place would alter the query of
 * both.
 */
const everywhere = { isPage: 'Y', domainID: '', smallDomainID: '' }

/**
 * `options` is spread last, so a `url` in it would replace the one built from `path`.
 */
const from = (path: string, options: ChooserOptions = {}): ChooserOptions => ({ url: ERP + path, ...options })
/** Newer paths wrap their rows. */
const wrapped = (path: string, queryForm?: object) =>
  from(path, { isNewQuery: true, ...(queryForm && { queryForm }) })

/** Where the filters of lists find their choices. */
export const SOURCES = {
  /** As on visits, without an area. */
  shops: from('mobile/selectCustomerList.html', {
    queryForm: { searchType: 3 },
    valueKey: 'id',
    textKey: 'customerName',
  }),
  customers: from('common/selectCustomerInfoComboListWithPage.html', { queryForm: everywhere }),
  customerTypes: from('common/selectCustomerTypeComboList.html'),
  customerLabels: from('common/selectLabelList.html'),
  areas: wrapped('dropDown/selectDomainList', { domainLevel: '1' }),
  areaTree: from('customer/selectDomainTreeList', {
    queryForm: { queryType: 'A' },
    valueKey: 'id',
    textKey: 'domainDesc',
    childKey: 'secondList',
  }),
  routes: from('mobile/selectLineList.html'),

  /** By which the keeper finds what a vehicle takes. */
  deliveryLines: wrapped('mobileDropDownList/selectDistributionLineList', { isFitterEnabled: 'Y' }),
  deliveryCustomerTypes: wrapped('mobileDropDownList/selectCustomerTypeList', { isFitterEnabled: 'Y' }),
  deliveryAreas: from('mobileDropDownList/selectDomainTreeList.html', {
    valueKey: 'id',
    textKey: 'domainDesc',
    childKey: 'secondList',
  }),

  staff: wrapped('dropDown/selectUserListForVue'),
  staffByDepartment: from('common/getSalesmanGroupDepartmentList', {
    queryForm: { groupType: 'B' },
    isNewQuery: false,
    isTree: true,
    childKey: 'childrenList',
  }),
  users: from('common/selectUserInfoComboListWithPage.html'),
  salesmen: from('common/selectUserInfoComboListWithPage.html', { queryForm: everywhere }),
  departments: from('common/selectDepartmentInfoComboList.html'),
  handInDepartments: wrapped('dropDown/selectDepartmentDownList'),
  handInCustomers: wrapped('customerDefine/selectCustomerList.html'),
  handInLabels: wrapped('dropDown/selectLabelList'),

  goods: from('common/selectItemInfoDetailListWithPage.html', {
    queryForm: {
      isPage: 'Y',
      sortBy: 'DESC',
      sortField: 'entryDate',
      isEnabled: 'Y',
      keyWords: '',
      brandID: '',
      itemTypeID: '',
    },
    valueKey: 'id',
    textKey: 'itemName',
  }),
  goodsTypes: from('item/selectItemTypeList', {
    valueKey: 'value',
    textKey: 'text',
    childKey: 'secondList',
  }),
  brands: from('common/selectBrandComboList.html', { queryForm: { isPage: 'Y' } }),
  warehouses: from('mobile/enterSearch/selectWarehouseList.html', { queryForm: { isEnabled: 'Y' } }),
  /** Those that are closed, too. */
  allWarehouses: from('common/selectWarehouseInfoComboList.html'),
  vehicles: from('common/selectWarehouseInfoComboList.html', { queryForm: { warehouseType: 'C' } }),
  stockStates: from('pubReturn/selectInvStatusList.html', { searchKey: 'causeDesc' }),
  suppliers: from('Account/supplierDefineVue/selectSupplierList.html', {
    valueKey: 'id',
    textKey: 'customerName',
  }),

  billTypes: wrapped('dropDown/selectCustomerBillTypeList'),
  settledBillTypes: from('settlementCustomer/selectBillTypeList.html', { isNextPage: false }),
  purchaseTypes: wrapped('dropDown/selectPurReturnCauseForVue', { current: -1, size: 999 }),
  accounts: from('common/selectCashAndBankAccountList.html', { queryForm: { isPage: 'N' } }),
  feeTypes: wrapped('dropDown/getCustomFeeTypeList', all),
  moneyMoves: from('common/selectBillTyeComboList.html', { queryForm: all }),
  orderMeets: from('Account/salOrderMeetMange/selectOrderMeet.html', { queryForm: { orderMeetType: 'A' } }),
} satisfies Record<string, ChooserOptions>
