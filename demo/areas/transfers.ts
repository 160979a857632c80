/*
 * Answers the requests for moving goods from one warehouse to another: what can be moved, saving a
 * transfer as a draft or posted, and showing those already saved. Newer and older pages use
 * different paths and body shapes, but each save is brought to one shape and ends in `enter`,
 * which checks the right, the houses, the lines and the stock before it writes to the book. The
 * goods lists share `stockOf`, which reads both warehouse IDs from the request body, so code that
 * has them elsewhere hands on a copy of the call with those fields filled in. Nothing is kept here
 * between calls; the state lies in `company`.
 */
import { hasMenuRights } from '../../src/domain/edition.ts'
import { thisMinute } from '../clock.ts'
import type { Company } from '../company.ts'
import { isBooked, statusText } from '../company/billKinds.ts'
import { billsMatching, type BillQuery } from '../company/billsMatching.ts'
import { headOf, houseOf, nameOf, SALE_TYPES } from '../company/billTexts.ts'
import { smallestUnits, unsavedBill, type Bill, type BillLine, type BillStatus } from '../company/book.ts'
import { causeIDOf } from '../company/causes.ts'
import { entryGoods, findGoods } from '../company/entryGoods.ts'
import { qtyText, type Goods } from '../company/goods.ts'
import { mayPress } from '../company/menus.ts'
import { money, sum } from '../company/money.ts'
import { postedLines } from '../company/postedLines.ts'
import { moveOn, postBills, reviewedBy } from '../company/posting.ts'
import { countedHouses } from '../company/stocktaking.ts'
import { transferPrices } from '../company/transferPrices.ts'
import { idsIn, pageOf } from '../lists.ts'
import { BUSINESS, fromJson, Plain, Refusal, signedIn, type Area, type UserCall } from '../route.ts'
import { askedBill, lineOf, moveWay, reviewerOf } from './billDetail.ts'

const MOVE = `${BUSINESS}mobileInvMoveHead/`
const OLDER = '/Account/invWarehouseMobile/'

/** What lies in both warehouses, of one date or altogether. */
function stockOf({ company, body }: UserCall, goods: Goods, date?: string) {
  // Only `undefined` means all dates. An empty text is a date like any other and counts just the
  // lots whose date is empty, which is what `datesOf` asks for when there are no lots.
  const qtyIn = (id: unknown) =>
    sum(
      company.stock
        .lotsOf(String(id), goods)
        .filter(({ productionDate }) => date === undefined || productionDate === date),
      ({ qty }) => qty,
    )
  const [out, into] = [qtyIn(body.outWarehouseID), qtyIn(body.inWarehouseID)]
  return {
    outUseAvailableQty: out,
    outUseAvailableQtyFormat: qtyText(goods, out),
    inUseAvailableQty: into,
    inUseAvailableQtyFormat: qtyText(goods, into),
  }
}

/** By production date: those that can leave the first warehouse. */
function datesOf(call: UserCall, goods: Goods) {
  const { company, body } = call
  const lots = company.stock.lotsOf(String(body.outWarehouseID), goods)
  // With no lots in the first warehouse, one row with an empty date stands in, so the page still
  // gets a row that shows the quantities.
  return (lots.length ? lots : [{ productionDate: '' }]).map(({ productionDate }) => ({
    productionDate,
    ...stockOf(call, goods, productionDate),
  }))
}

/**
 * The goods search is handed the leaving warehouse as `warehouseID`. The call is copied, so the
 * request keeps its own body.
 */
const toStockQuery = (call: UserCall): UserCall => ({
  ...call,
  body: { ...call.body, warehouseID: call.body.outWarehouseID },
})

/** Goods as a transfer takes them. */
function movedGoods(call: UserCall) {
  const { company, body } = call
  // Built once for the call and then used for each goods, so callers should hold on to the
  // returned function rather than call `movedGoods` per row.
  const show = entryGoods(toStockQuery(call))
  return (goods: Goods) => {
    // One available quantity would be ambiguous with two warehouses, so both fields are dropped
    // and `stockOf` puts an out and an in quantity in their place.
    const { availableQty: _, availableQtyFormat: __, ...row } = show(goods)
    // The first lot gives the date that is proposed. Two or more lots set the flag to 'Y', and
    // with none the date is empty.
    const lots = company.stock.lotsOf(String(body.outWarehouseID), goods)
    return {
      ...row,
      ...stockOf(call, goods),
      isMoreProductDate: lots.length > 1 ? 'Y' : 'N',
      productionDate: lots[0]?.productionDate ?? '',
      productDateList: datesOf(call, goods),
      ...transferPrices(goods),
    }
  }
}

/** A quantity in the largest units that it fills. */
function inUnits({ salUnitConversion: large, midUnitConversion: middle }: Goods, qty: number) {
  // With 24 to the large unit and 6 to the middle one, 59 gives 2 large (48), then 1 middle out of
  // the remaining 11, and 5 single ones. Goods without a middle unit skip that step, which also
  // avoids dividing by zero. Rounding down suits positive quantities only; `quickGoods` filters
  // out the others beforehand.
  const salUnitQty = Math.floor(qty / large)
  const rest = money(qty - salUnitQty * large)
  const midUnitQty = middle ? Math.floor(rest / middle) : 0
  return { salUnitQty, midUnitQty, invUnitQty: money(rest - midUnitQty * middle) }
}

/**
 * One row to be loaded: a goods and date with its quantity in smallest units.
 */
interface Asked {
  goods: Goods
  productionDate: string
  qty: number
}

/** What was sold from a warehouse on some days, or came back into it. */
function tradedGoods({ company, body }: UserCall): Asked[] {
  // Every search type other than 'XSD' that gets here is treated as returns.
  const isSale = body.searchType === 'XSD'
  // The body says by name which of its two warehouses traded: 'in' reads `inWarehouseID`. Sales
  // from the warehouse that goods now go to are thus what it has to be refilled with.
  const house = String(body[`${body.warehouseType}WarehouseID`])
  const types = idsIn(body.isLargessList)
  // One of them can be none.
  const causes = ((body.causeIDList ?? []) as unknown[]).map(String)
  const bills = billsMatching(company.book, {
    from: body.beginDate,
    to: body.endDate,
    types: [isSale ? 'XSD' : 'XST'],
    ...(isSale ? { out: [house] } : { into: [house] }),
    isValid: true,
  })
  // Lines of the same goods and date are added up here. A Map keeps the order in which they were
  // first met, and so does the result.
  const found = new Map<string, Asked>()
  for (const line of bills.flatMap(({ lines }) => lines)) {
    // Sales are narrowed by the line's `isLargess`, returns by the ID of their cause. An empty
    // choice lets every line through.
    const [wanted, own] = isSale ? [types, line.isLargess] : [causes, causeIDOf(line.causeDesc)]
    if (wanted.length && !wanted.includes(own)) continue
    // A sale that names no date took the oldest goods; the same are loaded again.
    const lots = company.stock.lotsOf(String(body.outWarehouseID), line.goods)
    // A line whose own date no longer lies in the leaving warehouse also falls back to the first
    // lot there, and to an empty date when there is none.
    const productionDate =
      lots.find((lot) => lot.productionDate === line.productionDate)?.productionDate ??
      lots[0]?.productionDate ??
      ''
    // Lines of 10 and 14 that end up with one date become a single row of 24. The sum is what was
    // traded, not what lies there now; the row's out quantity tells that.
    const key = `${line.goods.itemID} ${productionDate}`
    const qty = (found.get(key)?.qty ?? 0) + smallestUnits(line)
    found.set(key, { goods: line.goods, productionDate, qty })
  }
  return [...found.values()]
}

/**
 * One row for each lot, so goods with three dates come three times. The lot brings its own `qty`
 * and `productionDate`.
 */
const lyingGoods = ({ company, body }: UserCall): Asked[] =>
  company.goods.flatMap((goods) =>
    company.stock.lotsOf(String(body.outWarehouseID), goods).map((lot) => ({ goods, ...lot })),
  )

function quickGoods(call: UserCall) {
  const show = movedGoods(call)
  const asked = call.body.searchType === 'all' ? lyingGoods(call) : tradedGoods(call)
  // The order of the spreads matters: `show` gives totals over all dates and the first lot's date,
  // and the later fields replace them with those of this row's own date.
  return asked
    .filter(({ qty }) => qty > 0)
    .map(({ goods, productionDate, qty }) => ({
      ...show(goods),
      ...stockOf(call, goods, productionDate),
      ...inUnits(goods, qty),
      productionDate,
    }))
}

/** What the older pages load at once: sales of the vehicle, what came back to it, and all that lies there. */
const OLDER_SEARCHES: Record<string, { searchType: string; warehouseType?: string }> = {
  A: { searchType: 'XSD', warehouseType: 'in' },
  B: { searchType: 'XST', warehouseType: 'out' },
  D: { searchType: 'all' },
}
/**
 * Tells whether the search type is one of the letters above. Check it before calling
 * `olderQuickGoods`, which has nothing to translate for other values and would leave their search
 * type as it is.
 */
export const isQuickSearch = ({ body }: UserCall) => String(body.searchType) in OLDER_SEARCHES
export const olderQuickGoods = (call: UserCall) =>
  quickGoods({ ...call, body: { ...call.body, ...OLDER_SEARCHES[call.body.searchType] } }).map((row) => ({
    ...row,
    availableQty: row.outUseAvailableQty,
    availableQtyFormat: row.outUseAvailableQtyFormat,
    caronhandQtyFormat: row.inUseAvailableQtyFormat,
  }))

function listGoods(call: UserCall) {
  const { company, body } = call
  // A search type takes precedence over a list of IDs, and without either the ordinary goods
  // search answers.
  if (body.searchType) return quickGoods(call)
  const show = movedGoods(call)
  if (!body.invMoveItemIDList)
    return findGoods(toStockQuery(call)).itemSearchList.map(({ itemID }) => show(company.goodsWith(itemID)))
  // IDs that were sent twice give one row. The stock filter applies to this list alone and keeps
  // rows with something left in the leaving warehouse.
  return [...new Set<string>(body.invMoveItemIDList)]
    .map((id) => show(company.goodsWith(id)))
    .filter((row) => body.filterInvItem !== 'Y' || row.outUseAvailableQty > 0)
}

/** Lines carry the prices that goods are moved at beside those that they sell for. */
const linesIn = ({ company, body }: UserCall): BillLine[] =>
  postedLines(
    company,
    body.itemList?.map((line: Record<string, unknown>) => ({
      ...line,
      salUnitPrice: line.salUnitPrice1,
      midUnitPrice: line.midUnitPrice1,
      invUnitPrice: line.invUnitPrice1,
    })),
    '调拨',
    // They come in with the date that they left with.
  ).map(({ returnProductionDate: _, ...line }) => line)

/** The transfer on a phone, which may be printed before it is saved. */
export const unsavedTransfer = (call: UserCall): Bill =>
  unsavedBill({
    billType: 'DBD',
    billStatus: 'A',
    ...thisMinute(),
    userID: call.user.id,
    ...housesIn(call),
    lines: linesIn(call),
    remark: String(call.body.remark ?? ''),
  })

/**
 * Refuses a missing source first, then a missing target, then two equal ones. The IDs returned are
 * those of the houses found, not the raw values of the body.
 */
function housesIn({ company, body }: UserCall) {
  const [out, into] = [body.outWarehouseID, body.inWarehouseID].map((id) => houseOf(company, String(id)))
  if (!out) throw new Refusal('请选择调出仓库')
  if (!into) throw new Refusal('请选择调入仓库')
  if (out === into) throw new Refusal('调出仓库不能与调入仓库一致')
  return { outWarehouseID: out.warehouseID, inWarehouseID: into.warehouseID }
}

/** The main stock of a goods shouldn't run out unnoticed. */
function checkStock(
  { company }: UserCall,
  { outWarehouseID, lines = [] }: Pick<Bill, 'outWarehouseID' | 'lines'>,
) {
  // The house is sure to exist, since the only caller passes IDs that `housesIn` has already
  // looked up.
  const house = houseOf(company, outWarehouseID)!
  if (house.warehouseType !== 'A' || house.isOverOut === 'Y') return
  // Lines of the same goods are taken together, because two lines of 10 and 20 leave the stock 30
  // lower although each alone might pass.
  for (const { goods } of lines) {
    const asked = sum(
      lines.filter((line) => line.goods === goods),
      smallestUnits,
    )
    // With 24 to the large unit and 100 in stock, asking for 80 leaves 20 and warns, while asking
    // for 70 leaves 30 and passes. The warning covers 0 up to, but not including, one large unit;
    // a negative rest isn't its business.
    const left = money(company.stock.qtyOf(house.warehouseID, goods) - asked)
    const isShown = company.settings.isAllowShowVehicleInv !== 'N'
    if (left >= 0 && left < goods.salUnitConversion)
      throw new Refusal(
        `库存预警：调出后${house.warehouseName}的“${goods.itemName}”${isShown ? `只剩${qtyText(goods, left)}` : '不足'}`,
        100,
      )
  }
}

const save = (isEdit: boolean) =>
  signedIn((call) => {
    const { body } = call
    if (body.billStatus !== 'A' && body.billStatus !== 'B') throw new Refusal('单据状态不正确')
    // For a new transfer the last argument is `false`, so a `billNo` in the body isn't taken for
    // an edit.
    return enter(call, body.billStatus, isEdit && body.billNo)
  })

/** The older pages have a path for each way of saving, and send the lines as a text. */
const saveOlder = (billStatus: 'A' | 'B', isEdit: boolean) =>
  signedIn((call) => {
    // Here the former bill's number comes as `cancelBillNo`. A missing list becomes an empty one,
    // which `enter` then refuses.
    const { itemList, cancelBillNo } = call.body
    const lines = itemList ? fromJson<Record<string, unknown>[]>(itemList) : []
    // Drafts are warned of when somebody approves them.
    const isEarlyWarn = billStatus === 'A' ? '1' : call.body.isEarlyWarn
    const body = { ...call.body, itemList: lines, isEarlyWarn }
    return enter({ ...call, body }, billStatus, isEdit && cancelBillNo)
  })

/** Drivers and salesmen write drafts. In older editions all others post, whatever their menus are. */
const mayPost = (call: UserCall) =>
  hasMenuRights(call.company.settings)
    ? mayPress(call, 18, '提交审核')
    : !['003', '004'].includes(call.user.userTypeCode)

/** Enters a transfer, or writes one anew that nobody has approved yet. */
function enter(call: UserCall, billStatus: 'A' | 'B', former?: unknown) {
  const { company, user, body } = call
  const isPosted = billStatus === 'B'
  // The right is checked first, and only for posting; a draft needs none.
  if (isPosted && !mayPost(call)) throw new Refusal('您没有直接记账的权限')
  const content = { ...housesIn(call), lines: linesIn(call), remark: String(body.remark ?? '') }
  if (!content.lines.length) throw new Refusal('请添加商品')
  // The stock warning is a refusal, but the same request sent with `isEarlyWarn` '1' goes through,
  // so users can confirm it.
  if (body.isEarlyWarn !== '1') checkStock(call, content)

  // The reviewer is added on posting only; for a draft the spread of `false` adds nothing.
  const more = { ...content, ...(isPosted && reviewedBy(user)) }
  if (!former) {
    // On the older pages the office says whose goods they are.
    const userID = String(body.salesmanID || user.id)
    // `userID` is whom the transfer belongs to and `entryUserID` who typed it in; they differ when
    // a `salesmanID` was sent.
    const head = { userID, entryUserID: user.id, ...thisMinute() }
    const [bill] = postBills(company, [{ billType: 'DBD', billStatus, ...head, ...more }])
    return { billNo: bill!.billNo, billType: 'DBD' }
  }
  const bill = company.book.billWith(former)
  // Only a transfer that is still a draft may be rewritten. Both checks come before `moveOn`, so a
  // refused edit leaves the bill as it was.
  if (bill?.billType !== 'DBD') throw new Refusal('单据不存在')
  if (bill.billStatus !== 'A') throw new Refusal(`单据${statusText(bill)}，不能修改`)
  // The total is worked out anew because the lines are replaced. A draft that is saved as a draft
  // again moves from 'A' to 'A'.
  moveOn(company, [bill], billStatus, { ...more, totalAmt: sum(content.lines, ({ totalAmt }) => totalAmt) })
  return { billNo: bill.billNo, billType: 'DBD' }
}

/** What is broken or too old doesn't go back among the goods for sale, and nothing leaves what is being counted. */
function checkSwap({ company, body }: UserCall) {
  const [out, into] = [houseOf(company, body.outWarehouseID), houseOf(company, body.inWarehouseID)]
  if (!out || !into) throw new Refusal('仓库不存在')
  // Goods of a B, D or E house are refused by an A or C house; any other pair passes, such as B to
  // D.
  if ('BDE'.includes(out.warehouseType) && 'AC'.includes(into.warehouseType))
    throw new Refusal(`${into.warehouseName}不能调入${out.warehouseName}的商品`, 400)
  // Only the source matters here: a target that is being counted is let through.
  if (countedHouses(company).includes(out.warehouseID))
    throw new Refusal(`${out.warehouseName}正在盘点，不能调出商品`)
}

/** The last transfer that went this way today. Drafts don't count: one of them may be what is being written. */
const movedToday = (company: Company, out: unknown, into?: unknown): Bill | undefined =>
  billsMatching(company.book, {
    from: company.today,
    types: ['DBD'],
    out: [String(out)],
    into: into ? [String(into)] : [],
    // Besides drafts, bills with `movedFor` set are left out, so they never cause a warning.
    where: (bill) => isBooked(bill) && !bill.movedFor,
  })[0]

/** The saved transfer as its entry page takes it. */
function formOf(call: UserCall) {
  const bill = askedBill(call)
  const { company } = call
  const { outWarehouseID, outWarehouseName, inWarehouseID, inWarehouseName } = headOf(company, bill)
  // The warehouses come from the saved bill, since `movedGoods` and `stockOf` read them from the
  // body.
  const asked = { ...call, body: { ...call.body, outWarehouseID, inWarehouseID } }
  const show = movedGoods(asked)
  return {
    id: bill.billNo,
    billNo: bill.billNo,
    ...{ outWarehouseID, outWarehouseName, inWarehouseID, inWarehouseName },
    remark: bill.remark,
    detail: bill.lines.map((line) => {
      const { salUnitQty, midUnitQty, invUnitQty, productionDate, remark } = lineOf(line)
      // A line with a date shows the stock of that date. Without one the empty object leaves the
      // totals from `show` standing.
      const stock = productionDate ? stockOf(asked, line.goods, productionDate) : {}
      return { ...show(line.goods), ...stock, salUnitQty, midUnitQty, invUnitQty, productionDate, remark }
    }),
  }
}

/**
 * The order fixes the names of the counts: 'M' is sent as `count1` and 'B' as `count5`.
 */
const TABS = ['M', 'N', 'Y', 'A', 'B']
/** Goods that go from one depot to another stand with those for the vehicles. */
const tabOf = ({ company }: UserCall, bill: Bill) => moveWay(company, bill) || 'M'

function transfersIn(call: UserCall): Bill[] {
  const { company, body } = call
  const reviewers = idsIn(body.recordedUserID)
  const query: BillQuery = {
    from: body.beginDate,
    to: body.endDate,
    types: ['DBD'],
    states: idsIn(body.billStatus) as BillStatus[],
    out: idsIn(body.outWarehouseID),
    into: idsIn(body.inWarehouseID),
    goods: idsIn(body.itemID),
    // With no reviewer chosen every bill passes. Otherwise a bill without one is compared as an
    // empty text.
    where: (bill) => !reviewers.length || reviewers.includes(reviewerOf(company, bill) ?? ''),
  }
  return billsMatching(company.book, query)
}

export default {
  [`${MOVE}meetItemList`]: signedIn((call) => ({ itemSearchList: listGoods(call) })),
  [`${MOVE}productionDateList`]: signedIn((call) => ({
    dateResponseList: datesOf(call, call.company.goodsWith(call.body.itemID)),
  })),
  [`${MOVE}selectSaleType`]: signedIn(() =>
    Object.entries(SALE_TYPES).map(([value, text]) => ({ value, text })),
  ),
  [`${MOVE}exchangeWarehouseEstimate`]: signedIn(checkSwap),
  [`${MOVE}isRepetitionWarehouse`]: signedIn(({ company, body }) => {
    // The answer is a warning text or an empty one, never a refusal, so saving stays possible.
    const former = movedToday(company, body.outWarehouseID, body.inWarehouseID)
    return former ? `今天已有相同仓库的调拨单${former.billNo}，请勿重复调拨` : ''
  }),
  [`${MOVE}saveInvMove`]: save(false),
  [`${MOVE}updateInvMove`]: save(true),
  [`${MOVE}selectInvMoveDetailEnter`]: signedIn(formOf),
  [`${OLDER}addInvMoveForMobile.html`]: saveOlder('A', false),
  [`${OLDER}updateInvMoveForMobile.html`]: saveOlder('A', true),
  [`${OLDER}addRecordInvMoveForMobile.html`]: saveOlder('B', false),
  [`${OLDER}updateRecordInvMoveForMobile.html`]: saveOlder('B', true),
  ['/Account/InvMoveVue/selectIsEnterDetailUp.html']: signedIn(({ company, body }) => {
    // Only the source is given, so a transfer to whichever warehouse counts.
    const former = movedToday(company, body.warehouseID)
    // Nothing to say is no success here.
    if (!former) throw new Refusal('')
    const message = `今天已有从该仓库回库的调拨单${former.billNo}`
    return new Plain(
      'application/json;charset=utf-8',
      JSON.stringify({ code: 'success', message, data: null }),
    )
  }),

  [`${BUSINESS}invMove/selectInvMoveCount.html`]: signedIn((call) => {
    // Counts and list go through the same `transfersIn` and `tabOf`, so with equal filters a tab's
    // count matches the length of its list.
    const tabs = transfersIn(call).map((bill) => tabOf(call, bill))
    return Object.fromEntries(
      TABS.map((tab, at) => [`count${at + 1}`, tabs.filter((each) => each === tab).length]),
    )
  }),
  [`${BUSINESS}invMove/selectInvMoveList.html`]: signedIn((call) => {
    const { company, body } = call
    // The tab is filtered before the page is cut; the other way round, pages would come out short.
    const bills = transfersIn(call).filter((bill) => tabOf(call, bill) === body.isOrderMove)
    return pageOf(bills, body).map((bill) => {
      const { billStatusStr, billQtyFormat, ...head } = headOf(company, bill)
      return {
        ...head,
        billStatusName: billStatusStr,
        billQtyStr: billQtyFormat,
        recordedUserName: nameOf(company, reviewerOf(company, bill)),
      }
    })
  }),
} satisfies Area
