/*
 * Creates meetings, posts advance orders as 'DHD' bills and reports the goods still owed on them.
 * saveOrder checks the meeting, the lines and the sale before it calls postBills, so an order
 * refused there never reaches the book. The two reports only read: owedRows walks
 * company.orderMeets, moveRows the bills of the book. The meeting id that saveOrder puts on each
 * line is what moveRows later selects by.
 */
import { headOf } from '../company/billTexts.ts'
import { smallestUnits } from '../company/book.ts'
import { classicHead, classicLines, classicPayment } from '../company/classicBill.ts'
import { qtyText } from '../company/goods.ts'
import { addMeet, MEETS, owedAmount, owedMoves } from '../company/orderMeets.ts'
import { money, sum } from '../company/money.ts'
import { amountOf } from '../company/postedLines.ts'
import { postBills } from '../company/posting.ts'
import { checkForSale } from '../company/sales.ts'
import { among, pageOf, search } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

/** All goods that are still to come, by customer. */
function owedRows({ company, body }: UserCall) {
  const isFound = search(body.customerName)
  const [isMeet, isGoods, isBrand] = [among(body.salOrderMeetID), among(body.itemID), among(body.itemBrandID)]
  const [isCategory, isPart] = [among(body.brandID), among(body.itemTypeID)]
  const [isType, isArea] = [among(body.classifyID), among(body.domainID)]
  return [...company.orderMeets].flatMap(([customerID, meets]) => {
    const { customerName, customerTypeName, domainID } = company.customerWith(customerID)
    // A customer carries the name of his type while the filter is matched on ids; a name without a
    // match gives undefined here.
    const type = company.customerTypes.find(({ text }) => text === customerTypeName)?.value
    // The area is tested whole and without its last two characters: '0102' is offered as '0102'
    // and as '01', so a filter can name either.
    if (!isFound(customerName) || !isType(type) || !isArea(domainID, domainID.slice(0, -2))) return []
    return meets.flatMap(({ salOrderMeetID, salOrderMeetName, items }) =>
      items.flatMap((item) => {
        const { goods, qty, isLargess } = item
        // Goods are tied to category, part and brand by name, so the ids are looked up. The part
        // is sought among the children of its own category, as another category may use the same
        // name.
        const category = company.categories.find(({ text }) => text === goods.typeName)
        const part = category?.children.find(({ text }) => text === goods.smallTypeName)
        const brand = company.brands.find(({ text }) => text === goods.brandName)
        const isAsked =
          qty > 0 &&
          isMeet(salOrderMeetID) &&
          isGoods(goods.itemID) &&
          isBrand(brand?.value) &&
          isCategory(category?.value) &&
          isPart(part?.value)
        return isAsked
          ? {
              ...{ customerID, customerName, salOrderMeetID, salOrderMeetName, isLargess },
              ...{ itemID: goods.itemID, itemName: goods.itemName },
              onhandQtyStr: qtyText(goods, qty),
              onhandAmt: owedAmount([item]),
            }
          : []
      }),
    )
  })
}

/** What a customer orders and pays ahead. */
function saveOrder(call: UserCall) {
  const { company, body } = call
  const { salOrderMeetID } = body
  if (!MEETS.some((meet) => meet.salOrderMeetID === salOrderMeetID)) throw new Refusal('请选择订货会')
  const lines = classicLines(company, body.itemMasterInfo, '订货')
  if (!lines.length) throw new Refusal('请添加商品')
  checkForSale(company, body.customerID, [{ billType: 'DHD', lines }])
  const total = amountOf(lines)
  const payment = classicPayment(company, body, total)
  // The head and the payment are spread first, so the fields below them win. Lines worth 100 with
  // a discount of 5 are posted with a totalAmt of 95.
  const [bill] = postBills(company, [
    {
      ...classicHead(call),
      ...payment,
      billType: 'DHD',
      lines: lines.map((line) => ({ ...line, salOrderMeetID })),
      totalAmt: money(total - payment.discountAmt),
      visitNo: body.shopSalesBillNo || undefined,
    },
  ])
  return { billNo: bill!.billNo, billType: 'DHD' }
}

/**
 * Both ids are compared as strings, so a number in the request matches too. The lines of a row
 * share one itemID, which lets the goods of the first line word the summed quantity. A sign of -1
 * turns an amount of 40 into -40.
 */
const moveRows = ({ company, body }: UserCall) =>
  owedMoves(
    company.book,
    String(body.customerID),
    ({ goods, salOrderMeetID }) =>
      goods.itemID === String(body.itemID) && salOrderMeetID === String(body.salOrderMeetID),
  ).map(({ bill, lines, sign }) => {
    const { billTypeName, salesmanName, customerName } = headOf(company, bill)
    return {
      sourceBillNoID: bill.billNo,
      billType: bill.billType,
      billDateTime: `${bill.date} ${bill.time}`,
      ...{ billTypeName, salesmanName, customerName },
      sumDHDQty: qtyText(lines[0]!.goods, sum(lines, smallestUnits)),
      sumDHDAmt: money(sign * amountOf(lines)),
    }
  })

/** Meetings at which customers order and pay ahead, and what they have still to get. */
export default {
  [`${BUSINESS}Account/salOrderMeetMange/addOrderMeet.html`]: signedIn(({ body }) => {
    // Trimmed before the duplicate check, so added spaces don't make a second meeting of the same
    // name.
    const name = String(body.orderMeetName ?? '').trim()
    if (!name) throw new Refusal('请输入订货会')
    if (MEETS.some(({ salOrderMeetName }) => salOrderMeetName === name)) throw new Refusal('订货会已存在')
    addMeet(name)
  }),
  ['/Account/salOrderMeetForMobile/addSalOrderMeetAndRecordForMobile.html']: signedIn(saveOrder),
  [`${BUSINESS}mobileFreight/selectOrderGoodsSpareGoodsSItem`]: signedIn((call) => ({
    records: pageOf(owedRows(call), call.body),
  })),
  [`${BUSINESS}mobileFreight/selectOrderGoodsSpareGoodsSItemDetail`]: signedIn((call) => ({
    records: pageOf(moveRows(call), call.body),
  })),
} satisfies Area
