/*
 * Runs stock counts and reports on counts and on transfers between warehouses. A count is a bill
 * of type PKD: it is opened in state A, can be edited while it stays there, and goes to B when it
 * is posted. For the reports, findCounts and findMoves pass their own conditions to findBills,
 * which returns bills together with the lines that match. allLines flattens these, and grouped
 * gathers them by goods or by warehouse. In the results of a count, B stands for more than booked,
 * A for less and C for equal.
 */
import { thisMinute } from '../clock.ts'
import type { Company } from '../company.ts'
import { statusText } from '../company/billKinds.ts'
import { billsMatching, type BillQuery } from '../company/billsMatching.ts'
import { countText, headOf, houseOf } from '../company/billTexts.ts'
import type { Bill, BillLine } from '../company/book.ts'
import { findGoods } from '../company/entryGoods.ts'
import { qtyText, type Goods } from '../company/goods.ts'
import { money, sum } from '../company/money.ts'
import { callOff, moveOn, postBills, reviewedBy } from '../company/posting.ts'
import {
  bookedQty,
  countedHouses,
  countLinesIn,
  datedStock,
  holdingCounts,
  openCountIn,
  resultOf,
  uncountedLines,
  type Result,
} from '../company/stocktaking.ts'
import { idsIn, pageOf } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'
import { reviewerOf } from './billDetail.ts'
import { goodsCategories } from './saleEntry.ts'

const CHECK = `${BUSINESS}invCheck/`

/**
 * Refuses an unknown warehouse, so callers can rely on its id and name.
 */
function askedHouse({ company, body }: UserCall) {
  const house = houseOf(company, String(body.warehouseID))
  if (!house) throw new Refusal('仓库不存在')
  return house
}

function start(call: UserCall) {
  const { company, user } = call
  const { warehouseID, warehouseName } = askedHouse(call)
  // Checked before anything is created, so starting twice can't leave two open counts for one
  // warehouse.
  if (openCountIn(company, warehouseID)) throw new Refusal(`${warehouseName}正在盘点中`)
  return newCount(call, warehouseID, { userID: user.id, lines: [] })
}

function newCount(
  { company }: UserCall,
  inWarehouseID: string,
  more: Pick<Bill, 'userID' | 'lines'> & Partial<Bill>,
) {
  // The caller's fields are spread last and override the defaults: start keeps state A, while a
  // count that is posted at once brings 'B' along.
  const count = {
    billType: 'PKD',
    billStatus: 'A',
    inWarehouseID,
    totalAmt: 0,
    ...thisMinute(),
    ...more,
  } as const
  // postBills works on lists, so the single bill is wrapped and unwrapped. Its number is read from
  // the returned bill, as the object passed in has none.
  const [bill] = postBills(company, [count])
  return { billNo: bill!.billNo, billType: 'PKD' }
}

/** What was counted, and what the books said of it then or, where the client doesn't tell, say now. */
function contentOf({ company, user, body }: UserCall, warehouseID: string, isPosted: boolean) {
  const given = countLinesIn(company, body.itemList)
  // A posted count also takes in lines for what the client didn't list; a draft keeps just what
  // was entered. The given lines are passed along so that they can be told from the missing ones.
  const lines = [...given, ...(isPosted ? uncountedLines(company, warehouseID, given) : [])]
  // Spreading the line after bookQty lets a figure that the line brings along win over the one
  // just looked up. Swapping the two would overwrite what the books said at the time of counting.
  return {
    lines: lines.map((line) => ({ bookQty: bookedQty(company, warehouseID, line), ...line })),
    remark: String(body.remark ?? ''),
    ...(isPosted && reviewedBy(user)),
  }
}

/**
 * Builds the handler for four requests: new or existing count, kept as a draft or posted. With
 * isEdit the body must name a bill, otherwise a warehouse.
 */
const save = ({ isPosted = false, isEdit = false }) =>
  signedIn((call) => {
    const { company, user, body } = call
    if (!isEdit) {
      const { warehouseID, warehouseName } = askedHouse(call)
      if (countedHouses(company).includes(warehouseID)) throw new Refusal(`${warehouseName}正在盘点中`)
      // Worked out before the bill is posted, so the booked quantities are those from before this
      // count.
      const content = contentOf(call, warehouseID, isPosted)
      // The count belongs to the named salesman, else to the named entry user, else to whoever is
      // signed in.
      return newCount(call, warehouseID, {
        userID: String(body.salesmanID || body.entryUserID || user.id),
        billStatus: isPosted ? 'B' : 'A',
        ...content,
      })
    }
    const bill = company.book.billWith(body.billNo)
    // A number that finds no bill and one that finds a bill of another type are refused alike.
    if (bill?.billType !== 'PKD') throw new Refusal('盘点单不存在')
    // Only drafts may change; a posted count keeps its lines.
    if (bill.billStatus !== 'A') throw new Refusal(`盘点单${statusText(bill)}，不能修改`)
    // The warehouse comes from the bill and not from the body, so an edit can't move a count
    // elsewhere. Saving a draft moves it from A to A with new content.
    moveOn(company, [bill], isPosted ? 'B' : 'A', contentOf(call, bill.inWarehouseID!, isPosted))
    return { billNo: bill.billNo, billType: 'PKD' }
  })

/** One row for each production date. */
function listGoods(call: UserCall) {
  const { company, body } = call
  // The lookup is prepared once for the warehouse and then asked for each goods found. Two dates
  // make two rows that differ only in the fields of the date.
  const datesOf = datedStock(company, String(body.warehouseID))
  return findGoods(call).itemSearchList.flatMap((row) =>
    datesOf(company.goodsWith(row.itemID)).map((date) => ({ ...row, ...date })),
  )
}

type Query = UserCall['body']

const goodsTest = ({ company }: UserCall, { brandID, itemTypeID, itemID }: Query) => {
  const [brands, types, items] = [brandID, itemTypeID, itemID].map(idsIn)
  // Builds the category names to look for, because goods carry names and not ids. A brand with
  // some of its types chosen gives "brand type" for each of them; a brand with none chosen gives
  // its bare name and so covers all its types.
  const wanted = company.categories.flatMap(({ value, text, children }) => {
    if (brands!.length && !brands!.includes(value)) return []
    const parts = children.filter((child) => types!.includes(child.value))
    return parts.length ? parts.map((part) => `${text} ${part.text}`) : [text]
  })
  // The names matter only once a brand is chosen, so types narrow the choice within brands. Chosen
  // items must match in addition.
  return ({ itemID: id, typeName, smallTypeName }: Goods) =>
    (!items!.length || items!.includes(id)) &&
    (!brands!.length || wanted.includes(typeName) || wanted.includes(`${typeName} ${smallTypeName}`))
}

/**
 * The lines may be fewer than the bill has, so figures must be taken from here and not from
 * bill.lines.
 */
interface Found {
  bill: Bill
  lines: readonly BillLine[]
}
/** The bills that a report asks for, each with those of its lines that are meant. */
function findBills(
  call: UserCall,
  query: BillQuery,
  isLine: (bill: Bill, line: BillLine) => boolean,
): Found[] {
  const { company, body } = call
  const isGoods = goodsTest(call, body)
  // Tells whether the request narrows by lines. If so, bills without a matching line are dropped;
  // if not, even a bill with no lines at all is listed, such as a count saved empty.
  const isNarrow = !!(body.brandID || body.itemTypeID || body.itemID || body.checkType)
  return billsMatching(company.book, {
    from: body.beginDate,
    to: body.endDate,
    makers: idsIn(body.entryUserID),
    isValid: true,
    ...query,
  })
    .map((bill) => ({ bill, lines: bill.lines.filter((line) => isGoods(line.goods) && isLine(bill, line)) }))
    .filter(({ lines }) => lines.length || !isNarrow)
}

function findCounts(call: UserCall): Found[] {
  const { company, body } = call
  const reviewers = idsIn(body.recordedUserID)
  const query: BillQuery = {
    types: ['PKD'],
    // Who looks for a bill finds drafts, too; they have changed no figure yet.
    states: body.isBillSearch === 'Y' ? ['A', 'B'] : ['B'],
    into: idsIn(body.warehouseID),
    // A bill without a reviewer is compared as an empty string, so that it can be tested like the
    // others.
    where: (bill) => !reviewers.length || reviewers.includes(reviewerOf(company, bill) ?? ''),
  }
  // The result is tested line by line: a count with one shortage and nine exact lines is still
  // found by 'A', but with that single line.
  return findBills(
    call,
    query,
    (bill, line) => !body.checkType || resultOf(company, bill, line).result === body.checkType,
  )
}

/**
 * Translates the client's codes into values of movedFor. 'N' becomes undefined and thereby finds
 * transfers that have no such mark.
 */
const MOVES: Record<string, string | undefined> = { N: undefined, Y: 'Y', A: 'A', B: 'B' }
function findMoves(call: UserCall): Found[] {
  const { body } = call
  const ways = idsIn(body.isOrderMove).map((way) => MOVES[way])
  const query: BillQuery = {
    types: ['DBD'],
    out: idsIn(body.outWarehouseID),
    into: idsIn(body.inWarehouseID),
    where: ({ movedFor }) => !ways.length || ways.includes(movedFor),
  }
  return findBills(call, query, () => true)
}

/**
 * Values are told apart as a Set does it: goods by object, ids by their text.
 */
const different = <T>(values: readonly T[]) => new Set(values).size
const allLines = (found: readonly Found[]) =>
  found.flatMap(({ bill, lines }) => lines.map((line) => ({ bill, line })))

function grouped<K, T>(rows: readonly T[], keyOf: (row: T) => K): [K, T[]][] {
  const groups = new Map<K, T[]>()
  // A Map keeps the order of insertion, so groups come in the order of their first row and pages
  // stay stable. Each row is appended to a new array for its key.
  for (const row of rows) groups.set(keyOf(row), [...(groups.get(keyOf(row)) ?? []), row])
  return [...groups]
}

/**
 * Counts and transfers share this list: only the bills' heads are sent, whatever lines matched.
 */
const listBills = (find: (call: UserCall) => Found[]) =>
  signedIn((call) => pageOf(find(call), call.body).map(({ bill }) => headOf(call.company, bill)))

/** How much more, less or as much as booked was found. */
function results({ company }: { company: Company }, rows: readonly { bill: Bill; line: BillLine }[]) {
  // Each line is judged once; the returned function can then be asked for B, A and C in turn
  // without repeating that.
  const found = rows.map(({ bill, line }) => ({ line, ...resultOf(company, bill, line) }))
  return (wanted: Result) => found.filter(({ result }) => result === wanted)
}
/**
 * Puts the difference in place of the counted quantity, all in smallest units, so that qtyOf and
 * countText can add it up like any other line. The sign is dropped, since callers report more and
 * less separately: -5 becomes 5.
 */
const linesOver = (rows: readonly { line: BillLine; difference: number }[]) =>
  rows.map(({ line, difference }) => ({
    ...line,
    ...{ salUnitQty: 0, midUnitQty: 0, invUnitQty: Math.abs(difference) },
  }))
/**
 * Counts goods, not lines, so a goods counted under two production dates counts once.
 */
const goodsIn = (rows: readonly { line: BillLine }[]) => different(rows.map(({ line }) => line.goods))

/**
 * Brings all lines to smallest units before formatting. With 24 to a large and 6 to a middle unit,
 * 2 large, 1 middle and 3 small give 48 + 6 + 3 = 57.
 */
const qtyOf = (lines: readonly BillLine[], goods: Goods) =>
  qtyText(
    goods,
    money(
      sum(
        lines,
        ({ salUnitQty, midUnitQty, invUnitQty }) =>
          salUnitQty * goods.salUnitConversion + midUnitQty * goods.midUnitConversion + invUnitQty,
      ),
    ),
  )
const goodsHead = ({ itemID, itemName, itemSpec, invBarCode }: Goods) => ({
  itemID,
  itemName,
  itemSpec,
  invBarCode,
})

const COUNTS = `${BUSINESS}checkreport/`
const TRANSFERS = `${BUSINESS}movereport/`

export default {
  [`${CHECK}selectWarehouse`]: signedIn((call) => {
    const bill = openCountIn(call.company, askedHouse(call).warehouseID)
    return { isFreeze: bill ? 'Y' : 'N', billNo: bill?.billNo ?? '' }
  }),
  [`${CHECK}startCheckList`]: signedIn(start),
  [`${CHECK}endCheckList`]: signedIn(({ company, body }) => {
    // The bill is checked before callOff, so this path can't call off a bill of another type.
    const bill = company.book.billWith(body.billNo)
    if (bill?.billType !== 'PKD') throw new Refusal('盘点单不存在')
    callOff(company, bill)
  }),
  [`${CHECK}selectAPPItemList`]: signedIn((call) => ({ itemSearchList: listGoods(call) })),
  [`${CHECK}selectAppItemTypeList`]: signedIn(({ company }) => goodsCategories(company, [])),
  [`${CHECK}productionDateListAPP`]: signedIn(({ company, body }) => ({
    dateResponseList: datedStock(
      company,
      String(body.warehouseID),
    )(company.goodsWith(body.itemID)).filter(({ productionDate }) => productionDate),
  })),
  ['/Account/mobileInvCheckVue/addMobileInvCheck.html']: save({}),
  ['/Account/mobileInvCheckVue/updateMobileInvCheck.html']: save({ isEdit: true }),
  ['/Account/InvCheckMobile/addInvCheckRecord.html']: save({ isPosted: true }),
  ['/Account/InvCheckMobile/updateRecordCheck.html']: save({ isPosted: true, isEdit: true }),
  ['/Account/InvCheckVue/selectWareHouseFreezeStatus.html']: signedIn((call) => {
    // A waiting count is reported as an answer and not as a refusal, so the client gets the bill's
    // number in the text.
    const { warehouseID, warehouseName } = askedHouse(call)
    const bill = holdingCounts(call.company).find(({ inWarehouseID }) => inWarehouseID === warehouseID)
    return {
      isHaveUnCheckBill: bill ? 'Y' : 'N',
      freezeInfo: bill ? `${warehouseName}有未审核的盘点单${bill.billNo}，不能盘点` : '',
    }
  }),

  [`${COUNTS}selectCheckBillHeaderSum.html`]: signedIn((call) => {
    // Bills and warehouses are counted from the bills found, goods from their lines, so an empty
    // count adds to the former only.
    const found = findCounts(call)
    const rows = allLines(found)
    const of = results(call, rows)
    return {
      billNum: found.length,
      itemNum: goodsIn(rows),
      warehouseCheckNum: different(found.map(({ bill }) => bill.inWarehouseID)),
      plusItemNum: goodsIn(of('B')),
      reduceItemNum: goodsIn(of('A')),
    }
  }),
  [`${COUNTS}selectCheckBillHeaderCollectList.html`]: listBills(findCounts),
  [`${COUNTS}selectCheckItemCollectList.html`]: signedIn((call) =>
    pageOf(
      grouped(allLines(findCounts(call)), ({ line }) => line.goods),
      call.body,
    ).map(([goods, rows]) => {
      const of = results(call, rows)
      return {
        ...goodsHead(goods),
        checkPlusQtyFormat: qtyOf(linesOver(of('B')), goods),
        checkReduceQtyFormat: qtyOf(linesOver(of('A')), goods),
      }
    }),
  ),
  [`${COUNTS}selectCheckWarehouseCollectList.html`]: signedIn((call) =>
    pageOf(
      grouped(allLines(findCounts(call)), ({ bill }) => bill.inWarehouseID),
      call.body,
    ).map(([id, rows]) => {
      // More and less are shown by their differences. Exact lines have no difference to show, so
      // they go in with the quantity counted.
      const of = results(call, rows)
      return {
        warehouseID: id,
        warehouseName: houseOf(call.company, id)?.warehouseName ?? '',
        plusItemNum: goodsIn(of('B')),
        checkPlusQtyFormat: countText(linesOver(of('B'))),
        reduceItemNum: goodsIn(of('A')),
        moveReduceQtyFormat: countText(linesOver(of('A'))),
        equalsItemNum: goodsIn(of('C')),
        moveEqualsQtyFormat: countText(of('C').map(({ line }) => line)),
      }
    }),
  ),

  [`${TRANSFERS}selectMoveBillHeaderSum.html`]: signedIn((call) => {
    const found = findMoves(call)
    return {
      billNum: found.length,
      itemNum: goodsIn(allLines(found)),
      inWarehouseNum: different(found.map(({ bill }) => bill.inWarehouseID)),
      outWarehouseNum: different(found.map(({ bill }) => bill.outWarehouseID)),
    }
  }),
  [`${TRANSFERS}selectMoveBillHeaderCollectList.html`]: listBills(findMoves),
  [`${TRANSFERS}selectMoveItemCollectList.html`]: signedIn((call) =>
    pageOf(
      grouped(allLines(findMoves(call)), ({ line }) => line.goods),
      call.body,
    ).map(([goods, rows]) => {
      // In and out are seen from the vehicles, type 'C': goods brought to one count as in, goods
      // taken from one as out. A transfer between two vehicles counts in both columns, one between
      // two other warehouses in neither.
      const isVehicle = (id?: string) => houseOf(call.company, id)?.warehouseType === 'C'
      const moved = (isMeant: (bill: Bill) => boolean) =>
        qtyOf(
          rows.filter(({ bill }) => isMeant(bill)).map(({ line }) => line),
          goods,
        )
      return {
        ...goodsHead(goods),
        moveInQtyFormat: moved(({ inWarehouseID }) => isVehicle(inWarehouseID)),
        moveOutQtyFormat: moved(({ outWarehouseID }) => isVehicle(outWarehouseID)),
      }
    }),
  ),
  [`${TRANSFERS}selectMoveWarehouseCollectList.html`]: signedIn((call) => {
    const rows = allLines(findMoves(call))
    // Both ends of each transfer are collected, so a warehouse that only gave or only received is
    // listed too.
    const houses = new Set(rows.flatMap(({ bill }) => [bill.inWarehouseID, bill.outWarehouseID]))
    return pageOf([...houses], call.body).map((id) => {
      // Every line is used twice, under the warehouse that it left and under the one that it
      // reached. A warehouse with nothing on one side gets an empty list there.
      const [into, out] = (['inWarehouseID', 'outWarehouseID'] as const).map((side) =>
        rows.filter(({ bill }) => bill[side] === id),
      )
      return {
        warehouseID: id,
        warehouseName: houseOf(call.company, id)?.warehouseName ?? '',
        moveInBillNum: goodsIn(into!),
        moveInQtyFormat: countText(into!.map(({ line }) => line)),
        moveOutBillNum: goodsIn(out!),
        moveOutQtyFormat: countText(out!.map(({ line }) => line)),
      }
    })
  }),
} satisfies Area
