/*
 * Fills in what a page leaves out of its filter criteria, from a catalogue kept by kind of
 * control. `completeCriterion` settles the id, lets `presetOf` find the preset and lays defaults,
 * criterion and preset over each other in that order, so the preset wins except for a few fields
 * taken from the page again. Afterwards it adjusts the entry by type: dates get a range, ticks and
 * chosen rows are taken over.
 */
import { SOURCES } from '@/api/filterSources'
import {
  initialOf,
  MORE,
  rangeOf,
  takeRows,
  takeTicks,
  type ChooserOptions,
  type Criterion,
  type FilterEntry,
} from '@/domain/filterCriteria'

const showSearch = true
/**
 * False, so `{ isMultiple }` in a table switches off the `true` that choosers start with.
 */
const isMultiple = false

const labelled = (submitText: string, source: ChooserOptions, options?: ChooserOptions): Criterion => ({
  submitText,
  ...source,
  ...options,
})

/** Choices by the id of the criterion. */
const CHOOSERS: Record<string, Criterion> = {
  customerClassify: labelled('客户类别', SOURCES.customerTypes, { showSearch }),
  financialBrand: labelled('品牌', SOURCES.brands, { showSearch }),
  domainList: labelled('片区', SOURCES.areas, { showSearch }),
  salesman: labelled('业务员', SOURCES.staff, { showSearch }),
  recordedUser: labelled('审核人', SOURCES.staff, { showSearch }),
  billType: labelled('单据类型', SOURCES.billTypes),
  billTypeNo: labelled('单据类型', SOURCES.settledBillTypes),
  notVisitedDays: {
    submitText: '拜访',
    isMultiple,
    options: [0, 3, 5, 7, 15, 30].map((days) => ({
      value: days,
      text: days ? `超${days}天未访` : '全部',
    })),
  },
  lineList: labelled('线路', SOURCES.routes, { isMultiple, showSearch }),
  customerLabel: labelled('客户标签', SOURCES.customerLabels, { showSearch }),
  orderBillType: { isMultiple },
  vehicle: labelled('配送车辆', SOURCES.vehicles, { showSearch }),
  supplier: labelled('供应商', SOURCES.suppliers, { showSearch }),
  purType: labelled('采购形式', SOURCES.purchaseTypes, { isMultiple }),
  account: labelled('账户', SOURCES.accounts, { isMultiple }),
  costType: labelled('费用类型', SOURCES.feeTypes, { isMultiple }),
  transTypeID: labelled('业务类型', SOURCES.moneyMoves, { isMultiple }),
  returnCause: labelled('库存状态', SOURCES.stockStates, { isMultiple }),
  salOrderMeet: labelled('订货会', SOURCES.orderMeets, { isMultiple }),
  classify: labelled('渠道', SOURCES.customerTypes),
  department: labelled('部门', SOURCES.departments),
}

/** Choices by family, for criteria whose id is the page's own. */
const FAMILIES: Record<NonNullable<Criterion['commonName']>, Criterion> = {
  customer: labelled('客户', SOURCES.customers, { showSearch }),
  salesman: labelled('业务员', SOURCES.salesmen, { showSearch }),
  warehouse: labelled('仓库', SOURCES.warehouses, { showSearch, isMultiple: true }),
  item: labelled('商品', SOURCES.goods, { showSearch }),
}

/** Stock is taken in one warehouse at a time. */
const ONE_WAREHOUSE: Record<string, Criterion> = { inventWarehouse: { isMultiple } }

/**
 * `domainList` also stands in `CHOOSERS`; the type of the criterion decides which one is used.
 */
const TREES: Record<string, Criterion> = {
  domainList: labelled('片区', SOURCES.areaTree, { isMultiple, checkStrictly: true }),
  brandList: labelled('商品类别', SOURCES.goodsTypes, { isMultiple: true, isHideAll: true }),
}

/** Each option: its value, its button, and its word in the summary where that differs. */
const radio = (submitText: string, ...options: [string | number, string, string?][]): Criterion => ({
  submitText,
  options: options.map(([value, text, word = text]) => ({ value, text, word })),
})

/**
 * The third item is the word for the summary: `>0` on the button reads 大于0 there. An empty word
 * stays empty, since only a missing one falls back to the button's text.
 */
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
      // The id goes first, the family is a fallback. For `inventWarehouse` the family says
      // multiple and `ONE_WAREHOUSE` turns it off; for other ids that spread adds nothing.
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

/**
 * Holds for `select`, `select-radio` and `tree-select`; a criterion without a type is none.
 */
const isChooser = ({ type }: Criterion) => !!type?.includes('select')

/** A page's criterion with everything that it leaves to the catalogue. */
export function completeCriterion(criterion: Criterion, key: string): FilterEntry {
  const prop = criterion.prop ?? key
  const preset = presetOf(criterion, prop)
  // Later spreads win, so a preset's `url` replaces the page's. The fields after it go back to the
  // page: `??` keeps even an empty `submitText` or `selected` that was given, and falls through
  // only for null or undefined.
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
    selected: criterion.selected ?? criterion.usual ?? '',
    list: criterion.list ?? [],
  }
  // The preset has just overwritten the page's options; they are put back here, though not for
  // `isPrintEd` and not when the list is empty.
  if (isOptional(prop) && criterion.options?.length) entry.options = criterion.options

  if (entry.type === 'date-picker') {
    // By now a missing label is an empty string rather than undefined, hence `||=`.
    entry.submitText ||= '请选择'
    entry.limit ??= '36'
    entry.selected = rangeOf(entry)
  }
  if (entry.type === 'single-check') {
    entry.submitText = ''
    if (entry.checked?.length) takeTicks(entry, entry.checked)
  }
  // Rows count only if nothing is selected yet; an empty array is truthy and so counts as
  // selected.
  if (isChooser(entry) && !entry.selected) takeRows(entry, entry.list)
  // Comes after `takeRows`, so that the rows just taken belong to the initial state.
  if (isChooser(entry)) entry.initial = initialOf(entry)
  return entry
}
