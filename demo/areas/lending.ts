/*
 * Runs the lending of goods to customers: the lend bills (JHD), the returns (JRD) and the orders
 * for returns (JOD). Reading goes from the bills through headFor and goodsOf or lentGoods into the
 * shapes that clients get. Writing goes through contentOf or giveBack, which check the input
 * before postBills or moveOn changes anything. A return is a bill of its own, but giveBack also
 * adds it to lend.returns of the lend bill, where the history and the check before striking look
 * for it. Clients send back the ids made here, so the code that builds them and the code that
 * reads them must change together.
 */
import { thisMinute } from '../clock.ts'
import type { Company } from '../company.ts'
import { isBooked, isUndone, statusText } from '../company/billKinds.ts'
import { billsMatching } from '../company/billsMatching.ts'
import { countText, headOf, houseOf } from '../company/billTexts.ts'
import { smallestUnits, type Bill, type BillLine } from '../company/book.ts'
import { qtyText } from '../company/goods.ts'
import {
  checkOwed,
  checkReturn,
  isForced,
  isLendBill,
  isSettled,
  LEND_REASONS,
  owedLines,
  returnedLines,
  type LendBill,
} from '../company/lending.ts'
import { checkRight, type ButtonSwitch } from '../company/menus.ts'
import { money, sum } from '../company/money.ts'
import { amountOf, postedLines } from '../company/postedLines.ts'
import { callOff, moveOn, postBills, reviewedBy, strike } from '../company/posting.ts'
import { struckWith } from '../company/signing.ts'
import { idsIn, pageOf } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'
import { lineOf } from './billDetail.ts'

const LEND = `${BUSINESS}lend/`
/** The menu "借还货". */
const MENU = 75

/**
 * The digits take the place of the letters that begin a bill number, so JHD0001 gets the id
 * 710001.
 */
const ID = { JHD: '71', JRD: '72', JOD: '73' }
/** Of all three types; no two bills have the same. */
export const idOf = ({ billType, billNo }: Pick<Bill, 'billType' | 'billNo'>) =>
  ID[billType as 'JHD'] + billNo.slice(billType.length)

function billOf({ company, body }: UserCall): Bill {
  // Undoes idOf: 71 leads back to JHD, and what follows the two digits is put behind it.
  const [type] = Object.entries(ID).find(([, id]) => String(body.id).startsWith(id)) ?? []
  // A bill number in the request wins over the id.
  const bill = company.book.billWith(body.billNo || (type && type + String(body.id).slice(2)))
  // Bills of any other type are treated as if they didn't exist, which keeps the rest of the book
  // out of these operations.
  if (!bill || !(bill.billType in ID)) throw new Refusal('单据不存在')
  return bill
}
function lendBillOf(call: UserCall): LendBill {
  const bill = billOf(call)
  // Returns and their orders get this far through billOf, but have no lend part to work on.
  if (!isLendBill(bill)) throw new Refusal('借货单不存在')
  return bill
}

const STATES = { A: 'DRAFT', B: 'REVIEW', C: 'RED', D: 'CANCEL' } as const
/** An order that has been delivered reads "RED" here. */
const stateOf = ({ billStatus }: Bill) => STATES[billStatus as 'A']

/**
 * An order for a return tells its state a second time in these letters: one in state C reads "RED"
 * as billStatus and "E" as billOrderStatus.
 */
const ORDER_STATES = { A: 'B', B: 'D', C: 'E', D: 'F' } as const

function headFor(company: Company, bill: Bill) {
  const { customerID, customerName, warehouseID, warehouseName, salesmanName, billStatusStr } = headOf(
    company,
    bill,
  )
  // The total is worked out from the lines, because lend bills and returns are posted with a
  // totalAmt of 0.
  return {
    ...{ id: idOf(bill), billNo: bill.billNo, billType: bill.billType },
    ...{ billStatus: stateOf(bill), billStatusStr },
    ...{ customerID, customerName, warehouseID, warehouseName, salesmanName },
    billDate: bill.date,
    createDateTime: `${bill.date} ${bill.time}`,
    totalAmt: amountOf(bill.lines),
    billQtyStr: countText(bill.lines),
    remark: bill.remark,
  }
}

/**
 * The order decides: an ended bill reads as ended even if it was also settled by force. One that
 * isn't booked just tells its status.
 */
const settledText = (bill: LendBill) =>
  isBooked(bill) ? (bill.lend.isEnded ? '已终止' : isForced(bill) ? '强制结清' : '已还清') : statusText(bill)
/**
 * Only a booked bill that isn't settled tells what is still owed.
 */
const messageOf = (bill: LendBill) =>
  isSettled(bill)
    ? settledText(bill)
    : isBooked(bill)
      ? `待还${countText(owedLines(bill))}`
      : statusText(bill)

/**
 * The id of a line is that of its bill with the position behind it, counted from 01: the first
 * line of 710001 is 71000101. It is tied to the order of the lines, and giveBack finds lines by
 * it.
 */
function goodsOf(bill: Bill, line: BillLine, at: number) {
  return {
    ...lineOf(line),
    id: `${idOf(bill)}${String(at + 1).padStart(2, '0')}`,
    picUrl: '',
    itemSpecStr: line.goods.itemSpec,
    billQtyStr: qtyText(line.goods, smallestUnits(line)),
    montage: line.causeDesc ? 'Y' : 'N',
  }
}

function lentGoods(bill: LendBill) {
  const owed = owedLines(bill)
  // Relies on owedLines giving one entry for each line, in the same order, also where nothing is
  // left.
  return bill.lines.map((line, at) => {
    const left = owed[at]!
    const back = returnedLines(bill, line)
    // The open amount is a share of the line's total: 24 smallest units lent for 120 with 10 left
    // give 120 * 10 / 24 = 50. The quantity texts stay empty when nothing is left or nothing has
    // come back.
    return {
      ...goodsOf(bill, line, at),
      ...{ notReSalQty: left.salUnitQty, notReMidQty: left.midUnitQty, notReInvQty: left.invUnitQty },
      // At what it was lent for, also where it is told in smaller units.
      notReTotalAmt: money((line.totalAmt * smallestUnits(left)) / smallestUnits(line)),
      notReQtyStr: smallestUnits(left) ? qtyText(line.goods, smallestUnits(left)) : '',
      reTotalAmt: amountOf(back),
      reQtyStr: back.length ? qtyText(line.goods, sum(back, smallestUnits)) : '',
    }
  })
}

function detailOf({ company }: UserCall, bill: Bill) {
  const head = headFor(company, bill)
  if (isLendBill(bill))
    return {
      ...head,
      ...{ reDate: bill.lend.reDate, lendReason: bill.lend.reason, message: messageOf(bill) },
      isPayOff: isForced(bill) ? 'UN_SETTLED' : 'N',
      notReQtyStr: countText(owedLines(bill)),
      detailList: lentGoods(bill),
    }
  // For returns and their orders, which point to the lend bill by number instead of telling what
  // is owed. The order state is added for JOD only.
  return {
    ...head,
    lendBillNo: bill.lendBillNo ?? '',
    message: bill.settlesRest ? '强制结清' : '',
    ...(bill.billType === 'JOD' && {
      billOrderStatus: ORDER_STATES[bill.billStatus as 'A'],
      billOrderStatusStr: head.billStatusStr,
    }),
    detailList: bill.lines.map((line, at) => goodsOf(bill, line, at)),
  }
}

/**
 * Which states of a bill each letter of the filter covers. "B" takes in struck bills as well, and
 * an unknown letter finds nothing.
 */
const DRAFTED: Record<string, string> = { A: 'A', B: 'BC' }
/**
 * An empty choice lets everything pass.
 */
const oneOf = (ids: readonly string[], id: string) => !ids.length || ids.includes(id)

function list({ company, body }: UserCall) {
  // The filter sends the code of a reason, while bills keep its name. An unknown code gives no
  // name, and then the reason isn't filtered at all.
  const reason = LEND_REASONS.find(({ code }) => code === body.lendReason)?.name
  const found = billsMatching(company.book, {
    types: ['JHD'],
    from: body.beginDate || undefined,
    to: body.endDate || undefined,
    customers: idsIn(body.customerID),
    goods: idsIn(body.itemID),
    billNo: body.billNo,
    // Empty fields switch their conditions off, except type: anything but "B" lists the bills that
    // aren't settled.
    where: (bill) =>
      isLendBill(bill) &&
      isSettled(bill) === (body.type === 'B') &&
      (!body.billStatus || !!DRAFTED[body.billStatus]?.includes(bill.billStatus)) &&
      (!reason || bill.lend.reason === reason) &&
      (!body.reDate || bill.lend.reDate === body.reDate),
  }) as LendBill[]
  return pageOf(found, body).map((bill) => ({
    ...headFor(company, bill),
    image: '',
    message: messageOf(bill),
    isPayOffStr: isSettled(bill) ? settledText(bill) : '',
  }))
}

/** How the office counts them: "A" open, "B" struck, "C" ended, "D" settled. Drafts and what was called off are not here. */
function reportedState(bill: LendBill) {
  // Tested first, so a bill that was ended and then struck reads as struck.
  if (bill.billStatus === 'C') return { billStatus: 'B', billStatusStr: '已红冲' }
  // Comes before the question of settlement, so that an ended bill isn't shown as settled.
  if (bill.lend.isEnded) return { billStatus: 'C', billStatusStr: '已终止' }
  return isSettled(bill)
    ? { billStatus: 'D', billStatusStr: '已还清' }
    : { billStatus: 'A', billStatusStr: '已审核' }
}

function report({ company, body }: UserCall) {
  const found = billsMatching(company.book, {
    types: ['JHD'],
    states: ['B', 'C'],
    from: body.beginDate || undefined,
    to: body.endDate || undefined,
    customers: idsIn(body.customerID),
    users: idsIn(body.salesmanID),
    into: idsIn(body.warehouseID),
    billNo: body.billNo,
    remark: body.remark,
    // The states asked for are the reported ones: "B" finds struck bills, whose own state is "C".
    // The user filter goes by the reviewer, or by the writer if there is none.
    where: (bill) =>
      isLendBill(bill) &&
      oneOf(idsIn(body.billStatusList), reportedState(bill).billStatus) &&
      oneOf(idsIn(body.createUserID), bill.reviewerID ?? bill.userID),
  }) as LendBill[]
  // The reported state is spread last, as it has to replace the one from headFor.
  const records = pageOf(found, body).map((bill) => ({ ...headFor(company, bill), ...reportedState(bill) }))
  // The total counts all that was found, not just the page.
  return { pageData: { records, total: found.length } }
}

/** What a client sends of a lend bill. */
function contentOf({ company, user, body }: UserCall) {
  const { billStatus, lendReason, reDate } = body
  // Here the reason comes as a name, unlike in the filter of the list, which takes a code.
  if (!LEND_REASONS.some(({ name }) => name === lendReason)) throw new Refusal('请选择借货原因')
  if (!houseOf(company, String(body.warehouseID))) throw new Refusal('请选择借货仓库')
  const lines = postedLines(company, body.detailList, '借货')
  if (!lines.length) throw new Refusal('请添加商品')
  // Anything but "REVIEW" saves a draft.
  const isReviewed = billStatus === 'REVIEW'
  // The warehouse of a lend bill is kept in inWarehouseID, and report searches it with "into";
  // giveBack uses outWarehouseID for its bills. The reviewer is added only when the bill is booked
  // at once.
  return {
    ...{ lines, totalAmt: 0, remark: String(body.remark ?? ''), inWarehouseID: String(body.warehouseID) },
    billStatus: isReviewed ? ('B' as const) : ('A' as const),
    lend: { reason: String(lendReason), reDate: String(reDate ?? ''), returns: [] },
    ...(isReviewed && reviewedBy(user)),
  }
}

function add(call: UserCall) {
  const { company, user, body } = call
  const { customerID } = company.customerWith(body.customerID)
  const head = { billType: 'JHD', userID: user.id, customerID, visitNo: body.shopSalesBillNo } as const
  // contentOf refuses bad input before postBills is called, so nothing is left half posted.
  postBills(company, [{ ...thisMinute(), ...head, ...contentOf(call) }])
}

function update(call: UserCall) {
  const bill = lendBillOf(call)
  if (bill.billStatus !== 'A') throw new Refusal(`借货单${statusText(bill)}，不能修改`)
  // The state is taken out because moveOn gets it apart from the content. A draft sent with
  // "REVIEW" is therefore changed and booked in one step.
  const { billStatus, ...content } = contentOf(call)
  moveOn(call.company, [bill], billStatus, content)
}

function giveBack({ company, user, body }: UserCall) {
  const bill = company.book.billWith(body.lendBillNo)
  if (!isLendBill(bill)) throw new Refusal('借货单不存在')
  if (!houseOf(company, String(body.warehouseID))) throw new Refusal('请选择还货仓库')
  // One id for each line of the lend bill, so the position of an id here is the position of its
  // line there.
  const ids = lentGoods(bill).map(({ id }) => id)
  // Rows without any quantity are dropped first, so that the positions in rows match those of the
  // posted lines below. A detailList that isn't an array counts as empty.
  const rows = (Array.isArray(body.detailList) ? body.detailList : []).filter(
    (row: Record<string, unknown>) =>
      Number(row.salUnitQty) || Number(row.midUnitQty) || Number(row.invUnitQty),
  )
  const lines = postedLines(company, rows, '还货').map((line, at) => ({
    ...line,
    lentLine: ids.indexOf(String(rows[at].id)),
  }))
  // An unknown id has the position -1, where there is no line, so it is refused like a known id
  // sent with other goods.
  const isForeign = ({ lentLine, goods }: (typeof lines)[number]) => bill.lines[lentLine]?.goods !== goods
  if (!lines.length || lines.some(isForeign)) throw new Refusal('还货商品与借货单不符')
  // Has to run before postBills, while a refusal can still leave the book as it was.
  checkReturn(bill, lines)
  // An order is posted as an open JOD without a reviewer; otherwise the return is a JRD that the
  // user has reviewed himself.
  const isOrder = body.stillType === 'ORDER'
  const [back] = postBills(company, [
    {
      ...thisMinute(),
      ...(isOrder
        ? { billType: 'JOD', billStatus: 'A' }
        : { billType: 'JRD', totalAmt: 0, ...reviewedBy(user) }),
      ...{ userID: user.id, customerID: bill.customerID, lines, remark: String(body.remark ?? '') },
      outWarehouseID: String(body.warehouseID),
      visitNo: body.shopSalesBillNo,
      lendBillNo: bill.billNo,
      settlesRest: body.isPayOff === 'UN_SETTLED',
    },
  ])
  // Orders are added as well as returns, so the history shows both.
  bill.lend.returns.push(back!)
}

const operation = (
  button: string,
  operate: (call: UserCall, bill: LendBill) => void,
  switchName?: ButtonSwitch,
) =>
  signedIn((call) => {
    // The right is checked before the bill is looked up, so a user without it doesn't learn
    // whether the bill exists.
    checkRight(call, [MENU], button, switchName)
    operate(call, lendBillOf(call))
  })

export default {
  [`${LEND}selectLendAndStill`]: signedIn(list),
  [`${LEND}selectLendAndStillDetail`]: signedIn((call) => detailOf(call, billOf(call))),
  [`${LEND}selectStillHistory`]: signedIn(({ company, body }) => {
    const bill = company.book.billWith(body.lendBillNo)
    // The latest comes first. map has already made a new array, so reverse leaves the order on the
    // bill alone.
    return isLendBill(bill) ? bill.lend.returns.map((each) => headFor(company, each)).reverse() : []
  }),
  [`${BUSINESS}enums/ELendReason`]: signedIn(() => LEND_REASONS),
  [`${BUSINESS}mobileLoanOrder/selectLoanOrderList`]: signedIn(report),

  [`${LEND}isStill`]: signedIn((call) => checkOwed(lendBillOf(call))),
  [`${LEND}addLend`]: signedIn(add),
  [`${LEND}updateLend`]: signedIn(update),
  [`${LEND}addStill`]: signedIn(giveBack),

  [`${LEND}confirmLend`]: operation('审核', ({ company, user }, bill) => {
    if (bill.billStatus !== 'A') throw new Refusal(`单据${statusText(bill)}，不能审核`)
    moveOn(company, [bill], 'B', reviewedBy(user))
  }),
  [`${LEND}cancelLend`]: operation('作废', ({ company }, bill) => callOff(company, bill)),
  [`${LEND}redLend`]: operation(
    '红冲',
    ({ company }, bill) => {
      // Each return or order has to be undone first; otherwise it would refer to a lend bill that
      // has been struck.
      if (bill.lend.returns.some((back) => !isUndone(back))) throw new Refusal('已有还货，请先红冲还货单')
      strike(company, [bill])
    },
    'isAllowRed',
  ),
  [`${LEND}terminationLend`]: operation('终止还货', (_, bill) => {
    // Checked before the mark is set, so a refusal leaves the bill as it was.
    checkOwed(bill)
    bill.lend.isEnded = true
  }),
  [`${LEND}redStill`]: signedIn((call) => {
    // Not built with operation, which accepts lend bills only. The right is the one for striking a
    // lend bill.
    const { company } = call
    checkRight(call, [MENU], '红冲', 'isAllowRed')
    const bill = billOf(call)
    if (bill.billType !== 'JRD') throw new Refusal('单据类型不正确')
    // Strikes whatever struckWith names for this return, not simply the bill itself.
    strike(company, struckWith(company, bill))
  }),
} satisfies Area
