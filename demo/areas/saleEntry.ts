/*
 * Supplies what the entry pages need around a bill: its parts, default warehouses, sort order,
 * visible columns and categories. What a user chooses is kept in his ownSettings under a word and
 * a function code, such as "billing 9" or "columns 350", and own reads it back or gives a first
 * value. Handlers that save and functions that read must therefore build the same key.
 * billingSettings and defaultWarehouses also look at the user's last bills, to resolve settings
 * with value 2.
 */
import type { Company } from '../company.ts'
import { billsMatching } from '../company/billsMatching.ts'
import type { Staff } from '../company/people.ts'
import { BUSINESS, fromJson, Refusal, signedIn, type Area, type UserCall } from '../route.ts'
import { REDEMPTIONS } from './materials.ts'

/**
 * The keys are bill types, which SLOTS refers to, and their order is that of the rows in the menu
 * call.
 */
const PARTS = { XSD: '销售', XST: '退货', CHD: '换货', HHD: '还货', WLHS: '物料回收', WLTF: '物料投放' }
/** The warehouses of a bill, and the part that each belongs to. */
const SLOTS = [
  ['sale', 'XSD', 'outWarehouseID'],
  ['return', 'XST', 'inWarehouseID'],
  ['exchange', 'CHD', 'outWarehouseID'],
  ['exchangeIn', 'CHD', 'inWarehouseID'],
  ['orderMeetBack', 'HHD', 'outWarehouseID'],
  ['materialRecovery', 'WLHS', 'inWarehouseID'],
  ['materialPut', 'WLTF', 'outWarehouseID'],
] as const

type ColumnRow = [prop: string, label: string, isShow: string]
/**
 * Order counts: list 436 takes the first five of these, which leaves out itemCode.
 */
const GOODS_COLUMNS: ColumnRow[] = [
  ['displayInventoryItems', '只显示有库存商品', 'N'],
  ['inventory', '库存', 'Y'],
  ['transitionRelation', '换算关系', 'Y'],
  ['barCode', '条码', 'N'],
  ['itemSpec', '规格', 'N'],
  ['itemCode', '编码', 'N'],
]
/** By list: the goods of sales and their categories, of purchases and their returns … */
const KEPT: ColumnRow[] = [
  ['inventory', '库存', 'Y'],
  ['productionDate', '生产日期', 'N'],
  ['barCode', '条码', 'N'],
  ['itemSpec', '规格', 'N'],
]
/**
 * Lists can share one array, because columnsOf copies each row into a new object. A code that
 * isn't a key here has no columns.
 */
const COLUMNS: Record<string, ColumnRow[]> = {
  350: GOODS_COLUMNS,
  621: GOODS_COLUMNS,
  622: GOODS_COLUMNS,
  356: [['all', '全部', 'Y']],
  // Visit-sale orders, their categories, and owed goods.
  460: GOODS_COLUMNS,
  461: [['all', '全部', 'Y']],
  623: GOODS_COLUMNS,
  // Transfers.
  436: [...GOODS_COLUMNS.slice(0, 5), ['isSplitProductDate', '不区分生产日期', 'N']],
  // Counts.
  400: [
    ['displayInventoryItems', '只显示有库存商品', 'N'],
    ['inventory', '账面数', 'Y'],
    ['transitionRelation', '换算关系', 'N'],
    ['barCode', '条码', 'N'],
    ['itemSpec', '规格', 'N'],
    ['availableQtyFormat', '可用量', 'N'],
    ['onLoadQtyFormat', '占用量', 'Y'],
  ],
  // The file of goods.
  418: [
    ['displayInventoryItems', '只显示有库存商品', 'N'],
    ['noImage', '不显示图片', 'N'],
    ['itemSpec', '规格', 'Y'],
    ['convertUnit', '换算关系', 'N'],
    ['inventory', '库存', 'Y'],
    ['barCode', '条码', 'N'],
    ['price', '价格', 'Y'],
    ['itemCount', '类别商品数', 'Y'],
  ],
  // Saved bills, and composite ones.
  457: [
    ['displayInventoryItems', '只显示有库存商品', 'N'],
    ['productionDate', '生产日期', 'Y'],
    ['transitionRelation', '规格', 'Y'],
    ['barCode', '条码', 'N'],
  ],
  473: [
    ['transitionRelation', '换算关系', 'Y'],
    ['barCode', '条码', 'N'],
    ['itemSpec', '规格', 'N'],
    ['salPrice', '单价', 'Y'],
    ['allPrice', '全部单价', 'N'],
  ],
  // Orders at the customer's door.
  470: [
    ['inventory', '库存', 'Y'],
    ['productionDate', '生产日期', 'Y'],
    ['barCode', '条码', 'N'],
    ['materialRetrieve', '物料回收', 'Y'],
    ['materialPut', '物料投放', 'Y'],
  ],
  // The keeper's bills, open and done.
  ...Object.fromEntries([462, 463, 464, 465].map((code) => [code, KEPT])),
  406: [
    ['convertUnit', '换算关系', 'Y'],
    ['itemSpec', '规格', 'N'],
    ['salBarCode', '条码', 'N'],
  ],
}
const SORT_OPTIONS = [
  ['A', '默认排序'],
  ['B', '按名称'],
  ['C', '按价格从高到低'],
] as const
/** Orders that wait to be delivered have others. */
const ORDER_SORTS = [
  ['customerName', '按客户'],
  ['billDate', '按日期'],
] as const
/**
 * The first option is also the one that is ticked until the user saves another.
 */
const sortsOf = (functionID: unknown) => (String(functionID) === '64' ? ORDER_SORTS : SORT_OPTIONS)

/**
 * After defaultCustomer the order must match the first five entries of SLOTS, since
 * defaultWarehouses pairs them by position.
 */
const SETTINGS = [
  'defaultCustomer',
  'defaultSalWarehouse',
  'defaultReturnWarehouse',
  'defaultExchangeOutWarehouse',
  'defaultExchangeInWarehouse',
  'defaultReturnMeetWarehouse',
]

/** The functions that have others: orders go out of one warehouse. */
const ORDER_SETTINGS = 9
/**
 * With function 9 the single defaultWarehouse falls to the first slot, sale.
 */
const settingsIn = (functionID: unknown) =>
  Number(functionID) === ORDER_SETTINGS ? ['defaultCustomer', 'defaultWarehouse'] : SETTINGS

/** What the user set for himself; the first until he does. */
const own = <T>({ ownSettings }: Staff, key: string, first: T) => (ownSettings.get(key) ?? first) as T

interface Setting {
  code: string
  /** "0" the default, "1" what `remark` names, "2" what the user's last bill had. */
  value: string
  /**
   * The ID of the chosen customer or warehouse, with its name in remarkName; empty while nothing
   * is chosen.
   */
  remark: string
  remarkName: string
}

/**
 * Rebuilds the list in the order of settingsIn, whatever order was saved, which the pairing in
 * defaultWarehouses needs. Codes that weren't saved get value 0, and saved codes that settingsIn
 * doesn't name are dropped.
 */
function settingsOf(user: Staff, functionID: unknown): Setting[] {
  const saved = own<Setting[]>(user, `billing ${functionID}`, [])
  return settingsIn(functionID).map(
    (code) =>
      saved.find((setting) => setting.code === code) ?? { code, value: '0', remark: '', remarkName: '' },
  )
}

/**
 * Callers take the first match as the last bill, so they depend on the order in which
 * billsMatching gives them.
 */
const lastBills = ({ company, user, body }: UserCall) =>
  billsMatching(company.book, {
    types: [Number(body.functionID) === ORDER_SETTINGS ? 'FX' : 'ZHD'],
    users: [user.id],
  })

function billingSettings(call: UserCall) {
  const { customers, warehouses } = call.company
  // A user without bills has no last one; then neither lookup below matches and chosenLast stays
  // empty.
  const [last] = lastBills(call)
  const customer = customers.find(({ customerID }) => customerID === last?.customerID)
  const house = warehouses.find(({ warehouseID }) => warehouseID === last?.outWarehouseID)
  const chosenLast: Partial<Record<string, Pick<Setting, 'remark' | 'remarkName'>>> = {
    ...(customer && {
      defaultCustomer: { remark: customer.customerID, remarkName: customer.customerName },
    }),
    ...(house && { defaultWarehouse: { remark: house.warehouseID, remarkName: house.warehouseName } }),
  }
  // Only value 2 is resolved here. A code without an entry in chosenLast spreads undefined and
  // keeps its saved remark.
  return settingsOf(call.user, call.body.functionID).map((setting) =>
    setting.value === '2' ? { ...setting, ...chosenLast[setting.code] } : setting,
  )
}

/** A salesman sells from his vehicle and takes goods back into it; others use the main warehouse. */
function defaultWarehouses(call: UserCall) {
  const { user, body } = call
  const { warehouses } = call.company
  // The fallback needs at least one warehouse in the company.
  const vehicle = warehouses.find(({ salesmanID }) => salesmanID === user.id) ?? warehouses[0]!
  // The first setting is the customer. Dropping it makes settings[0] belong to the sale slot,
  // settings[1] to return, and so on up to orderMeetBack. Without a functionID the settings of
  // function 2 apply.
  const [, ...settings] = settingsOf(user, body.functionID ?? 2)
  // Composite bills carry their parts in bills; a bill without any adds nothing.
  const bills = lastBills(call).flatMap(({ bills = [] }) => bills)
  return Object.fromEntries(
    SLOTS.flatMap(([slot, billType, field], at) => {
      // The two material slots have no setting, so they get value 0 and end at the vehicle.
      const { value, remark } = settings[at] ?? { value: '0', remark: '' }
      // The first part of the slot's type decides, and field picks its in or out side: exchange
      // and exchangeIn read the same CHD part through different fields.
      const last = bills.find((bill) => bill.billType === billType)?.[field]
      // With value 1 and remark W2, wanted is W2 and the house with that ID is taken. Value 0, no
      // earlier bill or an ID that matches no warehouse all lead to the vehicle.
      const wanted = value === '2' ? last : value === '1' && remark
      const { warehouseID, warehouseName, isOverOut, isOverInv } =
        warehouses.find((house) => house.warehouseID === wanted) ?? vehicle
      return [
        [`${slot}WarehouseID`, warehouseID],
        [`${slot}WarehouseName`, warehouseName],
        [`${slot}IsOverOut`, isOverOut],
        [`${slot}IsOverInv`, isOverInv],
      ]
    }),
  )
}

interface Column {
  prop: string
  label: string
  isShow: string
}

/**
 * Once a user has saved, his own list is returned whole, so a later change to COLUMNS doesn't
 * reach him for that code.
 */
const columnsOf = (user: Staff, funcCode: string) =>
  own<Column[]>(
    user,
    `columns ${funcCode}`,
    (COLUMNS[funcCode] ?? []).map(([prop, label, isShow]) => ({ prop, label, isShow })),
  )

/**
 * Shaped like a category with the plans as its children; their firstId has to repeat the parent's
 * value.
 */
export const promotions = ({ plans }: Company) => ({
  value: 'CX',
  text: '促销',
  type: 'A',
  secondList: plans.map(({ planID, planDesc }) => ({
    value: planID,
    text: planDesc,
    type: 'B',
    firstId: 'CX',
  })),
})

/** The categories of all goods, after those that hold something else. */
export const goodsCategories = ({ categories }: Company, special: readonly object[]) => [
  { value: '', text: '全部', type: '' },
  ...special,
  ...categories.map(({ value, text, children }) => ({
    value,
    text,
    type: 'A',
    secondList: children.map((child) => ({ ...child, type: 'B', firstId: value })),
  })),
]

export default {
  [`${BUSINESS}userMenuBusiness/selectMobileMenuBusiness/*`]: signedIn(() => ({
    businessType: Object.entries(PARTS).map(([businessType, businessTypeDesc]) => ({
      businessType,
      businessTypeDesc,
      isSelected: 'Y',
    })),
  })),
  [`${BUSINESS}saleMobile/selectSynthesizeWarehouseDetail`]: signedIn(defaultWarehouses),
  [`${BUSINESS}saleMobile/selectSynthesizeWarehouseDetailNew`]: signedIn(defaultWarehouses),

  [`${BUSINESS}entrySettings/selectBillingSettings.html`]: signedIn((call) => ({
    contentList: billingSettings(call),
  })),
  [`${BUSINESS}entrySettings/saveBillingSettings.html`]: signedIn(({ user, body }) => {
    // An empty list is refused. Any other replaces all that was saved for the function, and
    // settingsOf fills in the codes it lacks.
    if (!Array.isArray(body.content) || !body.content.length) throw new Refusal('开单设置不完整')
    user.ownSettings.set(`billing ${body.functionID}`, body.content)
  }),

  [`${BUSINESS}entrySettings/selectItemSort.html`]: signedIn(({ user, body }) => ({
    sortList: sortsOf(body.functionID).map(([value, name]) => ({ value, name, icon: '', remark: '' })),
    tickValue: own(user, `sort ${body.functionID}`, sortsOf(body.functionID)[0][0]),
  })),
  [`${BUSINESS}entrySettings/saveItemSort.html`]: signedIn(({ user, body }) => {
    // The choice is the option marked with remark 1, as number or text. Its value alone is kept
    // and comes back as tickValue.
    const ticked = body.sortList?.find((option: { remark: unknown }) => Number(option.remark) === 1)
    if (!ticked) throw new Refusal('请选择排序方式')
    user.ownSettings.set(`sort ${body.functionID}`, ticked.value)
  }),

  [`${BUSINESS}common/selectNewColumnByFuncCode.html`]: signedIn(({ user, body }) =>
    columnsOf(user, body.funcCode),
  ),
  [`${BUSINESS}common/saveNewColAndAuthByFuncCode.html`]: signedIn(({ user, body }) => {
    // Some pages show, and send, only a part of them.
    const changed = new Map(fromJson<Column[]>(body.customSetInfo).map((column) => [column.prop, column]))
    // Starts from the columns the user has now, so those not sent stay as they are, the order
    // holds and unknown props are ignored. If only inventory is sent for list 350, the other five
    // columns are untouched.
    const columns = columnsOf(user, body.funcCode).map((column) => changed.get(column.prop) ?? column)
    user.ownSettings.set(`columns ${body.funcCode}`, columns)
  }),

  [`${BUSINESS}itemType/selectAppItemTypeList.html`]: signedIn((call) =>
    goodsCategories(
      call.company,
      call.body.billType === 'XSD' ? [promotions(call.company), REDEMPTIONS] : [],
    ),
  ),
} satisfies Area
