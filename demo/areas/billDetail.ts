import type { Company } from '../company.ts'
import { isBooked, isUndone, kindOf, SALES_ORDERS } from '../company/billKinds.ts'
import { involvedIn } from '../company/billsMatching.ts'
import { headOf, houseOf, LINE_TYPES, meetOf, nameOf, priceRatioOf } from '../company/billTexts.ts'
import { isCleared, type Bill, type BillLine, type Posting } from '../company/book.ts'
import { ACCOUNTS } from '../company/book.ts'
import { causeIDOf } from '../company/causes.ts'
import { usualPrices } from '../company/goodsFile.ts'
import { matchLines } from '../company/lineMatching.ts'
import { seesMenu } from '../company/menus.ts'
import { money, sum } from '../company/money.ts'
import { setsIn } from '../company/plans.ts'
import { findsOwnBills } from '../company/settings.ts'
import { countedLines, resultCounts } from '../company/stocktaking.ts'
import { transferPrices } from '../company/transferPrices.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

/** The goods of a line in its three units, each with a price. */
function units({ goods, prices = goods, salUnitQty, midUnitQty, invUnitQty }: BillLine) {
  return [
    { name: goods.salUnitName, qty: salUnitQty, price: prices.salUnitPrice },
    { name: goods.midUnitName, qty: midUnitQty, price: prices.midUnitPrice },
    { name: goods.invUnitName, qty: invUnitQty, price: prices.invUnitPrice },
  ].filter(({ qty }) => qty)
}
const qtyStr = (line: BillLine) =>
  units(line)
    .map(({ qty, name }) => qty + name)
    .join('')

export function lineOf(line: BillLine) {
  const { goods, prices = goods, isLargess, salUnitQty, midUnitQty, invUnitQty } = line
  const { costPrice: _, ...shown } = goods
  const { salUnitPrice, midUnitPrice, invUnitPrice } = prices
  const meet = meetOf(line)
  return {
    ...shown,
    ...{ salUnitQty, midUnitQty, invUnitQty, salUnitPrice, midUnitPrice, invUnitPrice },
    qtyStr: qtyStr(line),
    priceStr: units(line)
      .map(({ price, name }) => `${price}/${name}`)
      .join(' '),
    amt: line.totalAmt,
    totalAmt: line.totalAmt,
    isLargess,
    isLargessFormat: LINE_TYPES[isLargess] ?? '',
    saleTypeStr: isLargess === 'L' ? '赠' : '',
    priceRatio: priceRatioOf(isLargess),
    flavorID: goods.moreCodeList.find(({ flavorDesc }) => flavorDesc === line.flavorDesc)?.flavorID ?? '',
    flavorDesc: line.flavorDesc ?? '',
    causeID: causeIDOf(line.causeDesc),
    causeDesc: line.causeDesc ?? '',
    productionDate: line.productionDate ?? '',
    // Of an exchange what goes out has one date, and what comes back another.
    saleProductionDate: line.productionDate ?? '',
    returnProductionDate: line.returnProductionDate ?? '',
    batchName: line.batchName ?? '',
    remark: line.remark ?? '',
    ...(line.cashBillId && { cashBillId: line.cashBillId, cashBillNo: line.cashBillId }),
    ...(meet && { salOrderMeetID: meet.salOrderMeetID, salOrderMeetName: meet.salOrderMeetName }),
  }
}

/** How much more than at his own prices a customer paid for a line. */
function surcharge(company: Company, bill: Bill, line: BillLine) {
  if (line.isLargess !== 'Z') return 0
  const usual = units({ ...line, prices: usualPrices(company, bill, line) })
  return money(line.totalAmt - sum(usual, ({ qty, price }) => qty * price))
}

/** What the customer got, in a line of his order. */
function deliveryOf(line: BillLine | undefined) {
  if (!line) return {}
  const { goods, prices = goods, salUnitQty, midUnitQty, invUnitQty, totalAmt } = line
  return {
    isShowConsignStr: 'Y',
    consignQtyStr: qtyStr(line),
    consignSalUnitQty: salUnitQty,
    consignMidUnitQty: midUnitQty,
    consignInvUnitQty: invUnitQty,
    consignSalUnitPrice: prices.salUnitPrice,
    consignMidUnitPrice: prices.midUnitPrice,
    consignInvUnitPrice: prices.invUnitPrice,
    consignTotalAmt: totalAmt,
  }
}

const nameOfAccount = (id: string) => ACCOUNTS.find(({ value }) => value === id)?.text ?? ''

/** Where its money went, in words; below 0 it was paid out. */
export const accountsText = ({ postings }: Bill) =>
  postings
    .filter(({ field }) => field === 'payAmt')
    .map(({ id, amount }) => `${nameOfAccount(id)}￥${amount}`)
    .join(' ')

/** How a bill was paid, and what was collected on it since. */
export function paymentOf(company: Company, bill: Bill) {
  const nameOfBrand = (id: string) => company.financialBrands.find(({ value }) => value === id)?.text ?? ''
  const rows = <T>(field: Posting['field'], row: (id: string, amount: number) => T) =>
    bill.postings
      .filter((posting) => posting.field === field)
      .map(({ id, amount }) => row(id, Math.abs(amount)))
  const collections = isCleared(bill) ? company.book.billsWith(bill.customerID!) : []
  return {
    payList: rows('payAmt', (accountID, payAmt) => ({
      accountID,
      accountName: nameOfAccount(accountID),
      payAmt,
    })),
    arrearAmtList: rows('arrearAmt', (id, arrearStrikAmt) => ({
      financialBrandName: nameOfBrand(id),
      arrearStrikAmt,
    })),
    prePayAmtList: rows('prePayAmt', (id, prePayStrikAmt) => ({
      financialBrandName: nameOfBrand(id),
      prePayStrikAmt,
    })),
    strikeDetailList: collections.flatMap((collection) =>
      collection.clearings
        .filter((clearing) => clearing.bill === bill)
        .map(({ amount, brandID }) => ({
          billNo: collection.billNo,
          salesmanName: nameOf(company, collection.userID),
          strikAmt: amount,
          billDate: collection.date,
          financialBrandDTOS: [{ financialBrandName: nameOfBrand(brandID), strikAmt: amount }],
        })),
    ),
  }
}

/** Who approved it: the office, where the books don't say. */
export function reviewerOf({ staff }: Company, bill: Bill): string | undefined {
  const office = staff.filter(({ userTypeCode }) => userTypeCode === '006')
  const isReviewed = isBooked(bill) && bill.billStatus !== 'A'
  return bill.reviewerID ?? (isReviewed ? office[Number(bill.billNo.at(-1)) % office.length]!.id : undefined)
}
function reviewOf(company: Company, bill: Bill) {
  const reviewer = reviewerOf(company, bill)
  return {
    recordedUserName: nameOf(company, reviewer),
    recordedDateTime: reviewer ? (bill.reviewTime ?? `${bill.date} ${bill.time}`) : '',
  }
}

/** "M" to a vehicle, "N" back from one, or what else the goods were moved for. */
export function moveWay(company: Company, { outWarehouseID, inWarehouseID, movedFor }: Bill): string {
  if (movedFor) return movedFor
  const isVehicle = (id?: string) => houseOf(company, id)?.warehouseType === 'C'
  const [from, to] = [isVehicle(outWarehouseID), isVehicle(inWarehouseID)]
  return from === to ? '' : to ? 'M' : 'N'
}

function linesOf(company: Company, bill: Bill, filterInvItem: unknown) {
  const isOrder = !!kindOf(bill).done
  // Who picks an order can leave out what isn't there.
  const isShown = ({ goods }: BillLine) =>
    !isOrder || filterInvItem !== 'Y' || company.stock.qtyOf(bill.outWarehouseID!, goods) > 0
  const countOf = bill.billType === 'PKD' && countedLines(company, bill)
  const delivered = company.book.deliveredBy(bill).flatMap(({ lines }) => lines)
  const { found, added } = matchLines(bill.lines, delivered)
  const shown = bill.lines.filter(isShown).map((line) => ({
    ...lineOf(line),
    diffPrice: surcharge(company, bill, line),
    ...(bill.billType === 'DBD' && transferPrices(line.goods)),
    ...deliveryOf(found.get(line)),
    ...(countOf && countOf(line)),
  }))
  // Other orders are copied line by line as they are shown here, and tell no amount of their delivery.
  return bill.billType === 'XSY' ? [...shown, ...added.map(addedLine)] : shown
}

const NONE = { salUnitQty: 0, midUnitQty: 0, invUnitQty: 0, totalAmt: 0 }
/** What a driver gave the customer besides: nobody had ordered it. */
const addedLine = (line: BillLine) => ({ ...lineOf({ ...line, ...NONE }), ...deliveryOf(line) })

/** What a customer got of his order, and how he paid for it. */
function consignedOf(company: Company, delivery: Bill) {
  const { totalAmt, billQtyFormat, ...head } = headOf(company, delivery)
  const { discountAmt, payAmt, arrearAmt, arrearBalance, prePayAmt } = head
  return {
    ...{ consignAmt: totalAmt, consignQtyFormat: billQtyFormat },
    ...{ discountAmt, payAmt, arrearAmt, arrearBalance, prePayAmt },
  }
}

function detailOf(call: UserCall, bill: Bill) {
  const { company, user, origin, body } = call
  const { coverNo = '', delivery, pictures } = bill
  const head = headOf(company, bill)
  const meet = meetOf(bill.lines[0])
  return {
    ...head,
    settlementCustomerName: head.customerName,
    ...reviewOf(company, bill),
    ...paymentOf(company, delivery ?? bill),
    // Whoever copies it takes its place.
    ...{ currentWarehouseID: head.warehouseID, currentWarehouseName: head.warehouseName },
    // These orders leave from where they were packed: a driver who changes one sees what lies there.
    ...((SALES_ORDERS as readonly string[]).includes(bill.billType) && {
      vehicleID: head.warehouseID,
      vehicleName: head.warehouseName,
    }),
    ...{ currentUserID: user.id, currentUserName: user.userName },
    file: pictures.map((path) => ({ picUrl: path.startsWith('/') ? origin + path : path })),
    isOrderMove: bill.billType === 'DBD' ? moveWay(company, bill) : '',
    vehicleNo: coverNo.startsWith('CXD') ? coverNo : '',
    synthesizeBillNo: coverNo.startsWith('ZHD') ? coverNo : '',
    salOrderMeetID: meet?.salOrderMeetID ?? '',
    salOrderMeetName: meet?.salOrderMeetName ?? '',
    ...(delivery && consignedOf(company, delivery)),
    ...(bill.billType === 'PKD' && resultCounts(company, bill)),
    detailList: linesOf(company, bill, body.filterInvItem),
    materialDetail: company.materials.broughtBy(bill),
  }
}

/** What each part of a composite bill is called, and the warehouses that it names. */
const PARTS = [
  { type: 'XSD', name: '销售', house: 'sale', field: 'outWarehouseID' },
  { type: 'XST', name: '退货', house: 'return', field: 'inWarehouseID' },
  { type: 'CHD', name: '换货', house: 'exchange', field: 'outWarehouseID' },
  { type: 'CHD', name: '换货', house: 'exchangeIn', field: 'inWarehouseID' },
  { type: 'HHD', name: '还货', house: 'orderMeetBack', field: 'outWarehouseID' },
] as const

/** The goods of a promotion stand together, with the quantities of all its sets. */
const inSets = ({ plans, today }: Company, lines: readonly BillLine[]) => [
  ...lines.filter(({ plan }) => !plan).map(lineOf),
  ...setsIn(plans, lines, today).map(({ shown, goods }) => ({ ...shown, itemList: goods.map(lineOf) })),
]

/** A composite bill has parts in place of lines. */
function compositeOf({ company }: UserCall, composite: Bill, bills: readonly Bill[]) {
  const houses = PARTS.flatMap(({ type, house, field }) => {
    const part = bills.find(({ billType }) => billType === type)
    const warehouse = part && houseOf(company, part[field])
    return [
      [`${house}WarehouseID`, warehouse?.warehouseID ?? ''],
      [`${house}WarehouseName`, warehouse?.warehouseName ?? ''],
      [`${house}IsOverOut`, warehouse?.isOverOut ?? ''],
      [`${house}IsOverInv`, warehouse?.isOverInv ?? ''],
    ]
  })
  return {
    ...headOf(company, composite),
    ...Object.fromEntries(houses),
    detailList: bills.map((bill) => {
      const { billNo, billType, billStatus, billStatusStr, totalAmt } = headOf(company, bill)
      return {
        ...{ billNo, billType, billStatus, billStatusStr },
        typeName: PARTS.find(({ type }) => type === billType)?.name,
        sumTotalAmt: totalAmt,
        itemNumber: new Set(bill.lines.map(({ goods }) => goods)).size,
        itemList: inSets(company, bill.lines),
      }
    }),
  }
}

/** The menus that list bills of a type for whoever works with them; in 历史单据 (29) staff may be kept to their own. */
function menusListing({ billType, customerID, arrearAmt }: Bill): number[] {
  const { goods, done } = kindOf({ billType })
  return [
    ...(done ? [30, 50, 85, 87, 89, 91, 92] : []),
    // By what moved the stock, what was bought, and what changed a balance.
    ...(goods ? [33, 35, 53] : []),
    ...(billType === 'CGD' || billType === 'CGT' ? [32] : []),
    ...(customerID ? [41] : []),
    // What is still to be collected.
    ...(arrearAmt > 0 ? [14, 64] : []),
  ]
}

/** The saved bill that is meant; its type is named as well, but not for one of the online shop. */
export function askedBill(call: UserCall): Bill {
  const { company, user, body } = call
  const bill = company.book.billWith(body.billNo)
  if (!bill || (body.billType && body.billType !== bill.billType)) throw new Refusal('单据不存在')
  const isOffered = involvedIn(bill).includes(user.id) || seesMenu(user.userTypeCode, menusListing(bill))
  if (findsOwnBills(call) && !isOffered) throw new Refusal('您只能查看自己的单据')
  return bill
}

const detail = signedIn((call) => {
  const bill = askedBill(call)
  return bill.bills ? compositeOf(call, bill, bill.bills) : detailOf(call, bill)
})

/** What can be added to a bill at any time. */
const adding = (add: (bill: Bill, body: UserCall['body']) => void) =>
  signedIn((call) => {
    const bill = askedBill(call)
    if (isUndone(bill)) throw new Refusal('单据已作废或红冲，不能追加')
    add(bill, call.body)
  })

export default {
  [`${BUSINESS}billdetail/selectBillDetail.html`]: detail,
  [`${BUSINESS}single/mall/billdetail/selectBillDetail.html`]: detail,

  [`${BUSINESS}billdetail/updateBillRemark.html`]: adding((bill, { remark }) => {
    if (!String(remark ?? '').trim()) throw new Refusal('请输入备注')
    bill.remark = [bill.remark, String(remark).trim()].filter(Boolean).join('；')
  }),
  [`${BUSINESS}billdetail/updateAccessory.html`]: adding((bill, { accessoryList }) => {
    if (!Array.isArray(accessoryList) || !accessoryList.length) throw new Refusal('请选择附件')
    bill.pictures = [...bill.pictures, ...accessoryList.map(String)]
  }),
} satisfies Area
