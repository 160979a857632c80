/*
 * Works out stock reports: what lies in the warehouses, what waiting orders hold of it, and what
 * came and went in a period. Reports narrow warehouses and goods by the filters in the body, then
 * add up figures per goods across those warehouses with flowsOf. lyingIn is the base of the stock
 * lists, sums, costs and the printout, while listTraffic and movementsAsked serve the movement
 * reports. Where a report needs a narrower question, it passes on a copy of the call with another
 * body instead of using separate code. Nothing here changes the company.
 */
import { BILL_KINDS, kindOf, type BillType } from '../company/billKinds.ts'
import { headOf } from '../company/billTexts.ts'
import { smallestUnits } from '../company/book.ts'
import { categoryTest } from '../company/categories.ts'
import { qtyText, searchGoods, type Goods } from '../company/goods.ts'
import { money, sum } from '../company/money.ts'
import { flowsIn, movementsIn, type Flow, type Movement } from '../company/movements.ts'
import { heldLines, inUnits, ordersHolding, reservedIn } from '../company/stocktaking.ts'
import { ISSUED } from '../company/warehouseBills.ts'
import type { Warehouse } from '../company/warehouses.ts'
import { amongQuoted, pageOf } from '../lists.ts'
import { BUSINESS, signedIn, type Area, type UserCall } from '../route.ts'
import { seesCosts } from './settings.ts'

/** In which state goods are, by the warehouse where they lie. */
const STATES: Partial<Record<Warehouse['warehouseType'], string>> = { D: '4', E: '2' }

/** The warehouses that a report asks for. */
function housesAsked({ company, body }: UserCall) {
  // The state filter works on codes derived from the warehouse type: '4' for D, '2' for E and '1'
  // for every other type.
  const [isHouse, isState] = [amongQuoted(body.warehouseID), amongQuoted(body.returnCauseId)]
  return company.warehouses.filter(
    ({ warehouseID, warehouseType }) => isHouse(warehouseID) && isState(STATES[warehouseType] ?? '1'),
  )
}

/** And the goods. */
function goodsAsked({ company, body }: UserCall) {
  const [isGoods, isOfBrand] = [amongQuoted(body.itemID), amongQuoted(body.itemBrandID)]
  const isInCategory = categoryTest(company.categories, body)
  const isFound = searchGoods(body.keyWords)
  // Goods carry the name of their brand but the filter carries ids, so names are translated first.
  // Goods whose brand name is unknown are tested with undefined.
  const brands = new Map(company.brands.map(({ text, value }) => [text, value]))
  return company.goods.filter(
    (goods) =>
      isGoods(goods.itemID) &&
      isInCategory(goods) &&
      isOfBrand(brands.get(goods.brandName)) &&
      isFound(goods),
  )
}

/** The production date of goods that have only one. */
function dateOf({ company }: UserCall, houses: readonly Warehouse[], goods: Goods) {
  // Looks at the lots of all given warehouses together and takes no account of the report's
  // period. Two lots of one date give that date; two different dates, or no lots, give an empty
  // string.
  const lots = houses.flatMap(({ warehouseID }) => company.stock.lotsOf(warehouseID, goods))
  const dates = new Set(lots.map(({ productionDate }) => productionDate))
  return dates.size === 1 ? [...dates][0]! : ''
}

/** What came, went and lay of a goods in several warehouses together. */
function flowsOf(call: UserCall, houses: readonly Warehouse[]) {
  // The period is taken from the body once, here; the returned function is then asked for each
  // goods.
  const flowIn = flowsIn(call.company, call.body)
  return (goods: Goods): Flow => {
    // Each of the four figures is added up by itself over the warehouses, so the result reads like
    // the flow of one large warehouse.
    const flows = houses.map(({ warehouseID }) => flowIn(warehouseID, goods))
    const of = (field: keyof Flow) => sum(flows, (flow) => flow[field])
    return { before: of('before'), into: of('into'), out: of('out'), after: of('after') }
  }
}

/** Goods that came or went, or all of them. */
function listChanges(call: UserCall) {
  const { body } = call
  const houses = housesAsked(call)
  const flowOf = flowsOf(call, houses)
  const rows = goodsAsked(call).flatMap((goods) => {
    const flow = flowOf(goods)
    // 'B' keeps only goods that moved in the period; any other value keeps those that lay still,
    // too. The empty array makes flatMap drop the row.
    return body.invChangeCount !== 'B' || flow.into || flow.out ? { goods, flow } : []
  })
  // Goods with several dates have an empty one here, so a date filter never finds them. It runs
  // before paging, as otherwise pages would come out short.
  const dated = body.productionDate
    ? rows.filter(({ goods }) => dateOf(call, houses, goods) === body.productionDate)
    : rows
  return {
    data: pageOf(dated, body).map(({ goods, flow }) => ({
      itemName: goods.itemName,
      productionDate: dateOf(call, houses, goods),
      betweenOutQty: qtyText(goods, flow.out),
      onhandQty: qtyText(goods, flow.before),
      betweenInQty: qtyText(goods, flow.into),
      onhandNowQty: qtyText(goods, flow.after),
    })),
  }
}

/**
 * Both figures count the smallest unit, invUnitName, which is also the unit that costPrice and
 * invUnitPrice refer to.
 */
interface Lying {
  goods: Goods
  onhand: number
  /** Waiting orders hold so much of it. */
  held: number
}
/**
 * Falls below zero when orders hold more than there is: 10 on hand with 12 held gives -2.
 */
const available = ({ onhand, held }: Lying) => money(onhand - held)
/**
 * Keyed by orderLoadStatus: 2 keeps goods that orders hold, 3 those that none holds. Other values
 * find no entry, and lyingIn then keeps everything.
 */
const HELD: Record<string, (held: number) => boolean> = { 2: (held) => held > 0, 3: (held) => !held }

/** What lies in the warehouses at the end of the period, whichever figure over the list is chosen. */
function lyingIn(call: UserCall, houses: readonly Warehouse[], asked = goodsAsked(call)): Lying[] {
  const { company, body } = call
  const { endDate } = body
  // Only the closing figure is read, so the period can begin on its own last day, or today when no
  // end is given. Building a new body also keeps the report's own beginDate out.
  const flowOf = flowsOf({ ...call, body: { beginDate: endDate || company.today, endDate } }, houses)
  // With no warehouse chosen the lookup is skipped and everything counts as not held. No date is
  // passed, so held is the present figure even when onhand is for an earlier day.
  const held = houses.length
    ? reservedIn(company, ...houses.map(({ warehouseID }) => warehouseID))
    : new Map<Goods, number>()
  const isHeld = HELD[body.orderLoadStatus] ?? (() => true)
  // Goods with nothing on hand stay in the list; only the held figure can remove a row here.
  return asked
    .map((goods) => ({ goods, onhand: flowOf(goods).after, held: held.get(goods) ?? 0 }))
    .filter((row) => isHeld(row.held))
}
function stockAsked(call: UserCall) {
  // The position is the value of isItAvailable: 0 or missing for all, 1 for goods still available,
  // 2 for the rest, including exactly zero. Another number has no test to run, so a new choice
  // needs an entry here.
  const isChosen = [() => true, (row: Lying) => available(row) > 0, (row: Lying) => available(row) <= 0]
  return lyingIn(call, housesAsked(call)).filter(isChosen[Number(call.body.isItAvailable ?? 0)]!)
}

const quantities = (row: Lying) => ({
  onhandQtyFormat: qtyText(row.goods, row.onhand),
  orderLoadQtyFormat: qtyText(row.goods, row.held),
  availableQtyFormat: qtyText(row.goods, available(row)),
})
const goodsHead = ({ itemID, itemName, itemSpec }: Goods) => ({ itemID, itemName, itemSpec })

function listStock(call: UserCall) {
  const houses = housesAsked(call)
  // Rows name a warehouse only when exactly one was asked for; with several, the figures are sums
  // and belong to none of them.
  const [house] = houses.length === 1 ? houses : []
  return pageOf(stockAsked(call), call.body).map((row) => ({
    ...goodsHead(row.goods),
    ...quantities(row),
    productionDate: dateOf(call, houses, row.goods),
    ...(house && { warehouseID: house.warehouseID, warehouseName: house.warehouseName }),
  }))
}

/** "12大3小": quantities of many goods, by the size of their units. */
function sizesText(rows: readonly Lying[], qtyOf: (row: Lying) => number) {
  // Each quantity is split by its own goods' conversions before adding. Units are not carried over
  // between sizes, because a large unit holds a different number for each goods.
  const counted = rows.map((row) => inUnits(row.goods, qtyOf(row)))
  const sums = [
    `${sum(counted, ({ salUnitQty }) => salUnitQty)}大`,
    `${sum(counted, ({ midUnitQty }) => midUnitQty)}中`,
    `${sum(counted, ({ invUnitQty }) => invUnitQty)}小`,
  ]
  // Drops the sizes that came to nothing: 12大, 0中 and 3小 give "12大3小". 10大 stays, since it doesn't
  // begin with 0. When all three are dropped the text is '0'.
  return sums.filter((text) => !/^0\D/.test(text)).join('') || '0'
}

/**
 * Cost and worth both count everything on hand, held goods included, and differ only in the price
 * used.
 */
const costOf = (rows: readonly Lying[]) => sum(rows, ({ goods, onhand }) => onhand * goods.costPrice)
const worthOf = (rows: readonly Lying[]) => sum(rows, ({ goods, onhand }) => onhand * goods.invUnitPrice)
/**
 * Other users get an answer without these keys, not with zeros or empty texts.
 */
const forOwner = ({ user }: UserCall, fields: object) => (seesCosts(user.userTypeCode) === 'Y' ? fields : {})

function sumStock(call: UserCall) {
  // Takes lyingIn rather than stockAsked, so isItAvailable doesn't narrow the sums and both counts
  // always add up to the number of rows.
  const rows = lyingIn(call, housesAsked(call))
  const haveStockQty = rows.filter((row) => available(row) > 0).length
  return {
    haveStockQty,
    notHaveStockQty: rows.length - haveStockQty,
    onhandSalAmt: worthOf(rows),
    ...forOwner(call, { onhandCostAmt: costOf(rows) }),
    orderLoadQtyStr: sizesText(rows, ({ held }) => held),
    availableQtyStr: sizesText(rows, available),
  }
}

/** One goods, warehouse by warehouse. */
function listHouses(call: UserCall) {
  const goods = call.company.goodsWith(call.body.itemID)
  // Each warehouse is asked alone, with one goods and a body holding just endDate. Without
  // orderLoadStatus no row is filtered out, so there is exactly one, which the cast relies on.
  const rows = housesAsked(call).map((house) => ({
    house,
    ...(lyingIn({ ...call, body: { endDate: call.body.endDate } }, [house], [goods])[0] as Lying),
  }))
  // Warehouses that neither have the goods nor hold any for orders are left out. If that leaves
  // none, the first one stays with its zeros, so that the client still gets the goods' units and
  // conversions.
  const found = rows.filter(({ onhand, held }) => onhand || held)
  return (found.length ? found : rows.slice(0, 1)).map(({ house, ...row }) => ({
    ...goodsHead(goods),
    ...{ salUnitName: goods.salUnitName, midUnitName: goods.midUnitName, invUnitName: goods.invUnitName },
    ...{ salConversion: goods.salUnitConversion, midConversion: goods.midUnitConversion },
    ...quantities(row),
    ...{ warehouseID: house.warehouseID, warehouseName: house.warehouseName },
    productionDate: dateOf(call, [house], goods),
    ...forOwner(call, { costSubtotalFormat: String(costOf([row])) }),
  }))
}

function costOfGoods(call: UserCall) {
  const goods = call.company.goodsWith(call.body.itemID)
  // Covers all warehouses of the company whatever the request says. The empty body means today and
  // no filter by held quantity, so the single row is always there.
  const row = lyingIn({ ...call, body: {} }, call.company.warehouses, [goods])[0]!
  return {
    onhandQtySumFormat: qtyText(goods, row.onhand),
    orderLoadQtySumFormat: qtyText(goods, row.held),
    ...forOwner(call, {
      costPriceStr: `成本价:${money(goods.costPrice)}元/${goods.invUnitName}`,
      costPriceSumFormat: String(costOf([row])),
    }),
  }
}

/** One movement, and the bill that tells why. */
const movementRow =
  ({ company }: UserCall) =>
  ({ bill, goods, qty, warehouse, time }: Movement) => {
    // The order of the spreads below matters: the bill's head first, then the blanks, then the
    // warehouse of this movement, each overriding what came before.
    const head = headOf(company, bill)
    const { name, goods: way } = kindOf(bill)
    const isOut = qty < 0
    // Bills that move goods both ways keep both warehouse names from the head. For the others both
    // are blanked, so that only the side that moved is named.
    const both = way === 'both' ? {} : { outWarehouseName: '', inWarehouseName: '' }
    return {
      ...head,
      ...both,
      [isOut ? 'outWarehouseName' : 'inWarehouseName']: warehouse.warehouseName,
      ...{ transType: bill.billType, transTypeName: name, transTypeFormat: name },
      ...{ ioType: isOut ? 'O' : 'I', ioTypeFormat: isOut ? '出库' : '入库' },
      ...{ changeQty: qty, changeQtyFormat: qtyText(goods, qty), changeInvQtyFormat: qtyText(goods, qty) },
      ...{ dateTime: time, sourceBillNoID: bill.billNo },
    }
  }

/** What moved of the goods that a report asks for. */
function movementsAsked(call: UserCall): Movement[] {
  const { inAndOutStatus, inAndOutType } = call.body
  const houses = new Set(housesAsked(call).map(({ warehouseID }) => warehouseID))
  // Goods are compared as objects, not by id, so movements must refer to the same objects as
  // company.goods.
  const goods = new Set(goodsAsked(call))
  // Indexed by inAndOutStatus: 0 or missing for both ways, 1 for out, 2 for in. The tests in
  // listTraffic use the same numbering.
  const isWay = [() => true, ({ qty }: Movement) => qty < 0, ({ qty }: Movement) => qty > 0]
  return movementsIn(call.company, call.body).filter(
    (movement) =>
      houses.has(movement.warehouse.warehouseID) &&
      goods.has(movement.goods) &&
      isWay[Number(inAndOutStatus ?? 0)]!(movement) &&
      (!inAndOutType || movement.bill.billType === inAndOutType),
  )
}
/**
 * The page is cut first, so bill heads are worked out only for the rows that are sent.
 */
const listMovements = (call: UserCall) => pageOf(movementsAsked(call), call.body).map(movementRow(call))

/** Of one goods in one warehouse. */
const ofOne = (call: UserCall): UserCall => ({
  ...call,
  body: { ...call.body, warehouseID: `'${call.body.warehouseID}'`, itemID: `'${call.body.itemID}'` },
})

function changeOf(call: UserCall) {
  const { beginDate, endDate } = call.body
  // The call comes through ofOne, so at most one goods is expected here. It must exist and pass
  // the other filters of the body, since the figures below need it.
  const [goods] = goodsAsked(call)
  const { before, into, out, after } = flowsOf(call, housesAsked(call))(goods!)
  return {
    ...{ beginDate, endDate },
    beginOnhandQtyFormat: qtyText(goods!, before),
    inOnhandQtyFormat: qtyText(goods!, into),
    outOnhandQtyFormat: qtyText(goods!, out),
    endOnhandQtyFormat: qtyText(goods!, after),
  }
}

/** The orders that hold a goods now, whatever the period: together they are the figure that the lists show. */
function listHolding({ company, body }: UserCall) {
  const goods = company.goodsWith(body.itemID)
  const orders = ordersHolding(company, [String(body.warehouseID)], [goods.itemID])
  return pageOf(orders, body).flatMap((order) => {
    // One order may have the goods on several lines. They are added in smallest units first and
    // put into words once.
    const held = sum(
      heldLines(order).filter((line) => line.goods === goods),
      smallestUnits,
    )
    const { name: billTypeFormat } = kindOf(order)
    const entryDate = `${order.date} ${order.time}`
    return { billTypeFormat, billNo: order.billNo, entryDate, orderLoadQtyFormat: qtyText(goods, held) }
  })
}

function listTraffic(call: UserCall) {
  const flowOf = flowsOf(call, housesAsked(call))
  const rows = goodsAsked(call).map((goods) => ({ goods, ...flowOf(goods) }))
  // In every choice a goods needs some movement to be listed, unlike in listChanges, which can
  // show those that lay still.
  const isWay = [
    ({ into, out }: Flow) => !!into || !!out,
    ({ out }: Flow) => !!out,
    ({ into }: Flow) => !!into,
  ]
  return rows.filter(isWay[Number(call.body.inAndOutStatus ?? 0)]!)
}
function sumTraffic(call: UserCall) {
  // The direction is reset to 0 so that both counts come from the same rows. Goods that moved both
  // ways count twice: 2 only out, 3 only in and 1 both give 3 out and 4 in.
  const rows = listTraffic({ ...call, body: { ...call.body, inAndOutStatus: 0 } })
  return {
    outItemQty: rows.filter(({ out }) => out).length,
    invItemQty: rows.filter(({ into }) => into).length,
  }
}

/** The bills that move goods: by themselves, or by what a keeper carries for them. */
const MOVING: readonly BillType[] = [
  ...(Object.keys(BILL_KINDS) as BillType[]).filter((billType) => kindOf({ billType }).goods),
  ...ISSUED,
]

/** What goes on paper: the sums first, then each goods. */
function printed(call: UserCall) {
  // The printout follows isItAvailable and isn't paged, so its totals are those of exactly the
  // rows below them.
  const rows = stockAsked(call)
  const houses = housesAsked(call)
  return [
    {
      title: houses.length === 1 ? `${houses[0]!.warehouseName}库存` : '库存汇总',
      onhandQtySumFormat: sizesText(rows, ({ onhand }) => onhand),
      itemTotalAmt: worthOf(rows),
    },
    ...rows.map((row) => ({
      ...goodsHead(row.goods),
      ...{ salBarCode: row.goods.salBarCode, invBarCode: row.goods.invBarCode },
      ...quantities(row),
      productionDate: dateOf(call, houses, row.goods),
      invPriceFormat: `${row.goods.invUnitPrice}元/${row.goods.invUnitName}`,
    })),
  ]
}

const REPORT = `${BUSINESS}invreport/`

/** What lies where, what came and went, and why. */
export default {
  [`${BUSINESS}invItemMaster/queryInvItemChange.html`]: signedIn(listChanges),

  [`${REPORT}selectInvItemMasterByWarehouse.html`]: signedIn(listStock),
  [`${REPORT}selectMasterSumByParam.html`]: signedIn(sumStock),
  [`${REPORT}selectInvItemMasterDetailByWarehouse.html`]: signedIn(listHouses),
  [`${REPORT}selectInvItemMasterCost.html`]: signedIn(costOfGoods),
  [`${BUSINESS}print/selectInvPrintObj.html`]: signedIn(printed),

  [`${REPORT}selectInvItemChange.html`]: signedIn((call) => changeOf(ofOne(call))),
  [`${REPORT}selectInvItemTransDetail.html`]: signedIn((call) => listMovements(ofOne(call))),
  [`${REPORT}selectOrderLoadDetail.html`]: signedIn(listHolding),

  [`${REPORT}selectInAndOutSum.html`]: signedIn(sumTraffic),
  [`${REPORT}selectInAndOutItemCollect.html`]: signedIn((call) =>
    pageOf(listTraffic(call), call.body).map(({ goods, into, out }) => ({
      ...goodsHead(goods),
      invOnhandQtyFormat: qtyText(goods, into),
      outOnhandQtyFormat: qtyText(goods, out),
    })),
  ),
  [`${REPORT}selectInAndOutType.html`]: signedIn(() =>
    MOVING.map((billType) => ({ value: billType, text: kindOf({ billType }).name })),
  ),
  [`${REPORT}selectInAndOutItemDetail.html`]: signedIn((call) =>
    listMovements({ ...call, body: { ...call.body, itemID: `'${call.body.itemID}'` } }),
  ),
} satisfies Area
