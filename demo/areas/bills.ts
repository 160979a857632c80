import type { Company } from '../company.ts'
import { isUndone, isVoid, kindOf, standing, type BillType } from '../company/billKinds.ts'
import { billsMatching, linesOf, type BillQuery } from '../company/billsMatching.ts'
import { countText, headOf, houseOf, meetOf } from '../company/billTexts.ts'
import type { Bill, BillStatus } from '../company/book.ts'
import { usualPrices } from '../company/goodsFile.ts'
import { money, sum } from '../company/money.ts'
import { findsOwnBills } from '../company/settings.ts'
import { signedAmt } from '../company/signing.ts'
import { unitOf } from '../company/units.ts'
import { idsIn, pageOf, type Choice } from '../lists.ts'
import { BUSINESS, signedIn, type Area, type UserCall } from '../route.ts'
import { idOf } from './lending.ts'

/** The tabs under which bills are found, and how each can be narrowed. */
const FAMILIES: Record<string, { types: readonly BillType[]; parts?: readonly Choice[] }> = {
  CXD: { types: ['CXD'] },
  XSD: {
    types: ['XSD', 'HHD', 'JRD'],
    parts: [
      { value: 'XSD', text: '销售单' },
      { value: 'HHD', text: '还货单' },
      { value: 'JRD', text: '借还货单' },
    ],
  },
  XST: {
    types: ['XST', 'CHD'],
    parts: [
      { value: 'XST', text: '退货单' },
      { value: 'CHD', text: '换货单' },
    ],
  },
  DHD: { types: ['DHD'] },
  SKD: {
    types: ['SKD', 'SKJ'],
    parts: [
      { value: 'SKD_A', text: '收预收' },
      { value: 'SKD_B', text: '收欠款' },
    ],
  },
  FYD: {
    types: ['FYD', 'FHD', 'FOD'],
    parts: [
      { value: 'FYD_A', text: '门店费用' },
      { value: 'FYD_B', text: '其他费用' },
      { value: 'FHD', text: '协议兑付单' },
      { value: 'FOD', text: '协议兑付订单' },
    ],
  },
  XSY: {
    types: ['XSY', 'HDD', 'JOD'],
    parts: [
      { value: 'XSY', text: '销售订单' },
      { value: 'HDD', text: '还货订单' },
      { value: 'JOD', text: '借还货订单' },
    ],
  },
  XTY: {
    types: ['XTY', 'CHDD'],
    parts: [
      { value: 'XTY', text: '退货订单' },
      { value: 'CHDD', text: '换货订单' },
    ],
  },
  DBD: { types: ['DBD'] },
  PKD: { types: ['PKD'] },
  WLHS: { types: ['WLHS'] },
  WLTF: { types: ['WLTF'] },
  ZHD: { types: ['ZHD'] },
  FX: {
    types: ['FX', 'DH'],
    parts: [
      { value: 'FX', text: '访销单' },
      { value: 'DH', text: '还货订单' },
    ],
  },
}

function partOf({ billType, payType = '' }: Bill): string {
  if (billType === 'FYD') return payType <= 'C' ? 'FYD_A' : 'FYD_B'
  return billType === 'SKD' || billType === 'SKJ' ? `SKD_${payType}` : billType
}

/**
 * On the tab of the fees redemptions are asked for by the letters of a fee, which stand for other words. One that is
 * approved has been paid, too.
 */
const FEE_LETTERS: Partial<Record<BillType, Partial<Record<BillStatus, string>>>> = {
  FHD: { B: 'BC', C: 'D', D: 'E' },
  FOD: { B: 'A', D: 'E' },
}
/** Whether a bill is listed when its tab is asked for this state. */
export const isListedAs = ({ billType, billStatus }: Bill, letter: string) =>
  (FEE_LETTERS[billType]?.[billStatus] ?? billStatus).includes(letter)

/** Composite bills of materials alone stand under the tabs of these. */
const isEmptyCover = ({ billType, bills }: Bill) => billType === 'ZHD' && !bills?.length

/** "D" are debts that the customer has confirmed; nobody is asked to. */
const DEBTS: Record<string, string> = { A: 'none', B: 'paid', C: 'open', D: 'confirmed' }

/** What a visit-sale order holds: "A" sales, "B" returns, "C" exchanges. */
const LETTERS = { XS: 'A', XT: 'B', XH: 'C' } as const
const partsIn = ({ lines }: Bill) => [...new Set(lines.map(({ part = 'XS' }) => LETTERS[part]))].sort()

/** Beside its parts how it sells: "S" above and "J" below the customer's price, "L" gifts. */
function saleKinds(company: Company, bill: Bill): string[] {
  const kinds = bill.lines
    .filter(({ part = 'XS' }) => part === 'XS')
    .map((line) => {
      // At a special price, which has the same letter, they are sold like others.
      if (line.isLargess !== 'Z' && line.isLargess !== 'S') return line.isLargess
      const usual = usualPrices(company, bill, line).salUnitPrice
      const more = (line.prices?.salUnitPrice ?? usual) - usual
      return more > 0 ? 'S' : more < 0 ? 'J' : ''
    })
  return [...partsIn(bill), ...new Set(kinds.filter(Boolean))]
}
/** The filter has letters of its own for them. */
const KIND_FILTER: Record<string, string> = { E: 'S', F: 'J', G: 'L', H: 'F' }

const signStatus = ({ signState, billStatus }: Bill) => (billStatus === 'E' ? (signState ?? 'A') : '')
const SIGNED: Record<string, string> = { A: '全量签收', B: '部分签收', C: '拒收' }

/** What is asked of bills under every tab. */
function commonQuery(call: UserCall): BillQuery {
  const { company, user, body } = call
  return {
    from: body.beginDate || undefined,
    to: body.endDate || undefined,
    customers: idsIn(body.customerID),
    payers: idsIn(body.customerID).map((id) => unitOf(company, id).settlementCustomerId),
    users: [...idsIn(body.salesmanID), ...idsIn(body.handleID)],
    makers: [...idsIn(body.createUserID), ...idsIn(body.entryUserID)],
    deliverers: idsIn(body.deliverUserID),
    involved: findsOwnBills(call) ? [user.id] : [],
    houses: idsIn(body.warehouseID),
    goods: idsIn(body.itemID),
    billNo: body.billNoNew,
    remark: body.remark,
    visitNo: body.billNo,
    isPrinted: body.isPrintEd ? body.isPrintEd === 'Y' : undefined,
  }
}

/** And under the one that is open. */
function ownQuery({ company, body }: UserCall): BillQuery {
  const parts = idsIn(body.billTypeSelect)
  const signed = idsIn(body.signOrderStatus)
  const vehicles = idsIn(body.vehicleID).map((id) => houseOf(company, id)?.salesmanID)
  const contents = idsIn(body.promotionTypeNew)
  const kinds = idsIn(body.promotionType).map((letter) => KIND_FILTER[letter]!)
  const states = idsIn(body.billStatus)
  return {
    types: familyOf(body.billType)?.types ?? [],
    out: idsIn(body.outWarehouseID),
    into: idsIn(body.inWarehouseID),
    debt: idsIn(body.cleanSearchType).map((letter) => DEBTS[letter]!),
    where: (bill) =>
      !isEmptyCover(bill) &&
      (!states.length || states.some((letter) => isListedAs(bill, letter))) &&
      (!parts.length || parts.includes(partOf(bill))) &&
      (!signed.length || signed.includes(signStatus(bill))) &&
      (!vehicles.length || vehicles.includes(bill.deliverUserID)) &&
      // "D" are those with several parts.
      (!contents.length || contents.includes(partsIn(bill).length > 1 ? 'D' : partsIn(bill)[0]!)) &&
      (!kinds.length || saleKinds(company, bill).some((kind) => kinds.includes(kind))),
  }
}

/** Collections from customers and from units that settle for several stand side by side. */
const familyOf = (code: unknown) => FAMILIES[code === 'SKJ' ? 'SKD' : String(code)]

const find = (call: UserCall): Bill[] =>
  familyOf(call.body.billType)
    ? billsMatching(call.company.book, { ...commonQuery(call), ...ownQuery(call) })
    : []

/** At first the app leaves out void bills, but not under these tabs. */
const WITH_VOID = new Set([FAMILIES.ZHD, FAMILIES.XSY, FAMILIES.XTY].flatMap((family) => family!.types))

/** How many bills each tab would show; the others as they are shown at first. */
function countByFamily(call: UserCall) {
  // A visit shows all that it has.
  const where = (bill: Bill) =>
    !isEmptyCover(bill) && (!!call.body.billNo || WITH_VOID.has(bill.billType) || !isVoid(bill))
  const all = billsMatching(call.company.book, { ...commonQuery(call), where })
  const counts = new Map<BillType, number>()
  for (const { billType } of all) counts.set(billType, (counts.get(billType) ?? 0) + 1)
  const { billType } = call.body
  return {
    ...Object.fromEntries(
      Object.entries(FAMILIES).map(([code, { types }]) => [
        code,
        sum(types, (type) => counts.get(type) ?? 0),
      ]),
    ),
    ...(familyOf(billType) && { [billType]: find(call).length }),
  }
}

/** The parts of bills that were written as one, each with the fields of its amount or quantity and its state. */
const CELLS = [
  ['XSD', 'salTotalAmt', 'salBillStatus'],
  ['XST', 'salReturnTotalAmt', 'returnBillStatus'],
  ['HHD', 'salBackQtyFormat', 'backBillStatus'],
  ['CHD', 'salChangeQtyFormat', 'exchangeBillStatus'],
] as const

function cellsOf(call: UserCall, bills: readonly Bill[]) {
  const amountOf = (type: BillType) =>
    standing(bills).find(({ billType }) => billType === type)?.totalAmt ?? 0
  const cells = CELLS.flatMap(([type, value, state]) => {
    const part = bills.find(({ billType }) => billType === type)
    if (!part) return []
    const hasMoney = type === 'XSD' || type === 'XST'
    const { billStatus, billStatusStr } = headOf(call.company, part)
    return [
      [value, hasMoney ? part.totalAmt : countText(part.lines)],
      [state, billStatus],
      [`${state}Str`, billStatusStr],
    ]
  })
  return { ...Object.fromEntries(cells), totalAmt: Math.abs(money(amountOf('XSD') - amountOf('XST'))) }
}

export function orderOf(call: UserCall, bill: Bill) {
  const { billStatus, billStatusStr } = headOf(call.company, bill)
  const signOrderStatus = signStatus(bill)
  return {
    billOrderStatus: billStatus,
    billOrderStatusStr: billStatusStr,
    signOrderStatus,
    signOrderStatusStr: SIGNED[signOrderStatus] ?? '',
    isLargessList: saleKinds(call.company, bill),
  }
}

/** What decides which page opens for a bill, and what that page asks for. */
export const openedBy = (bill: Bill) => ({
  ...(bill.billType === 'SKJ' && { settlementCustomerBillNo: bill.billNo }),
  ...((bill.billType === 'JRD' || bill.billType === 'JOD') && { id: idOf(bill) }),
  ...(bill.billType === 'DHD' && { meetType: meetOf(bill.lines[0])?.orderItemType, orderMeetType: 'A' }),
})

/** A bill as a card shows it. */
function rowOf(call: UserCall) {
  return (bill: Bill) => {
    const { company } = call
    const { bills, delivery } = bill
    const head = headOf(company, bill)
    const materials = company.materials.facts.get(bill.billNo)
    return {
      ...head,
      ...(materials && { cashNun: sum(materials.lines, ({ invQty }) => invQty) }),
      ...(bills && {
        ...cellsOf(call, bills),
        warehouseName: headOf(company, bills[0] ?? bill).warehouseName,
      }),
      // The row of a run tells no number and type of its own.
      ...(bill.billType === 'CXD' && { vehicleNo: bill.billNo, billNo: undefined, billType: undefined }),
      ...openedBy(bill),
      ...((bill.billType === 'FX' || bill.billType === 'DH') && orderOf(call, bill)),
      ...(delivery && {
        signTime: `${delivery.date} ${delivery.time}`,
        signTotalAmt: signedAmt(company, bill),
        arrearAmt: delivery.arrearAmt,
      }),
    }
  }
}

/** Orders tell what goods are worth, also when nobody pays for them. What an agreement promises is a fee all the same. */
const isFreeOrder = (bill: Bill) => {
  const { becomes, isFree } = kindOf(bill)
  return !!becomes && !!isFree && becomes !== 'FHD'
}

const TAB_LISTS = { A: 'bill tabs of a visit', B: 'bill tabs', D: 'order tabs' }

export default {
  [`${BUSINESS}customervisit/selectBillTypeList.html`]: signedIn(() =>
    Object.fromEntries(
      Object.entries(FAMILIES).flatMap(([code, { parts }]) => (parts ? [[code, parts]] : [])),
    ),
  ),
  [`${BUSINESS}customervisit/selectHeadOrderReport.html`]: signedIn((call) =>
    pageOf(find(call), call.body).map(rowOf(call)),
  ),
  [`${BUSINESS}customervisit/selectHeadOrderCountReport.html`]: signedIn(countByFamily),
  [`${BUSINESS}customervisit/selectHeadOrderReportTotal.html`]: signedIn((call) => {
    const bills = find(call)
    const listed = new Set(bills)
    // What was undone is listed, but adds nothing; nor does an order beside the bill that it became.
    const valid = bills.filter((bill) => !isUndone(bill) && !(bill.delivery && listed.has(bill.delivery)))
    return {
      billNum: bills.length,
      totalAmt: sum(valid, (bill) => (isFreeOrder(bill) ? 0 : bill.totalAmt)),
      itemQtyFormat: countText(valid.flatMap(linesOf)),
    }
  }),
  [`${BUSINESS}customervisit/selectHeadOrderByVehicleNo.html`]: signedIn((call) => {
    const { book } = call.company
    const { vehicleNo } = call.body
    return (book.billWith(vehicleNo)?.bills ?? []).map(rowOf(call))
  }),

  // The order of the tabs, as the user saved it.
  [`${BUSINESS}mobile/bill/selectUserMenu.html`]: signedIn(({ user, body }) =>
    user.ownSettings.get(TAB_LISTS[body.type as 'A']),
  ),
  [`${BUSINESS}mobile/bill/insertUserMenu.html`]: signedIn(({ user, body }) => {
    user.ownSettings.set(TAB_LISTS[body.type as 'A'], body.menu)
  }),
} satisfies Area
