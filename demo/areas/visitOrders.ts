/*
 * Answers the requests about two kinds of order, FX and DH: finding goods and prices, saving,
 * showing one order in full and stepping it back through its statuses. For the full view `detail`
 * splits the lines into groups, `groupLines` gathers promotion goods into sets, and `orderedLine`
 * adds to each line what was issued and signed for. Stepping back goes through `stepBack`, whose
 * checks come before any change and whose changes have a fixed order. Searching, saving and stock
 * keeping are left to the imported modules.
 */
import { headOf, meetOf } from '../company/billTexts.ts'
import { openAmt, type Bill, type BillLine, type BillStatus } from '../company/book.ts'
import { findGoods } from '../company/entryGoods.ts'
import { qtyText } from '../company/goods.ts'
import { pricesFor } from '../company/goodsFile.ts'
import { hasLent } from '../company/lending.ts'
import { matchLines } from '../company/lineMatching.ts'
import { materialRules } from '../company/materials.ts'
import { checkRight, ORDER_MENUS } from '../company/menus.ts'
import { money, sum } from '../company/money.ts'
import { setsIn } from '../company/plans.ts'
import { moveOn } from '../company/posting.ts'
import { deliveryOf, signedAmt, signedBills, takeBack } from '../company/signing.ts'
import { hasOwedGoods, saveOrder } from '../company/visitOrders.ts'
import { idsIn, pageOf } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'
import { askedBill, lineOf, paymentOf } from './billDetail.ts'
import { orderOf } from './bills.ts'
import { findRedemptions, REDEMPTIONS } from './materials.ts'
import { goodsCategories, promotions } from './saleEntry.ts'
import { findPlans } from './saleGoods.ts'

const ORDERS = `${BUSINESS}mobileSalOrderPromotion/`

/**
 * The order of the keys is the order of the groups in `detail`.
 */
const GROUPS = { XS: '销售', XT: '退货', XH: '换货', DH: '订还货' }
/**
 * Only FX bills are split by part, and a line without one counts as 'XS'. On any other bill all
 * lines belong to 'DH'.
 */
const partOf = ({ billType }: Bill, line: BillLine) => (billType === 'FX' ? (line.part ?? 'XS') : 'DH')

/** What the customer has signed for of each ordered line: nothing, when he refused it. */
function signedOf(company: UserCall['company'], bill: Bill) {
  // Before status 'E' the lines get no signing fields at all, rather than zeros.
  if (bill.billStatus !== 'E') return () => ({})
  const signed = signedBills(company, bill).flatMap(({ lines }) => lines)
  // Matching is done once for the whole bill. The result is looked up by the line object itself,
  // so callers must pass the bill's own lines and not copies.
  const { found } = matchLines(bill.lines, signed)
  return (line: BillLine) => {
    const taken = found.get(line)
    // An ordered line without a signed one gets quantity '0', an empty price and amount 0.
    const { qtyStr = '0', priceStr = '', totalAmt = 0 } = taken ? lineOf(taken) : {}
    return { signQtyStr: qtyStr, signPriceStr: priceStr, signTotalAmt: totalAmt }
  }
}

/** A line of an order with what has left the warehouse for it. */
function orderedLine(company: UserCall['company'], bill: Bill) {
  const { stock, warehouseBills } = company
  // This and the matching of signed lines are done once per bill; the returned function is then
  // cheap to run for each line.
  const vehicle = warehouseBills.of(bill)?.vehicleID
  const signed = signedOf(company, bill)
  return (line: BillLine) => {
    const { goods } = line
    const { salUnitQty, midUnitQty, invUnitQty } = warehouseBills.issuedOf(bill, line)
    // Once a vehicle is named for the order, stock is read from the vehicle, and before that from
    // the warehouse that the order names.
    const availableQty = stock.qtyOf(vehicle ?? bill.outWarehouseID!, goods)
    const shown = lineOf(line)
    return {
      ...shown,
      ...signed(line),
      billPromotionType: partOf(bill, line),
      billPromotionTypeStr: GROUPS[partOf(bill, line)],
      orderItemType: meetOf(line)?.orderItemType,
      billQtyStr: shown.qtyStr,
      outWarehouseSalQty: salUnitQty,
      outWarehouseMidQty: midUnitQty,
      outWarehouseInvQty: invUnitQty,
      availableQty,
      availableQtyFormat: qtyText(goods, availableQty),
      materialDetail: materialRules(goods),
    }
  }
}

/** The goods of a promotion stand in one line with its price and its sets. */
function groupLines(company: UserCall['company'], bill: Bill, lines: readonly BillLine[]) {
  const { plans, today } = company
  const shownOf = orderedLine(company, bill)
  // The number of sets issued is read from the first line of a set and stands for the whole set.
  // This needs at least one line in each set, and a `plan` in what was issued for it.
  const sets = setsIn(plans, lines, today).map(({ shown, goods }) => ({
    ...shown,
    outGroupCount: company.warehouseBills.issuedOf(bill, goods[0]!).plan!.sets,
    detail: goods.map(shownOf),
  }))
  // Lines with a plan appear only inside their set, so none is shown twice. Plain lines come
  // first.
  return [...lines.filter(({ plan }) => !plan).map(shownOf), ...sets]
}

function detail(call: UserCall) {
  const { company, origin } = call
  const bill = askedBill(call)
  const head = headOf(company, bill)
  const { delivery, lines } = bill
  const house = company.warehouses.find(({ warehouseID }) => warehouseID === bill.outWarehouseID)
  const { arrearAmt, prePayAmt } = company.book.balanceOf(bill.customerID!)
  // Later fields win over earlier ones of the same name, so the spread of `delivery` must stay
  // behind the head. It is there only while the bill has a delivery, which `stepBack` clears
  // again. Paid, owed and prepaid amounts lose their sign there. Picture paths that start with '/'
  // get the origin put before them; others go out unchanged.
  return {
    id: bill.billNo,
    ...head,
    ...orderOf(call, bill),
    ...deliveryOf(company, bill),
    vehicleIsOverOut: 'N',
    customerArrearBalance: arrearAmt,
    customerPrePayAmt: prePayAmt,
    warehouseIsOverOut: house?.isOverOut ?? '',
    warehouseIsOverInv: house?.isOverInv ?? '',
    createTime: head.entryDateTime,
    annexDetail: bill.pictures.map((path) => ({ picUrl: path.startsWith('/') ? origin + path : path })),
    paymentTypeDesc: bill.paymentType ?? '',
    isSyncWms: bill.isSynced ? 'Y' : 'N',
    shopSalesBillNo: bill.visitNo ?? '',
    ...(delivery && {
      signTime: `${delivery.date} ${delivery.time}`,
      signTotalAmt: signedAmt(company, bill),
      payAmt: Math.abs(delivery.payAmt),
      arrearAmt: Math.abs(delivery.arrearAmt),
      prePayAmt: Math.abs(delivery.prePayAmt),
      discountAmt: delivery.discountAmt,
      arrearbalance: openAmt(delivery),
      strikeDetailList: paymentOf(company, delivery).strikeDetailList,
    }),
    itemDetail: Object.entries(GROUPS).flatMap(([billPromotionType, billPromotionTypeStr]) => {
      // Groups without lines are left out. `itemNumber` counts different goods, so three lines of
      // two goods give 2, while the sum takes in all three.
      const mine = lines.filter((line) => partOf(bill, line) === billPromotionType)
      if (!mine.length) return []
      return {
        billPromotionType,
        billPromotionTypeStr,
        itemNumber: new Set(mine.map(({ goods }) => goods)).size,
        sumTotalAmt: sum(mine, ({ totalAmt }) => totalAmt),
        itemDetail: groupLines(company, bill, mine),
      }
    }),
  }
}

/**
 * Makes the handler for one step back. The button's text serves both as the right to check and as
 * the word in the refusal.
 */
function stepBack(button: string, from: BillStatus, to: BillStatus) {
  return signedIn((call) => {
    const { company, body } = call
    checkRight(call, ORDER_MENUS, button)
    // Takes a list of numbers or a single one. Each is looked up through a body that holds nothing
    // but that number.
    const bills = (body.billNos ?? [body.billNo]).map((billNo: string) =>
      askedBill({ ...call, body: { billNo } }),
    ) as Bill[]
    // One bill in another status refuses the whole batch before anything has changed.
    const late = bills.find(({ billStatus }) => billStatus !== from)
    if (late) throw new Refusal(`单据${headOf(company, late).billStatusStr}，不能${button}`)
    // Comes before the first change, so a refusal here leaves all the bills untouched.
    company.warehouseBills.checkReturn(bills)
    // Goes before `moveOn`, which removes the delivery and the sign state; at this point the bills
    // still have them.
    takeBack(company, bills)
    company.warehouseBills.stepBack(bills, to)
    moveOn(company, bills, to, { delivery: undefined, signState: undefined })
  })
}

const sync = (isSynced: boolean) =>
  signedIn((call) => {
    // The numbers come in the body or, failing that, in the query. The flag set here is what
    // `detail` shows as `isSyncWms`.
    for (const billNo of idsIn(call.body.billNos ?? call.query.billNos))
      askedBill({ ...call, body: { billNo } }).isSynced = isSynced
  })

const save = (billType: 'FX' | 'DH', isEdit: boolean) => signedIn((call) => saveOrder(call, billType, isEdit))

/** Orders that salesmen take on their visits, and orders of goods owed from order meetings. */
export default {
  [`${ORDERS}selectItemTypeList`]: signedIn((call) =>
    goodsCategories(call.company, call.body.billType === 'XS' ? [promotions(call.company), REDEMPTIONS] : []),
  ),
  [`${ORDERS}selectItemList`]: signedIn((call) => {
    const { body } = call
    // The redemption category has a finder of its own. For the rest, 'XT' searches as a return and
    // every other type as a sale.
    if (body.firstValue === REDEMPTIONS.value) return findRedemptions(call)
    return findGoods({ ...call, body: { ...body, billType: body.billType === 'XT' ? 'XST' : 'XSD' } })
  }),
  [`${ORDERS}selectPromotionItemListAPP`]: signedIn((call) =>
    findPlans(call, ({ planID }) => !call.body.planID || planID === call.body.planID),
  ),

  [`${ORDERS}saveOrderPromotion`]: save('FX', false),
  [`${ORDERS}updateOrderPromotion`]: save('FX', true),
  [`${ORDERS}saveSalOrderMeetBackRecorded`]: save('DH', false),
  [`${ORDERS}updateSalOrderMeetBackRecorded`]: save('DH', true),

  [`${ORDERS}selectBillDetail`]: signedIn(detail),
  [`${ORDERS}updateBatchReverseCheck`]: stepBack('撤销审核', 'B', 'A'),
  [`${ORDERS}updateBatchRevocationOutWarehouse`]: stepBack('撤销出库', 'C', 'B'),
  [`${ORDERS}revocationLoad`]: stepBack('撤销装车', 'D', 'C'),
  [`${ORDERS}updateBatchRevocationSign`]: stepBack('撤销签收', 'E', 'D'),
  [`${BUSINESS}wmsapi/addVisitSaleSyncListForApp`]: sync(true),
  [`${BUSINESS}wmsapi/orderCancelBatch`]: sync(false),

  [`${ORDERS}selectVisitSalPrice`]: signedIn(({ company, body }) => {
    const goods = company.goodsWith(body.itemID)
    // The lowest and the online price are taken from this standard price and not from the
    // customer's own: at 100 they are 85 and 98. Only the class price depends on the customer.
    const { salUnitPrice, salUnitName } = goods
    const text = (price: number) => `${money(price)}元/${salUnitName}`
    const own = pricesFor(company, body.customerID, goods)
    return {
      ...{ classPriceStr: '客户类别价', classPrice: text(own.salUnitPrice) },
      ...{ standardPriceStr: '标准价', standardPrice: text(salUnitPrice) },
      ...{ minPriceStr: '最低售价', minPrice: text(salUnitPrice * 0.85) },
      ...{ onlineClassPriceStr: '商城价', onlineClassPrice: text(salUnitPrice * 0.98) },
    }
  }),
  [`${ORDERS}selectVisitSalReceipt`]: signedIn((call) => {
    const { company, body } = call
    // Gives one record per line, not per order, so goods that stand twice on an order appear
    // twice. The filters run before the page is cut.
    const ordered = company.book
      .billsWith(String(body.customerID))
      .filter(({ billType }) => billType === 'FX' || billType === 'DH')
      .flatMap((bill) =>
        bill.lines
          .filter(({ goods }) => goods.itemID === String(body.itemID))
          .map((line) => ({
            ...lineOf(line),
            billPromotionType: partOf(bill, line),
            billDate: bill.date,
            salesmanName: headOf(company, bill).salesmanName,
          })),
      )
    return { records: pageOf(ordered, body) }
  }),

  [`${BUSINESS}mobileDropDownList/selectInvWareHouseById/*`]: signedIn(({ company, path }) => {
    // The ID is the last part of the path, where the route has its `*`.
    const id = path.split('/').at(-1)
    const house = company.warehouses.find(({ warehouseID }) => warehouseID === id)
    if (!house) throw new Refusal('仓库不存在')
    return { isOverInv: house.isOverInv, isOverOut: house.isOverOut }
  }),
  [`${BUSINESS}payment/selectPaymentTypePage`]: signedIn(() => ({
    records: ['现结', '周结', '月结'].map((paymentDesc, at) => ({ id: String(at + 1), paymentDesc })),
  })),
  [`${BUSINESS}moblieReturnOrder/selectReturnOrderType`]: signedIn(({ company, body }) => ({
    orDocument: hasOwedGoods(company, String(body.customerID)) ? 'Y' : 'N',
    brDocument: hasLent(company, String(body.customerID)) ? 'Y' : 'N',
    pdDocument: company.agreements.where(({ customerID }) => customerID === String(body.customerID)).length
      ? 'Y'
      : 'N',
  })),
} satisfies Area
