import dayjs from 'dayjs'
import type { Company } from '../company.ts'
import { money } from '../company/book.ts'
import type { Goods } from '../company/goods.ts'
import type { Staff } from '../company/people.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

const PARTS = ['XSD', 'XST', 'CHD']
const SLOTS = ['sale', 'return', 'exchange', 'exchangeIn', 'orderMeetBack']

/** "2箱1提3瓶" */
export function qtyText(goods: Goods, smallest: number): string {
  const { salUnitConversion: large, midUnitConversion: middle } = goods
  const parts: [number, string][] = []
  let left = smallest
  for (const [size, name] of [
    [large, goods.salUnitName],
    [middle, goods.midUnitName],
  ] as const) {
    if (size > 1 || size === large) parts.push([size ? Math.floor(left / size) : 0, name])
    left = size ? left % size : left
  }
  parts.push([large === 1 ? 0 : left, goods.invUnitName])
  const text = parts.map(([qty, name]) => (qty ? `${money(qty)}${name}` : '')).join('')
  return text || `0${goods.salUnitName}`
}

const convertUnit = ({
  salUnitName,
  midUnitName,
  invUnitName,
  salUnitConversion,
  midUnitConversion,
}: Goods) =>
  [
    `1${salUnitName}=${salUnitConversion}${invUnitName}`,
    midUnitConversion && `1${midUnitName}=${midUnitConversion}${invUnitName}`,
  ]
    .filter(Boolean)
    .join(' ')

/** What lies in a warehouse came on up to three days, the oldest first. */
function dateStocks(company: Company, goods: Goods, warehouseID: string) {
  const stock = company.stock.get(warehouseID)?.get(goods.itemID) ?? 0
  const seed = Number(goods.itemID)
  const count = stock > 2 ? (seed % 3) + 1 : 1
  const share = Math.floor(stock / count)
  return Array.from({ length: count }, (_, at) => {
    const qty = at === count - 1 ? stock - share * (count - 1) : share
    return {
      productionDate: dayjs(company.today)
        .subtract(((seed % 40) + 20) * (count - at), 'day')
        .format('YYYY-MM-DD'),
      availableQty: qty,
      availableQtyFormat: qtyText(goods, qty),
    }
  })
}

const PRICES = ['salUnitPrice', 'midUnitPrice', 'invUnitPrice'] as const
const priced = (goods: Goods, factor: number) =>
  Object.fromEntries(PRICES.map((field) => [field, money(goods[field] * factor)]))

function entryGoods(company: Company, goods: Goods, warehouseID: string, billType: string) {
  const category = company.categories.find(({ text }) => text === goods.typeName)
  const [first] = dateStocks(company, goods, warehouseID)
  const stock = company.stock.get(warehouseID)?.get(goods.itemID) ?? 0
  const { costPrice: _, ...shown } = goods
  return {
    ...shown,
    brandID: category?.value,
    itemTypeID: category?.children.find(({ text }) => text === goods.smallTypeName)?.value,
    convertUnit: convertUnit(goods),
    productionDate: billType === 'XST' ? '' : first?.productionDate,
    availableQty: stock,
    availableQtyFormat: qtyText(goods, stock),
    // A few goods are new and have no price yet.
    ...(Number(goods.itemID) % 97 === 0 && priced(goods, 0)),
    priceMap: { 标准价: priced(goods, 1), 批发价: priced(goods, 0.95), 会员价: priced(goods, 0.9) },
    salItemDefinePrice: goods.salUnitPrice,
    midItemDefinePrice: goods.midUnitPrice,
    invItemDefinePrice: goods.invUnitPrice,
    salLastPrice: goods.salUnitPrice,
    midLastPrice: goods.midUnitPrice,
    invLastPrice: goods.invUnitPrice,
    isLargess: 'Z',
    isLargessFormat: '正常',
    priceRatio: 1,
    salDefaultUnit: 'S',
    returnDefaultUnit: 'I',
    moreCodeList: [],
    materialDetail: [],
  }
}

/** Ids come as a quoted list: '1','2'. */
const listed = (ids: unknown) =>
  new Set([...String(ids ?? '').matchAll(/'([^']*)'/g)].map((match) => match[1]!))

const SORTS: Record<string, (a: Goods, b: Goods) => number> = {
  B: (a, b) => a.itemName.localeCompare(b.itemName, 'zh'),
  C: (a, b) => b.salUnitPrice - a.salUnitPrice,
}

function findGoods({ company, body }: UserCall) {
  const { warehouseID = '', billType, keyWords = '', firstValue, secondValue, itemIDs } = body
  const stock = company.stock.get(warehouseID)
  const first = company.categories.find(({ value }) => value === firstValue)
  const second = first?.children.find(({ value }) => value === secondValue)
  const ids = itemIDs ? listed(itemIDs) : undefined
  const words = String(keyWords).trim().toLowerCase().split(/\s+/)
  const found = company.goods.filter(
    (goods) =>
      goods.isEnabled === 'Y' &&
      (!ids || ids.has(goods.itemID)) &&
      (!first || goods.typeName === first.text) &&
      (!second || goods.smallTypeName === second.text) &&
      (body.filterInvItem !== 'Y' || (stock?.get(goods.itemID) ?? 0) > 0) &&
      words.every(
        (word) =>
          goods.itemName.toLowerCase().includes(word) ||
          [goods.itemCode, goods.salBarCode, goods.midBarCode, goods.invBarCode].includes(word.toUpperCase()),
      ),
  )
  const inStock = ({ itemID }: Goods) => Number((stock?.get(itemID) ?? 0) > 0)
  const sorted = [...found].sort(SORTS[body.itemSort] ?? ((a, b) => inStock(b) - inStock(a)))
  const size = Number(body.size) || 15
  const start = (Math.max(1, Number(body.current) || 1) - 1) * size
  const rows = body.isPage === 'N' ? sorted : sorted.slice(start, start + size)
  return { itemSearchList: rows.map((goods) => entryGoods(company, goods, warehouseID, billType)) }
}

const COLUMNS: Record<string, [prop: string, label: string, isShow: string][]> = {
  350: [
    ['displayInventoryItems', '只显示有库存商品', 'N'],
    ['inventory', '库存', 'Y'],
    ['transitionRelation', '换算关系', 'Y'],
    ['barCode', '条码', 'N'],
    ['itemSpec', '规格', 'N'],
    ['itemCode', '编码', 'N'],
  ],
  356: [['all', '全部', 'Y']],
}
const SORT_OPTIONS = [
  ['A', '默认排序'],
  ['B', '按名称'],
  ['C', '按价格从高到低'],
] as const

const SETTINGS = [
  'defaultCustomer',
  'defaultSalWarehouse',
  'defaultReturnWarehouse',
  'defaultExchangeOutWarehouse',
  'defaultExchangeInWarehouse',
  'defaultReturnMeetWarehouse',
]

/** What a user set for himself, by function. */
const kept = new WeakMap<Staff, Map<string, unknown>>()
function own<T>(user: Staff, key: string, first: T): T {
  return (kept.get(user)?.get(key) as T | undefined) ?? first
}
function keep(user: Staff, key: string, value: unknown) {
  kept.set(user, (kept.get(user) ?? new Map()).set(key, value))
}

const settingsOf = (user: Staff, functionID: unknown) =>
  own(
    user,
    `billing ${functionID}`,
    SETTINGS.map((code) => ({ code, value: '0', remark: '', remarkName: '' })),
  )

/** A salesman sells from his vehicle and takes goods back into it; others use the main warehouse. */
function defaultWarehouses({ company, user }: UserCall) {
  const vehicle =
    company.warehouses.find(({ salesmanID }) => salesmanID === user.id) ?? company.warehouses[0]!
  const settings = settingsOf(user, 2)
  return Object.fromEntries(
    SLOTS.flatMap((slot, at) => {
      const { value, remark } = settings[at + 1]!
      const chosen = company.warehouses.find((house) => value === '1' && house.warehouseID === remark)
      const { warehouseID, warehouseName, isOverOut, isOverInv } = chosen ?? vehicle
      return [
        [`${slot}WarehouseID`, warehouseID],
        [`${slot}WarehouseName`, warehouseName],
        [`${slot}IsOverOut`, isOverOut],
        [`${slot}IsOverInv`, isOverInv],
      ]
    }),
  )
}

function json<T>(text: unknown): T {
  try {
    return JSON.parse(String(text)) as T
  } catch {
    throw new Refusal('设置内容无法读取')
  }
}

export const saleEntry: Area = {
  [`${BUSINESS}userMenuBusiness/selectMobileMenuBusiness/*`]: signedIn(() => ({
    businessType: PARTS.map((businessType) => ({ businessType, isSelected: 'Y' })),
  })),
  [`${BUSINESS}saleMobile/selectSynthesizeWarehouseDetail`]: signedIn(defaultWarehouses),
  [`${BUSINESS}saleMobile/selectSynthesizeWarehouseDetailNew`]: signedIn(defaultWarehouses),

  [`${BUSINESS}entrySettings/selectBillingSettings.html`]: signedIn(({ user, body }) => ({
    contentList: settingsOf(user, body.functionID),
  })),
  [`${BUSINESS}entrySettings/saveBillingSettings.html`]: signedIn(({ user, body }) => {
    if (!Array.isArray(body.content) || body.content.length < SETTINGS.length)
      throw new Refusal('开单设置不完整')
    keep(user, `billing ${body.functionID}`, body.content)
  }),

  [`${BUSINESS}entrySettings/selectItemSort.html`]: signedIn(({ user, body }) => ({
    sortList: SORT_OPTIONS.map(([value, name]) => ({ value, name, icon: '', remark: '' })),
    tickValue: own(user, `sort ${body.functionID}`, 'A'),
  })),
  [`${BUSINESS}entrySettings/saveItemSort.html`]: signedIn(({ user, body }) => {
    const ticked = body.sortList?.find((option: { remark: unknown }) => Number(option.remark) === 1)
    if (!ticked) throw new Refusal('请选择排序方式')
    keep(user, `sort ${body.functionID}`, ticked.value)
  }),

  [`${BUSINESS}common/selectNewColumnByFuncCode.html`]: signedIn(({ user, body }) =>
    own(
      user,
      `columns ${body.funcCode}`,
      (COLUMNS[body.funcCode] ?? []).map(([prop, label, isShow]) => ({ prop, label, isShow })),
    ),
  ),
  [`${BUSINESS}common/saveNewColAndAuthByFuncCode.html`]: signedIn(({ user, body }) =>
    keep(user, `columns ${body.funcCode}`, json<object[]>(body.customSetInfo)),
  ),

  [`${BUSINESS}itemType/selectAppItemTypeList.html`]: signedIn(({ company }) => [
    { value: '', text: '全部', type: '' },
    ...company.categories.map(({ value, text, children }) => ({
      value,
      text,
      type: 'A',
      secondList: children.map((child) => ({ ...child, type: 'B', firstId: value })),
    })),
  ]),
  [`${BUSINESS}sale/selectItemListAPP`]: signedIn(findGoods),
  [`${BUSINESS}saleMobile/productionDateListAPP`]: signedIn(({ company, body }) => {
    const goods = company.goods.find(({ itemID }) => itemID === String(body.itemID))
    if (!goods) throw new Refusal('该商品已不存在')
    const stock = company.stock.get(String(body.warehouseID))?.get(goods.itemID) ?? 0
    return {
      dateResponseList: dateStocks(company, goods, String(body.warehouseID)),
      availableQtySum: stock,
      availableQtySumFormat: qtyText(goods, stock),
    }
  }),
}
