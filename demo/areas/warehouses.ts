/*
 * Answers requests for warehouses with lists cut to the fields asked for. Both enterSearch list
 * paths run findWarehouses, which filters what choices gives and marks the houses being counted.
 * The combo path filters by type alone, and the vehicle path looks up the one house that belongs
 * to the user.
 */
import type { Company } from '../company.ts'
import { countedHouses } from '../company/stocktaking.ts'
import { WAREHOUSE_TYPES } from '../company/warehouses.ts'
import { found, listed } from '../lists.ts'
import { BUSINESS, signedIn, type Area, type UserCall } from '../route.ts'

const choices = ({ warehouses }: Company) =>
  warehouses.map((house) => ({ ...house, value: house.warehouseID, text: house.warehouseName }))

function findWarehouses({ company, body }: UserCall) {
  // Quoted, as in "'C'".
  const leftOut = String(body.warehouseTypeNQ ?? '')
  // The quotes are part of the match, so a type C is left out by "'C'" but not by "'CD'". A
  // condition that the body leaves empty lets every house pass.
  const houses = choices(company).filter(
    ({ warehouseType, isEnabled }) =>
      !leftOut.includes(`'${warehouseType}'`) &&
      (!body.warehouseType || warehouseType === body.warehouseType) &&
      (!body.isEnabled || isEnabled === body.isEnabled),
  )
  const counted = countedHouses(company)
  return found(houses, body).map(({ value, text, warehouseType, isOverOut, isOverInv }) => ({
    value,
    text,
    warehouseType,
    warehouseTypeStr: WAREHOUSE_TYPES[warehouseType],
    isFreeze: counted.includes(value) ? 'Y' : 'N',
    isOverOut,
    isOverInv,
  }))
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
    // Without a match this is undefined, which the && below hands on before any type is looked up.
    const vehicle = company.warehouses.find(({ salesmanID }) => salesmanID === user.id)
    return vehicle && { ...vehicle, warehouseTypeStr: WAREHOUSE_TYPES[vehicle.warehouseType] }
  }),
} satisfies Area
