import type { Company } from '../company.ts'
import { billsMatching } from '../company/billsMatching.ts'
import type { Bill } from '../company/book.ts'
import { WAREHOUSE_TYPES } from '../company/warehouses.ts'
import { found, listed } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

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
    isFreeze: openCount(company, value) ? 'Y' : 'N',
    isOverOut,
    isOverInv,
  }))
}

/** The sheet on which somebody is counting what lies there. */
const openCount = ({ book }: Company, warehouseID: string): Bill | undefined =>
  billsMatching(book, { types: ['PKD'], states: ['A'], into: [warehouseID] })[0]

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
} satisfies Area
