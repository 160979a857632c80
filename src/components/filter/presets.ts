import { ERP } from '@/api/calls'
import {
  datePresets,
  initialOf,
  MORE,
  rangeOf,
  takeRange,
  takeRows,
  takeTicks,
  type ChooserOptions,
  type Criterion,
  type FilterEntry,
} from '@/domain/filterCriteria'

const showSearch = true
const isNewQuery = true
const isMultiple = false

/** A choice among the rows or the tree that a path gives. */
const from = (path: string, submitText: string, options?: ChooserOptions): Criterion => ({
  submitText,
  url: ERP + path,
  ...options,
})

const STAFF = 'dropDown/selectUserListForVue'
const CUSTOMER_TYPES = 'common/selectCustomerTypeComboList.html'

/** Choices by the id of the criterion. */
const CHOOSERS: Record<string, Criterion> = {
  customerClassify: from(CUSTOMER_TYPES, '客户类别', { showSearch }),
  financialBrand: from('common/selectBrandComboList.html', '品牌', {
    queryForm: { isPage: 'Y' },
    showSearch,
  }),
  domainList: from('dropDown/selectDomainList', '片区', {
    queryForm: { domainLevel: '1' },
    showSearch,
    isNewQuery,
  }),
  salesman: from(STAFF, '业务员', { showSearch, isNewQuery }),
  recordedUser: from(STAFF, '审核人', { showSearch, isNewQuery }),
  billType: from('dropDown/selectCustomerBillTypeList', '单据类型', { isNewQuery }),
  billTypeNo: from('settlementCustomer/selectBillTypeList.html', '单据类型', { isNextPage: false }),
  notVisitedDays: {
    submitText: '拜访',
    isMultiple,
    options: [0, 3, 5, 7, 15, 30].map((days) => ({
      value: days,
      text: days ? `超${days}天未访` : '全部',
    })),
  },
  lineList: from('mobile/selectLineList.html', '线路', { isMultiple, showSearch }),
  customerLabel: from('common/selectLabelList.html', '客户标签', { showSearch }),
  orderBillType: { isMultiple },
  vehicle: from('common/selectWarehouseInfoComboList.html', '配送车辆', {
    queryForm: { warehouseType: 'C' },
    showSearch,
  }),
  supplier: from('Account/supplierDefineVue/selectSupplierList.html', '供应商', {
    showSearch,
    valueKey: 'id',
    textKey: 'customerName',
  }),
  purType: from('dropDown/selectPurReturnCauseForVue', '采购形式', {
    queryForm: { current: -1, size: 999 },
    isMultiple,
    isNewQuery,
  }),
  account: from('common/selectCashAndBankAccountList.html', '账户', {
    queryForm: { isPage: 'N' },
    isMultiple,
  }),
  costType: from('dropDown/getCustomFeeTypeList', '费用类型', {
    queryForm: { current: 1, size: 1000 },
    isMultiple,
    isNewQuery,
  }),
  transTypeID: from('common/selectBillTyeComboList.html', '业务类型', {
    queryForm: { current: 1, size: 1000 },
    isMultiple,
  }),
  returnCause: from('pubReturn/selectInvStatusList.html', '库存状态', { isMultiple, searchKey: 'causeDesc' }),
  salOrderMeet: from('Account/salOrderMeetMange/selectOrderMeet.html', '订货会', {
    queryForm: { orderMeetType: 'A' },
    isMultiple,
  }),
  classify: from(CUSTOMER_TYPES, '渠道'),
  department: from('common/selectDepartmentInfoComboList.html', '部门'),
}

const EVERYWHERE = { isPage: 'Y', domainID: '', smallDomainID: '' }

/** Choices by family, for criteria whose id is the page's own. */
const FAMILIES: Record<NonNullable<Criterion['commonName']>, Criterion> = {
  customer: from('common/selectCustomerInfoComboListWithPage.html', '客户', {
    queryForm: EVERYWHERE,
    showSearch,
  }),
  salesman: from('common/selectUserInfoComboListWithPage.html', '业务员', {
    queryForm: EVERYWHERE,
    showSearch,
  }),
  warehouse: from('mobile/enterSearch/selectWarehouseList.html', '仓库', {
    queryForm: { isEnabled: 'Y' },
    showSearch,
    isMultiple: true,
  }),
  item: from('common/selectItemInfoDetailListWithPage.html', '商品', {
    queryForm: {
      isPage: 'Y',
      sortBy: 'DESC',
      sortField: 'entryDate',
      isEnabled: 'Y',
      keyWords: '',
      brandID: '',
      itemTypeID: '',
    },
    showSearch,
    valueKey: 'id',
    textKey: 'itemName',
  }),
}

/** Stock is taken in one warehouse at a time. */
const ONE_WAREHOUSE: Record<string, Criterion> = { inventWarehouse: { isMultiple } }

const TREES: Record<string, Criterion> = {
  domainList: from('customer/selectDomainTreeList', '片区', {
    queryForm: { queryType: 'A' },
    valueKey: 'id',
    textKey: 'domainDesc',
    childKey: 'secondList',
    isMultiple,
    checkStrictly: true,
  }),
  brandList: from('item/selectItemTypeList', '商品类别', {
    valueKey: 'value',
    textKey: 'text',
    childKey: 'secondList',
    isMultiple: true,
    isHideAll: true,
  }),
}

/** Each option: its value, its button, and its word in the summary where that differs. */
const radio = (submitText: string, ...options: [string | number, string, string?][]): Criterion => ({
  submitText,
  options: options.map(([value, text, word = text]) => ({ value, text, word })),
})

const RADIOS: Record<string, Criterion> = {
  arrearAmount: radio('欠款余额', [1, '>0', '大于0'], [2, '=0', '等于0'], [3, '<0', '小于0']),
  clearStatus: radio('清欠状态', ['A', '未清欠'], ['B', '已清欠'], ['', '全部']),
  checkType: radio('盘点形式', ['', '全部', '所有'], ['B', '盘盈'], ['A', '盘亏'], ['C', '盘平']),
  orderLoadStatus: radio(
    '占用量',
    ['', '全部', ''],
    ['2', '>0', '订单占用大于0'],
    ['3', '=0', '订单占用等于0'],
  ),
  isPrintEd: radio('打印状态', ['', '全部'], ['Y', '已打印'], ['N', '未打印']),
}

/** These take the page's own rows when it gives some. */
const isOptional = (prop: string) => prop === 'notVisitedDays' || (prop in RADIOS && prop !== 'isPrintEd')

function presetOf({ type, commonName }: Criterion, prop: string): Criterion | undefined {
  switch (type) {
    case 'select':
    case 'select-radio':
      return CHOOSERS[prop] ?? (commonName && { ...FAMILIES[commonName], ...ONE_WAREHOUSE[prop] })
    case 'tree-select':
      return TREES[prop]
    case 'radio':
      return RADIOS[prop]
    case 'input':
    case 'input-search':
      return prop === 'customerName' ? { submitText: '客户名称' } : undefined
  }
}

const isChooser = ({ type }: Criterion) => !!type?.includes('select')

/** A page's criterion with everything that it leaves to the catalogue. */
export function completeCriterion(criterion: Criterion, key: string, now: Date): FilterEntry {
  const prop = criterion.prop ?? key
  const preset = presetOf(criterion, prop)
  const entry: FilterEntry = {
    ...(isChooser(criterion) && { isMultiple: true, isNextPage: true, showChild: true }),
    isTree: criterion.type === 'tree-select',
    word: '',
    ...criterion,
    ...preset,
    prop,
    submitName: criterion.submitName ?? prop,
    submitText: criterion.submitText ?? preset?.submitText ?? (prop === MORE ? '筛选' : ''),
    hide: criterion.hide ?? false,
    selected: criterion.selected ?? '',
    list: criterion.list ?? [],
  }
  if (isOptional(prop) && criterion.options?.length) entry.options = criterion.options

  if (entry.type === 'date-picker') {
    entry.submitText ||= '请选择'
    entry.pickerList ??= datePresets(now)
    entry.limit ??= '36'
    // Only the text "0" marks the first shortcut from the start.
    entry.pickerCurrent ||= undefined
    if (entry.pickerCurrent === undefined) takeRange(entry, rangeOf(entry))
  }
  if (entry.type === 'single-check') {
    entry.submitText = ''
    if (entry.checked?.length) takeTicks(entry, entry.checked)
  }
  if (isChooser(entry) && !entry.selected) takeRows(entry, entry.list)
  if (isChooser(entry)) entry.initial = initialOf(entry)
  return entry
}
