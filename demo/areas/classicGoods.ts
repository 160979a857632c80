import dayjs from 'dayjs'
import { entryGoods, findGoods } from '../company/entryGoods.ts'
import { pricesOf, qtyText, searchGoods, type Goods } from '../company/goods.ts'
import type { OrderMeet, OwedGoods } from '../company/orderMeets.ts'
import { pageOf } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

/** The goods lists of the older bills: sales orders, direct bills, vehicle sales. */
const ENTRY = `${BUSINESS}mobile/enterSearch/`

const ALL = { value: 'A', text: '全部' }
const BOUGHT = { value: 'C', text: '历史' }
const GIFT = { isLargess: 'L', isLargessFormat: '赠品' }
const NORMAL = { isLargess: 'Z', isLargessFormat: '正常' }

/** Goods that are paid for at an order meeting are handed over, not sold. */
const isOwed = ({ body }: UserCall) => body.billType === 'HDD' || body.billType === 'HHD'

/** What sells for half a year is near its end after four months. */
function ageOf({ company, body }: UserCall, goods: Goods) {
  const [oldest] = company.stock.lotsOf(String(body.warehouseID), goods)
  const days = oldest?.productionDate ? dayjs(company.today).diff(oldest.productionDate, 'day') : 0
  return { isExpire: days > 180 ? 'Y' : 'N', isBigDate: days > 120 && days <= 180 ? 'Y' : 'N' }
}

const stockOf = ({ company, body }: UserCall, goods: Goods) => {
  const availableQty = company.stock.qtyOf(String(body.warehouseID), goods)
  return { availableQty, availableQtyFormat: qtyText(goods, availableQty) }
}

const rowOf = (call: UserCall) => (goods: Goods) => ({
  itemID: goods.itemID,
  itemName: goods.itemName,
  itemSpec: goods.itemSpec,
  picUrl: '',
  hasSubCompany: goods.moreCodeList.length ? 'Y' : 'N',
  availableQtyFormat: stockOf(call, goods).availableQtyFormat,
  ...ageOf(call, goods),
})

const owedFields = (
  { salOrderMeetID, salOrderMeetName }: OrderMeet,
  { goods, qty, isLargess }: OwedGoods,
) => ({
  salOrderMeetID,
  salOrderMeetName,
  orderMeetInvQtyFormat: qtyText(goods, qty),
  ...(isLargess === 'L' ? GIFT : NORMAL),
})

const owedTo = ({ company, body }: UserCall) =>
  (company.orderMeets.get(String(body.customerID)) ?? []).flatMap((meet) =>
    meet.items.filter(({ qty }) => qty > 0).map((item) => ({ meet, item })),
  )

function listOwed(call: UserCall) {
  const isFound = searchGoods(wordsIn(call))
  const found = owedTo(call).filter(({ item }) => isFound(item.goods))
  return pageOf(found, call.body).map(({ meet, item }) => ({
    ...rowOf(call)(item.goods),
    ...owedFields(meet, item),
  }))
}

/** What was typed and what was scanned. */
const wordsIn = ({ body }: UserCall) => [body.keyWords, body.barCode].filter(Boolean).join(' ')

function listGoods(call: UserCall) {
  const { company, body } = call
  const bought = new Set(
    body.searchType === BOUGHT.value
      ? company.book
          .billsWith(String(body.customerID))
          .flatMap(({ billType, lines }) =>
            billType === 'XSD' ? lines.map(({ goods }) => goods.itemID) : [],
          )
      : [],
  )
  if (body.searchType === BOUGHT.value && !bought.size) return []
  const { itemSearchList } = findGoods({
    ...call,
    body: {
      ...body,
      keyWords: wordsIn(call),
      firstValue: body.brandID,
      secondValue: body.itemTypeID,
      itemIDs: [...bought].map((id) => `'${id}'`).join(','),
    },
  })
  return itemSearchList.map(({ itemID }) => rowOf(call)(company.goodsWith(itemID)))
}

function detailOf(call: UserCall) {
  const { company, body } = call
  const goods = company.goodsWith(body.itemID)
  const { productionDate: _, priceMap: __, ...shown } = entryGoods(call)(goods)
  const owed = owedTo(call).find(
    ({ meet, item }) =>
      meet.salOrderMeetID === body.salOrderMeetID &&
      item.goods === goods &&
      item.isLargess === (body.isLargess || 'Z'),
  )
  if (isOwed(call) && !owed) throw new Refusal('该订货会商品已还清')
  const lots = company.stock.lotsOf(String(body.warehouseID), goods)
  const stock = stockOf(call, goods)
  return {
    ...shown,
    ...rowOf(call)(goods),
    ...stock,
    priceType: '标准价',
    productionDate: '',
    itemProductDateList: [
      { productionDate: '', productionDateStr: '不限日期', ...stock },
      ...lots.map(({ productionDate, qty }) => ({
        productionDate,
        productionDateStr: productionDate,
        availableQty: qty,
        availableQtyFormat: qtyText(goods, qty),
      })),
    ],
    flavorList: goods.moreCodeList.map(({ flavorID, flavorDesc }) => ({ value: flavorID, text: flavorDesc })),
    ...(owed && owedFields(owed.meet, owed.item)),
    ...(owed?.item.isLargess === 'L' && pricesOf(goods, 0)),
  }
}

const WAYS = [
  { ...NORMAL, priceRatio: 1 },
  { isLargess: 'S', isLargessFormat: '特价', priceRatio: 0.9 },
  { ...GIFT, priceRatio: 0 },
]

export default {
  [`${ENTRY}selectEnterItemList.html`]: signedIn((call) => (isOwed(call) ? listOwed(call) : listGoods(call))),
  [`${ENTRY}selectEnterItemDetail.html`]: signedIn(detailOf),
  [`${ENTRY}selectItemTypeSmalNoAllList.html`]: signedIn(({ company }) => [
    ALL,
    BOUGHT,
    ...company.categories.map(({ value, text, children }) => ({ value, text, subList: children })),
  ]),
  ['/Account/mobileSearch/selectSalTypeListByAuth.html']: signedIn(({ company, body }) => {
    const goods = company.goodsWith(body.itemID)
    return WAYS.filter(
      ({ isLargess }) =>
        (isLargess !== 'L' || body.isShowGiveaway === 'Y') &&
        (isLargess !== 'S' || body.onlyShowNormalAndLargess !== 'Y'),
    ).map((way) => ({
      ...way,
      ...pricesOf(goods, way.priceRatio),
      text: way.isLargessFormat,
      uniqueKey: `${goods.itemID}${way.isLargess}`,
    }))
  }),
} satisfies Area
