/*
 * Answers the choosers for customers, areas, goods, brands and the like, and adds areas, customer
 * types and brands. Most lists are first built as rows with `value` and `text`, then narrowed and
 * paged by `found`; `listed` wraps that path for the plain ones. Filters on several ids go through
 * `among`. The adding functions check the whole input before they push anything, so a refused
 * request leaves the company's lists unchanged, and they derive new ids from the current length of
 * a list.
 */
import type { Company } from '../company.ts'
import { filesOf } from '../company/added.ts'
import { GENERAL_BRAND } from '../company/book.ts'
import type { Customer } from '../company/customers.ts'
import type { Goods } from '../company/goods.ts'
import { LABELS, labelsOf, routeOf, routes } from '../company/groups.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

/**
 * `value` is the id that comes back in later requests, while `text` is what `found` searches.
 */
interface Row {
  value: string
  text: string
}

/**
 * Ids follow the position, D1 to D4, so a new department belongs at the end; put in between, it
 * would shift the ids of those after it.
 */
const DEPARTMENTS: Row[] = ['业务部', '仓储部', '配送部', '办公室'].map((text, at) => ({
  value: `D${at + 1}`,
  text,
}))
/**
 * Numbered '1' to '6' by position, so the order of these names is part of their meaning.
 */
const STOCK_STATUSES: Row[] = ['正常', '临期', '过期', '破损', '包装污损', '待检'].map((text, at) => ({
  value: String(at + 1),
  text,
}))
const SALE_TYPES: Row[] = [
  { value: 'Z', text: '正常' },
  { value: 'L', text: '赠品' },
  { value: 'F', text: '陈列兑付' },
  { value: 'D', text: '兑奖' },
]
/** One sale type under several plans. */
const PLANS = ['饮料买十赠一', '中秋礼盒满减', '新店首单特惠（含陈列费返还，限八月）'].map((text, at) => ({
  value: 'D',
  text,
  planID: `P${at + 1}`,
}))

/** The page of the rows whose text holds the search text. Who asks for no page gets them all. */
function found<T extends { text: string }>(rows: readonly T[], { body }: UserCall, word = body.keyWords) {
  const { size = Infinity, isPage } = body
  // The page number may come as `page` or as `current`; the first one present wins, and without
  // either it is page 1.
  const page = body.page ?? body.current ?? 1
  // Written as a negated comparison so that NaN and text that is no number are refused too; `page
  // < 1` would let them through. A missing size is Infinity by now and passes.
  if (!(page >= 1) || !(size >= 1)) throw new Refusal('页码不正确')
  // A missing search word becomes the empty text, which every row contains, so nothing is filtered
  // out.
  const wanted = String(word ?? '')
    .trim()
    .toLowerCase()
  const all = rows.filter(({ text }) => text.toLowerCase().includes(wanted))
  // Page 2 with size 20 takes rows 20 to 39, counted from 0. The unlimited size is handled apart,
  // because a start of (2 - 1) * Infinity would leave any page after the first empty.
  return isPage === 'N' || size === Infinity ? all : all.slice((page - 1) * size, page * size)
}

/**
 * Turns a function that yields rows into a complete handler: it requires a signed-in user, builds
 * the rows from company and body, then searches and pages them.
 */
const listed = (rowsOf: (company: Company, body: UserCall['body']) => readonly Row[]) =>
  signedIn((call) => found(rowsOf(call.company, call.body), call))

/** Ids come as a quoted list: '1','2'. No list lets all through. */
function among(ids: unknown) {
  const text = String(ids ?? '')
  // The whole text must consist of quoted ids joined by commas, or be empty. The check has to come
  // before the split, since `slice(1, -1)` below cuts off the first and last character without
  // looking at them.
  if (!/^(?:'[^']*'(?:,'[^']*')*)?$/.test(text)) throw new Refusal('编号格式不正确')
  const wanted = new Set(text.split(',').map((id) => id.slice(1, -1)))
  // With '1','2' the set holds 1 and 2, and one hit among the values is enough, so a customer with
  // several labels passes on any of them. An undefined value matches only when no list was given.
  return (...values: (string | undefined)[]) => !text || values.some((value) => wanted.has(value!))
}

function findCustomers(call: UserCall) {
  const { company, body } = call
  const { domainID = '', smallDomainID, beginDate, endDate } = body
  // Customers carry the name of their type, while the request lists type ids, so this map leads
  // from name to id. A name that is not on file gives undefined and fails as soon as a list is
  // given.
  const types = new Map(filesOf(company).customerTypes.map(({ text, value }) => [text, value]))
  const [isLabelled, isOfType] = [among(body.label), among(body.classifyID)]
  // The area is compared by prefix because a small area's id begins with that of its big area:
  // '10' also finds customers in '1001'. `smallDomainID` must match exactly. Both dates are
  // included, and an empty filter lets everything through.
  const isWanted = (customer: Customer) =>
    customer.domainID.startsWith(domainID) &&
    (!smallDomainID || customer.domainID === smallDomainID) &&
    isLabelled(...labelsOf(customer).map(({ value }) => value)) &&
    isOfType(types.get(customer.customerTypeName)) &&
    (!beginDate || customer.createDate >= beginDate) &&
    (!endDate || customer.createDate <= endDate)
  // Nobody has been struck off, or waits for review.
  const customers =
    body.isEnabled === 'N' || body.isConfirmed === 'N' ? [] : company.customers.filter(isWanted)
  const rows = customers.map(({ customerID, customerName }) => ({
    value: customerID,
    text: customerName,
    image: '',
  }))
  return found(rows, call)
}

/**
 * The keys are the values a request may send as `sortField`. Each comparison sorts upwards;
 * `findGoods` turns the sign for descending order.
 */
const SORTS: Record<string, (a: Goods, b: Goods) => number> = {
  itemName: (a, b) => a.itemName.localeCompare(b.itemName, 'zh'),
  // The order of entry is read from the item number, so item ids have to be numeric; others would
  // give NaN, which leaves the order undefined.
  entryDate: (a, b) => Number(a.itemID) - Number(b.itemID),
}

function findGoods(call: UserCall) {
  const { company, body } = call
  const { brandID, itemTypeID, isEnabled, sortField = 'entryDate', sortBy } = body
  // `brandID` is looked up among the big categories here, and `itemTypeID` among their children;
  // the item's actual brand is filtered by `itemBrandID`. Goods hold names, not ids, so each id is
  // translated first. An id that is not found leaves undefined, which equals no category name.
  const type = company.categories.find(({ value }) => value === brandID)
  const smallType = company.categories
    .flatMap(({ children }) => children)
    .find(({ value }) => value === itemTypeID)
  const brands = new Map(filesOf(company).brands.map(({ text, value }) => [text, value]))
  const isOfBrand = among(body.itemBrandID)
  const sort = SORTS[sortField]
  // An unknown field, such as 'price', has no comparison and is refused here, before any goods are
  // filtered.
  if (!sort) throw new Refusal('排序方式不正确')

  // `filter` returns a new array, so the sort, which works in place, does not disturb the order of
  // `company.goods`. Sorting must precede `found`, or each page would be sorted by itself.
  const goods = company.goods
    .filter(
      (item) =>
        (!isEnabled || item.isEnabled === isEnabled) &&
        (!brandID || item.typeName === type?.text) &&
        (!itemTypeID || item.smallTypeName === smallType?.text) &&
        isOfBrand(brands.get(item.brandName)),
    )
    .sort((a, b) => (sortBy === 'DESC' ? -1 : 1) * sort(a, b))
  // `found` searches `text`, so the item name is lent to it under that key. The answer's own shape
  // is made afterwards, only for the rows on the page.
  return found(
    goods.map((item) => ({ ...item, text: item.itemName })),
    call,
  ).map(({ itemID, itemName, itemSpec, salBarCode, midBarCode, invBarCode, ...item }) => ({
    id: itemID,
    itemName,
    itemSpec,
    picUrl: '',
    salBarCode,
    midBarCode,
    invBarCode,
    conversion: item.salUnitConversion,
    midConversion: item.midUnitConversion,
    salUnitName: item.salUnitName,
    midUnitName: item.midUnitName,
    invUnitName: item.invUnitName,
  }))
}

/** Depth 2 are the big categories, 3 the small ones of those that are named. */
function categories(
  { categories: all }: Company,
  { currentdepth, parentItemTypeID }: UserCall['body'],
): Row[] {
  // The depth is compared strictly, so it must be sent as a number; the text '2' is refused. At
  // depth 3 without a list of parents, the small categories of all big ones are returned.
  if (currentdepth === 2) return all
  if (currentdepth !== 3) throw new Refusal('类别级别不正确')
  const isOfParent = among(parentItemTypeID)
  return all.flatMap(({ value, children }) => (isOfParent(value) ? children : []))
}

/**
 * The general brand is put in front on each call and is not stored with the company's brands. Its
 * `value` is also used to look up a customer's balance for it.
 */
const financialBrands = (company: Company): Row[] => [
  { value: GENERAL_BRAND, text: '综合品牌' },
  ...company.financialBrands,
]

/**
 * An empty `parentId` marks a big area. `addAreas` relies on this when it stores one.
 */
const bigAreas = ({ areas }: Company) => areas.filter(({ parentId }) => !parentId)
const smallAreas = ({ areas }: Company, id: string) => areas.filter(({ parentId }) => parentId === id)
const areaRow = ({ id, domainDesc }: { id: string; domainDesc: string }) => ({ value: id, text: domainDesc })

function addAreas({ company, body: { parent, child = [] } }: UserCall) {
  const { areas } = company
  // An id means that small areas are added below an existing big area, and it must be found.
  // Without an id a new big area is created. The name is required in both cases.
  const known = areas.find(({ id }) => id === parent?.id)
  if (!parent?.domainDesc || (parent.id && !known)) throw new Refusal('大片区不存在')
  const names: string[] = child.map(({ domainDesc }: { domainDesc: string }) => domainDesc)
  // Name clashes are collected and reported together rather than stopping at the first. Small
  // areas can only clash below a known parent; a new big area is checked against the other big
  // ones instead.
  const errorList = names
    .filter((name) => known && smallAreas(company, known.id).some(({ domainDesc }) => domainDesc === name))
    .map((name) => ({ level: 2, name, msg: `小片区“${name}”已存在` }))
  if (!known && bigAreas(company).some(({ domainDesc }) => domainDesc === parent.domainDesc))
    errorList.push({ level: 1, name: parent.domainDesc, msg: `大片区“${parent.domainDesc}”已存在` })
  if (errorList.length) return { code: 1, errorList }

  // With three big areas present, the next gets '13'. The count yields a free number only as long
  // as the ids run on without gaps.
  const id = known?.id ?? String(10 + bigAreas(company).length)
  if (!known) areas.push({ id, domainDesc: parent.domainDesc, parentId: '' })
  for (const domainDesc of names) {
    // Counted anew for each name, because the push below has just added one: below '13' come
    // '1301', then '1302'. The parent's id stays in front, which the prefix search in
    // `findCustomers` depends on.
    const number = smallAreas(company, id).length + 1
    areas.push({ id: id + String(number).padStart(2, '0'), domainDesc, parentId: id })
  }
  return { code: 0, errorList: [] }
}

function addCustomerTypes({ company, body }: UserCall) {
  const { customerTypes } = filesOf(company)
  const names: string[] = (body.list ?? []).map(({ classifyName }: { classifyName: string }) => classifyName)
  if (!names.length || names.some((name) => !name)) throw new Refusal('请输入客户类别')
  // One clash rejects the entire list, so a client can correct it and send it again without
  // creating duplicates of the rest.
  const errorList = names
    .filter((name) => customerTypes.some(({ text }) => text === name))
    .map((name) => ({ msg: `客户类别“${name}”已存在` }))
  if (errorList.length) return { code: 1, errorList }
  // The length grows with each push, so with four types on file two new ones get '905' and '906'.
  for (const text of names) customerTypes.push({ value: String(901 + customerTypes.length), text })
  return { code: 0, errorList: [] }
}

/**
 * Adds a single brand, so a clash is thrown as a refusal instead of being returned in an error
 * list. Any flag other than 'Y' is stored as 'N'.
 */
function addBrand({ company, body: { financialBrandName: text, isUseThisBrand } }: UserCall) {
  const { brands } = filesOf(company)
  if (!text) throw new Refusal('请输入品牌名')
  if (brands.some((brand) => brand.text === text)) throw new Refusal(`品牌“${text}”已存在`)
  brands.push({
    value: String(1001 + brands.length),
    text,
    isUseThisBrand: isUseThisBrand === 'Y' ? 'Y' : 'N',
  })
}

/** What the classic choosers list, and what can be added there. */
export const masterRecords: Area = {
  [`${BUSINESS}common/selectCustomerInfoComboListWithPage.html`]: signedIn(findCustomers),
  [`${BUSINESS}common/selectDomainInfoComboList.html`]: listed((company, { domainLevel, parentDomainID }) =>
    (domainLevel === 1 ? bigAreas(company) : smallAreas(company, parentDomainID)).map(areaRow),
  ),
  [`${BUSINESS}common/selectDomainInfoTreeComboList.html`]: signedIn(({ company }) =>
    bigAreas(company).map((area) => ({
      ...areaRow(area),
      subList: smallAreas(company, area.id).map(areaRow),
    })),
  ),
  [`${BUSINESS}mobile/insertDomain.html`]: signedIn(addAreas),
  [`${BUSINESS}common/selectCustomerTypeComboList.html`]: listed((company) => filesOf(company).customerTypes),
  [`${BUSINESS}mobile/insertCustomerType.html`]: signedIn(addCustomerTypes),
  [`${BUSINESS}common/selectLabelList.html`]: listed(() => LABELS),
  [`${BUSINESS}mobile/selectLineList.html`]: listed(routes),
  [`${BUSINESS}mobile/pubLine/selectLineListForSearch.html`]: signedIn((call) => ({
    data: found(routes(call.company), call).map(({ value, text }) => ({
      id: value,
      lineName: text,
      customerCount: call.company.customers.filter((customer) => routeOf(customer) === value).length,
    })),
  })),

  // The office works at the desk, not with the app.
  [`${BUSINESS}common/selectUserInfoComboListWithPage.html`]: listed(({ staff }, { accountType }) =>
    staff
      .filter((user) => user.isEnabled === 'Y' && (accountType !== 'B' || user.userTypeCode !== '006'))
      .map(({ id, userName }) => ({ value: id, text: userName })),
  ),
  [`${BUSINESS}common/selectDepartmentInfoComboList.html`]: listed(() => DEPARTMENTS),
  [`${BUSINESS}common/selectWarehouseInfoComboList.html`]: listed(({ warehouses }, { warehouseType: type }) =>
    warehouses
      .filter(({ warehouseType }) => !type || warehouseType === type)
      .map(({ warehouseID, warehouseName }) => ({ value: warehouseID, text: warehouseName })),
  ),

  [`${BUSINESS}common/selectItemInfoDetailListWithPage.html`]: signedIn(findGoods),
  [`${BUSINESS}pubitemMaster/selectItemListWithPage.html`]: signedIn(findGoods),
  [`${BUSINESS}common/selectItemTypeListComboList.html`]: listed(categories),
  [`${BUSINESS}common/selectItemTypeInfoComboList.html`]: listed(categories),
  [`${BUSINESS}common/selectFinancialBrandComboList.html`]: listed(financialBrands),
  [`${BUSINESS}common/selectBrandComboList.html`]: listed((company) => filesOf(company).brands),
  [`${BUSINESS}common/selectBrandComboListNew.html`]: listed((company) => filesOf(company).brands),
  [`${BUSINESS}common/selectBrandPreAndArrearComboList.html`]: signedIn((call) =>
    found(financialBrands(call.company), call).map((brand) => ({
      ...brand,
      arrearAmt: call.company.book.brandBalanceOf(String(call.body.customerID), brand.value).arrearAmt,
    })),
  ),
  [`${BUSINESS}mobile/financialBrand/insertFinancialBrand.html`]: signedIn(addBrand),

  [`${BUSINESS}pubReturn/selectInvStatusList.html`]: signedIn((call) =>
    found(STOCK_STATUSES, call, call.body.causeDesc),
  ),
  [`${BUSINESS}common/selectSaleTypeInfoComboListWithPage.html`]: listed(() => SALE_TYPES),
  [`${BUSINESS}common/selectSaleTypeInfoPlainIdComboListWithPage.html`]: listed(() => [
    ...SALE_TYPES,
    ...PLANS,
  ]),
}
