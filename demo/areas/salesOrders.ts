/*
 * Takes orders from the mobile app and posts each as a single bill with status 'A'. Each route
 * settles the bill type first and then goes through save, which resolves customer, warehouse and
 * lines, runs the checks and only then posts. A refusal in any check therefore comes before
 * postBills is reached. A further route answers a customer's pay method.
 */
import { thisMinute } from '../clock.ts'
import type { Company } from '../company.ts'
import { smallestUnits, type BillLine, type BillType } from '../company/book.ts'
import { money, sum } from '../company/money.ts'
import { classicLines } from '../company/classicBill.ts'
import { amountOf } from '../company/postedLines.ts'
import { postBills } from '../company/posting.ts'
import { checkForSale } from '../company/sales.ts'
import { checkOwed } from '../company/visitOrders.ts'
import type { Warehouse } from '../company/warehouses.ts'
import { BUSINESS, fromJson, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

/** Orders leave the stock as it is, but some warehouses promise only what lies there. */
function checkStock({ stock }: Company, { isOverInv, warehouseID }: Warehouse, lines: readonly BillLine[]) {
  // A warehouse marked 'Y' may promise more than it holds, so nothing is counted for it.
  if (isOverInv === 'Y') return
  // Each goods is checked once with the quantities of all its lines added up. Two lines of 6 and 5
  // against a stock of 10 ask for 11 and are refused, though each would pass alone.
  for (const goods of new Set(lines.map((line) => line.goods))) {
    const asked = sum(lines, (line) => (line.goods === goods ? smallestUnits(line) : 0))
    if (asked > stock.qtyOf(warehouseID, goods)) throw new Refusal(`库存不足：${goods.itemName}`)
  }
}

function save(call: UserCall, billType: BillType) {
  const { company, user, body } = call
  const { customerID } = company.customerWith(body.customerID)
  const warehouse = company.warehouses.find(({ warehouseID }) => warehouseID === body.warehouseID)
  if (!warehouse) throw new Refusal('请选择仓库')
  const lines = classicLines(company, body.itemList, '订单')
  if (!lines.length) throw new Refusal('请添加商品')
  checkForSale(company, customerID, [{ billType, lines }])
  // The total the app shows must equal the one worked out from the lines, so an order is not
  // posted at an amount the user didn't see.
  if (amountOf(lines) !== money(Number(body.totalAmt)))
    throw new Refusal(`单据金额￥${body.totalAmt}与商品合计￥${amountOf(lines)}不符`)
  if (billType === 'HDD') checkOwed(company, customerID, lines)
  company.materials.checkOrdered(customerID, lines)
  // A return order brings goods in, so the stock on hand can't limit it.
  if (billType !== 'XTY') checkStock(company, warehouse, lines)
  // The bill type decides the side of the warehouse: 'XTY' has only the incoming one, 'CHDD' has
  // both, and the others only the outgoing one. Spreading false adds no field.
  const [order] = postBills(company, [
    {
      billType,
      billStatus: 'A',
      ...thisMinute(),
      userID: user.id,
      customerID,
      ...(billType !== 'XTY' && { outWarehouseID: warehouse.warehouseID }),
      ...((billType === 'XTY' || billType === 'CHDD') && { inWarehouseID: warehouse.warehouseID }),
      lines,
      remark: String(body.remark ?? ''),
      visitNo: body.shopSalesBillNo || undefined,
    },
  ])
  return { billNo: order!.billNo, billType }
}

const PAY_METHODS = ['A', 'B', 'C', 'D']

export default {
  ['/Account/salOrderMobile/addSalOrderForMobile.html']: signedIn((call) => {
    const { billType, itemList } = call.body
    if (billType === 'A') return save(call, 'XSY')
    if (billType !== 'B') throw new Refusal('单据类型不正确')
    // Owed goods and exchanges share a letter; their lines tell which.
    const [line] = itemList ? fromJson<{ billType?: string }[]>(itemList) : []
    // The first line decides for the whole order; without a line, or with another type on it, the
    // order counts as 'HDD'.
    return save(call, line?.billType === 'CHDD' ? 'CHDD' : 'HDD')
  }),
  ['/Account/salOrderMobile/addReturnOrderForMobile.html']: signedIn((call) => save(call, 'XTY')),
  [`${BUSINESS}pubcustomer/selectCustomerPayMethodById.html`]: signedIn(({ company, body }) => {
    const { customerID } = company.customerWith(body.customerCode)
    // The remainder spreads customers over the methods and gives the same customer the same one
    // each time: id 1006 leaves 2 and gets 'C'.
    return PAY_METHODS[Number(customerID) % PAY_METHODS.length]
  }),
} satisfies Area
