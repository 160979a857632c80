import dayjs from 'dayjs'
import type { Company } from '../company.ts'
import { smallestUnits, type Bill } from '../company/book.ts'
import { qtyText } from '../company/goods.ts'
import { WAREHOUSE_TYPES } from '../company/warehouses.ts'
import { found, listed } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

/** Somebody is counting what lies there. */
const COUNTED_HOUSE = '404'

const choices = ({ warehouses }: Company) =>
  warehouses.map((house) => ({ ...house, value: house.warehouseID, text: house.warehouseName }))

function findWarehouses({ company, body }: UserCall) {
  // Quoted, as in "'C'".
  const leftOut = String(body.warehouseTypeNQ ?? '')
  const houses = choices(company).filter(
    ({ warehouseType, isEnabled }) =>
      !leftOut.includes(`'${warehouseType}'`) && (!body.isEnabled || isEnabled === body.isEnabled),
  )
  return found(houses, body).map(({ value, text, warehouseType, isOverOut, isOverInv }) => ({
    value,
    text,
    warehouseType,
    warehouseTypeStr: WAREHOUSE_TYPES[warehouseType],
    isFreeze: value === COUNTED_HOUSE ? 'Y' : 'N',
    isOverOut,
    isOverInv,
  }))
}

function openCount({ book }: Company, warehouseID: string): Bill | undefined {
  if (warehouseID !== COUNTED_HOUSE) return undefined
  return [...book.byDate.values()]
    .flat()
    .reverse()
    .find(({ billType }) => billType === 'PKD')
}

/** What was counted, against what the books say. */
function countDetail({ company, body }: UserCall) {
  const bill = openCount(company, COUNTED_HOUSE)
  if (body.billType !== 'PKD' || !bill || bill.billNo !== body.billNo) throw new Refusal('单据不存在')
  const detailList = bill.lines.map((line) => {
    const { goods, salUnitQty, midUnitQty, invUnitQty } = line
    const counted = smallestUnits(line)
    const onhand = company.stock.qtyOf(COUNTED_HOUSE, goods)
    const { costPrice: _, ...shown } = goods
    return {
      ...shown,
      newItemSpec: '',
      productionDate: dayjs(bill.date).subtract(60, 'day').format('YYYY-MM-DD'),
      availableQtyShow: onhand,
      availableQtyFormatShow: qtyText(goods, onhand),
      onhandQty: onhand,
      onhandQtyFormat: qtyText(goods, onhand),
      realQty: counted,
      realQtyFormat: qtyText(goods, counted),
      adjustQty: counted - onhand,
      adjustQty4Sal: 0,
      adjustQty4Mid: 0,
      adjustQty4Inv: counted - onhand,
      profitAndlossStatus: counted > onhand ? 'B' : counted < onhand ? 'A' : 'C',
      salUnitQty,
      midUnitQty,
      invUnitQty,
      remark: '',
    }
  })
  return { detailList }
}

export default {
  [`${BUSINESS}mobile/enterSearch/selectWarehouseList.html`]: signedIn(findWarehouses),
  [`${BUSINESS}mobile/enterSearch/selectWarehouseListNew.html`]: signedIn(findWarehouses),
  [`${BUSINESS}common/selectWarehouseInfoComboList.html`]: listed(({ company, body }) =>
    choices(company)
      .filter(({ warehouseType }) => !body.warehouseType || warehouseType === body.warehouseType)
      .map(({ value, text }) => ({ value, text })),
  ),
  /** Nothing for a user without a vehicle. */
  [`${BUSINESS}mobile/enterSearch/selectVehicleWarehouse.html`]: signedIn(({ company, user }) => {
    const vehicle = company.warehouses.find(({ salesmanID }) => salesmanID === user.id)
    return vehicle && { ...vehicle, warehouseTypeStr: WAREHOUSE_TYPES[vehicle.warehouseType] }
  }),

  [`${BUSINESS}invCheck/selectWarehouse`]: signedIn(({ company, body }) => {
    if (!company.warehouses.some(({ warehouseID }) => warehouseID === body.warehouseID))
      throw new Refusal('仓库不存在')
    const bill = openCount(company, body.warehouseID)
    return { isFreeze: bill ? 'Y' : 'N', billNo: bill?.billNo ?? '' }
  }),
  [`${BUSINESS}billdetail/selectBillDetail.html`]: signedIn(countDetail),
} satisfies Area
