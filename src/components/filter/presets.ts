import {
  datePresets,
  MORE,
  takeRows,
  takeTicks,
  type Criterion,
  type FilterEntry,
} from '@/domain/filterCriteria'

const B = '/erpnew/account/c/wkxgl31jfc/'

const showSearch = true
const isNewQuery = true
const isMultiple = false

/** Choices by the id of the criterion. */
const CHOOSERS: Record<string, Criterion> = {
  customerClassify: {
    submitText: '客户类别',
    url: `${B}common/selectCustomerTypeComboList.html`,
    showSearch,
  },
  financialBrand: {
    submitText: '品牌',
    url: `${B}common/selectBrandComboList.html`,
    queryForm: { isPage: 'Y' },
    showSearch,
  },
  domainList: {
    submitText: '片区',
    url: `${B}dropDown/selectDomainList`,
    queryForm: { domainLevel: '1' },
    showSearch,
    isNewQuery,
  },
  salesman: { submitText: '业务员', url: `${B}dropDown/selectUserListForVue`, showSearch, isNewQuery },
  recordedUser: { submitText: '审核人', url: `${B}dropDown/selectUserListForVue`, showSearch, isNewQuery },
  billType: { submitText: '单据类型', url: `${B}dropDown/selectCustomerBillTypeList`, isNewQuery },
  billTypeNo: {
    submitText: '单据类型',
    url: `${B}settlementCustomer/selectBillTypeList.html`,
    isNextPage: false,
  },
  notVisitedDays: {
    submitText: '拜访',
    isMultiple,
    options: [
      { value: 0, text: '全部' },
      { value: 3, text: '超3天未访' },
      { value: 5, text: '超5天未访' },
      { value: 7, text: '超7天未访' },
      { value: 15, text: '超15天未访' },
      { value: 30, text: '超30天未访' },
    ],
  },
  lineList: { submitText: '线路', url: `${B}mobile/selectLineList.html`, isMultiple, showSearch },
  customerLabel: { submitText: '客户标签', url: `${B}common/selectLabelList.html`, showSearch },
  orderBillType: { isMultiple },
  vehicle: {
    submitText: '配送车辆',
    url: `${B}common/selectWarehouseInfoComboList.html`,
    queryForm: { warehouseType: 'C' },
    showSearch,
  },
  supplier: {
    submitText: '供应商',
    url: `${B}Account/supplierDefineVue/selectSupplierList.html`,
    showSearch,
    valueKey: 'id',
    textKey: 'customerName',
  },
  purType: {
    submitText: '采购形式',
    url: `${B}dropDown/selectPurReturnCauseForVue`,
    queryForm: { current: -1, size: 999 },
    isMultiple,
    isNewQuery,
  },
  account: {
    submitText: '账户',
    url: `${B}common/selectCashAndBankAccountList.html`,
    queryForm: { isPage: 'N' },
    isMultiple,
  },
  costType: {
    submitText: '费用类型',
    url: `${B}dropDown/getCustomFeeTypeList`,
    queryForm: { current: 1, size: 1000 },
    isMultiple,
    isNewQuery,
  },
  transTypeID: {
    submitText: '业务类型',
    url: `${B}common/selectBillTyeComboList.html`,
    queryForm: { current: 1, size: 1000 },
    isMultiple,
  },
  returnCause: {
    submitText: '库存状态',
    url: `${B}pubReturn/selectInvStatusList.html`,
    isMultiple,
    searchKey: 'causeDesc',
  },
  salOrderMeet: {
    submitText: '订货会',
    url: `${B}Account/salOrderMeetMange/selectOrderMeet.html`,
    queryForm: { orderMeetType: 'A' },
    isMultiple,
  },
  classify: { submitText: '渠道', url: `${B}common/selectCustomerTypeComboList.html` },
  department: { submitText: '部门', url: `${B}common/selectDepartmentInfoComboList.html` },
}

const EVERYWHERE = { isPage: 'Y', domainID: '', smallDomainID: '' }

/** Choices by family, for criteria whose id is the page's own. */
const FAMILIES: Record<NonNullable<Criterion['commonName']>, Criterion> = {
  customer: {
    submitText: '客户',
    url: `${B}common/selectCustomerInfoComboListWithPage.html`,
    queryForm: EVERYWHERE,
    showSearch,
  },
  salesman: {
    submitText: '业务员',
    url: `${B}common/selectUserInfoComboListWithPage.html`,
    queryForm: EVERYWHERE,
    showSearch,
  },
  warehouse: {
    submitText: '仓库',
    url: `${B}mobile/enterSearch/selectWarehouseList.html`,
    queryForm: { isEnabled: 'Y' },
    showSearch,
    isMultiple: true,
  },
  item: {
    submitText: '商品',
    url: `${B}common/selectItemInfoDetailListWithPage.html`,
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
  },
}

/** Stock is taken in one warehouse at a time. */
const ONE_WAREHOUSE: Record<string, Criterion> = { inventWarehouse: { isMultiple } }

const TREES: Record<string, Criterion> = {
  domainList: {
    submitText: '片区',
    url: `${B}customer/selectDomainTreeList`,
    queryForm: { queryType: 'A' },
    valueKey: 'id',
    textKey: 'domainDesc',
    childKey: 'secondList',
    isMultiple,
    checkStrictly: true,
  },
  brandList: {
    submitText: '商品类别',
    url: `${B}item/selectItemTypeList`,
    valueKey: 'value',
    textKey: 'text',
    childKey: 'secondList',
    isMultiple: true,
    isHideAll: true,
  },
}

const RADIOS: Record<string, Criterion> = {
  arrearAmount: {
    submitText: '欠款余额',
    options: [
      { value: 1, text: '>0', word: '大于0' },
      { value: 2, text: '=0', word: '等于0' },
      { value: 3, text: '<0', word: '小于0' },
    ],
  },
  clearStatus: {
    submitText: '清欠状态',
    options: [
      { value: 'A', text: '未清欠', word: '未清欠' },
      { value: 'B', text: '已清欠', word: '已清欠' },
      { value: '', text: '全部', word: '全部' },
    ],
  },
  checkType: {
    submitText: '盘点形式',
    options: [
      { value: '', text: '全部', word: '所有' },
      { value: 'B', text: '盘盈', word: '盘盈' },
      { value: 'A', text: '盘亏', word: '盘亏' },
      { value: 'C', text: '盘平', word: '盘平' },
    ],
  },
  orderLoadStatus: {
    submitText: '占用量',
    options: [
      { value: '', text: '全部', word: '' },
      { value: '2', text: '>0', word: '订单占用大于0' },
      { value: '3', text: '=0', word: '订单占用等于0' },
    ],
  },
  isPrintEd: {
    submitText: '打印状态',
    options: [
      { value: '', text: '全部', word: '全部' },
      { value: 'Y', text: '已打印', word: '已打印' },
      { value: 'N', text: '未打印', word: '未打印' },
    ],
  },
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
    radioValue: 1,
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
    entry.selected ||= ['', '']
    // Only the text "0" marks the first shortcut from the start.
    entry.pickerCurrent ||= undefined
  }
  if (entry.type === 'single-check') {
    entry.submitText = ''
    if (entry.checked?.length) takeTicks(entry, entry.checked)
  }
  if (isChooser(entry) && !entry.selected) takeRows(entry, entry.list)
  const { list, selected, word } = entry
  entry.initial = isChooser(entry) && list.length ? { list, selected, word } : undefined
  return entry
}
