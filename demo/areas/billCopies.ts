import type { Company } from '../company.ts'
import { headOf, houseOf } from '../company/billTexts.ts'
import type { Bill, BillLine, BillType } from '../company/book.ts'
import { materialRules } from '../company/materials.ts'
import { setsIn } from '../company/plans.ts'
import { BUSINESS, signedIn, type Area, type UserCall } from '../route.ts'
import { askedBill, lineOf } from './billDetail.ts'

/** The menus whose entry pages take copies; the composite bill takes what no other does. */
const MENUS: Partial<Record<BillType, number>> = { FX: 84, DH: 98 }
const COMPOSITE = 63

/**
 * What came along with a line, and what its goods bring by their rules. A line that says nothing of it has the rules
 * alone.
 */
function materialsOf({ materials }: Company, { goods, salUnitQty, materials: told }: BillLine) {
  const rules = materialRules(goods)
  if (!told) return rules
  const qtyOf = (id: string) => told.find(({ materialID }) => materialID === id)?.qty ?? 0
  const added = told.filter(({ materialID }) => rules.every((rule) => rule.materialID !== materialID))
  return [
    ...rules.map((rule) => ({
      ...rule,
      materialNumRel: salUnitQty,
      materialNum: qtyOf(rule.materialID),
    })),
    ...added.map(({ materialID, qty }) => {
      const { tiers: _, ...material } = materials.with(materialID)
      return { ...material, materialNum: qty }
    }),
  ]
}

const soldLine = (company: Company) => (line: BillLine) => ({
  ...lineOf(line),
  materialDetail: materialsOf(company, line),
})

/** The goods of a promotion stand in one line, with the quantities of one set. */
function soldLines(company: Company, { lines }: Bill) {
  const { plans, today } = company
  const shownLine = soldLine(company)
  const sets = setsIn(plans, lines, today).map(({ shown, shown: { planID, groupCount }, goods }) => ({
    isLargess: 'C',
    ...shown,
    itemList: goods.map((line) => ({
      ...shownLine(line),
      planID,
      salUnitQty: line.salUnitQty / groupCount,
      midUnitQty: line.midUnitQty / groupCount,
      invUnitQty: line.invUnitQty / groupCount,
    })),
  }))
  return [...lines.filter(({ plan }) => !plan).map(shownLine), ...sets]
}

/** Who sells from a vehicle sells from his own; without one, from the main warehouse. */
function houseForCopy({ company, user }: UserCall, id?: string) {
  const { warehouses } = company
  const house = houseOf(company, id)
  if (house && house.warehouseType !== 'C') return house
  return warehouses.find(({ salesmanID }) => salesmanID === user.id) ?? warehouses[0]!
}

/** What a new bill takes from a saved one. */
export default {
  [`${BUSINESS}billdetail/selectCopyPermission.html`]: signedIn((call) => ({
    menuID: MENUS[askedBill(call).billType] ?? COMPOSITE,
  })),
  [`${BUSINESS}billdetail/selectCapitalStatus.html`]: signedIn((call) => {
    askedBill(call)
  }),

  [`${BUSINESS}billdetail/selectSalOrderDetail.html`]: signedIn((call) => ({
    detailList: soldLines(call.company, askedBill(call)),
  })),

  // All that changed hands with it on the same stop.
  [`${BUSINESS}billdetail/selectVehicleCapitalNew.html`]: signedIn((call) => {
    const { company, user } = call
    const bill = askedBill(call)
    const run = company.book.billWith(bill.coverNo)?.bills ?? [bill]
    const linesOf = (type: BillType) =>
      run.filter(({ billType }) => billType === type).flatMap((each) => soldLines(company, each))
    const { customerID, customerName } = headOf(company, bill)
    // Returns tell only where goods came back.
    const house = houseForCopy(call, run.find(({ outWarehouseID }) => outWarehouseID)?.outWarehouseID)
    return {
      ...{ customerID, customerName },
      ...{ currentWarehouseID: house.warehouseID, currentWarehouseName: house.warehouseName },
      ...{ currentUserID: user.id, currentUserName: user.userName },
      isOverInv: house.isOverInv,
      isOverOut: house.isOverOut,
      salDetailList: linesOf('XSD'),
      returnDetailList: linesOf('XST'),
      salChangeDetailList: linesOf('CHD'),
      salBackDetailList: linesOf('HHD'),
    }
  }),
} satisfies Area
