import { watch } from 'vue'
import type { LineContext } from '@/api/saleEntry'
import { hasNoPrice, pricedLine, settledLine, type BillLine, type Goods } from '@/domain/bill/line'
import type { LineKind } from '@/domain/bill/lineKind'
import { linesOf, type BillPart } from '@/domain/bill/parts'
import { isPlanLine, type Plan, type PlanLine } from '@/domain/bill/plans'
import { hasOwnPrice, repriced } from '@/domain/bill/prices'
import { UNITS } from '@/domain/bill/units'
import { textOfAll, withMaterialsOf } from '@/domain/lineMaterials'
import { isSameId } from '@/domain/values'
import { toast } from '@/platform/feedback'
import { readPower } from '@/store/session'
import { readStock } from '@/use/lineStock'
import { useLoaded } from '@/use/loaded'
import type { BillRules, CustomerBill } from './customerBill'

/** By which the prices are measured. */
const referencePrices = (goods: Goods) =>
  Object.fromEntries(
    UNITS.flatMap(({ definePrice, lastPrice }) => [definePrice, lastPrice]).map((field) => [
      field,
      goods[field],
    ]),
  )

/**
 * Asks what has become of the lines' goods for their customer and warehouse, each goods once. The answer brings
 * a line up to date: stock and price grades, and where it `needsPrices` these too; one whose goods are gone is dropped.
 */
export async function rereadLines(
  lines: readonly BillLine[],
  context: LineContext,
  { goods: rereadGoods, plans: rereadPlans }: BillRules<any, any>['reread'],
  { hasMaterials, types }: Pick<LineKind, 'hasMaterials' | 'types'>,
  needsPrices: (line: BillLine) => boolean,
) {
  const ids = new Set(lines.flatMap((line) => (line.planID ? [] : line.itemID)))
  const planIDs = new Set(lines.flatMap((line) => (rereadPlans && line.planID) || []))
  const goodsFound = ids.size ? await rereadGoods([...ids], context) : []
  const plansFound = planIDs.size ? await rereadPlans!([...planIDs], context) : []
  async function listTypes(goods: Goods) {
    const isAsked = lines.some(
      (line) => isSameId(line.itemID, goods.itemID) && needsPrices(line) && hasOwnPrice(line, goods),
    )
    return (isAsked && (await types?.list(goods, context.customerID))) || []
  }
  const offers = await Promise.all(
    goodsFound.map(async (goods) => ({ goods, types: await listTypes(goods) })),
  )
  const offersByID = new Map(offers.map((offer) => [String(offer.goods.itemID), offer]))
  const plansLeft = new Map(plansFound.map((plan) => [String(plan.planID), plan]))

  /** Promotions keep their prices; only what their goods bring is brought up to date. */
  function renewPlan(line: PlanLine, { itemList: found = [] }: Pick<Plan, 'itemList'>): PlanLine {
    if (!hasMaterials) return line
    const itemList = line.itemList.map((goods) => {
      const isSame = (each: BillLine) =>
        isSameId(each.itemID, goods.itemID) && each.isLargess === goods.isLargess
      const today = found?.find(isSame)
      return today ? withMaterialsOf(goods, today) : goods
    })
    return { ...line, itemList, materialPlacementContent: textOfAll(itemList) }
  }

  return (line: BillLine): BillLine | undefined => {
    if (isPlanLine(line)) {
      const plan = plansLeft.get(String(line.planID))
      return plan ? renewPlan(line, plan) : planIDs.has(line.planID) ? undefined : line
    }
    const offer = offersByID.get(String(line.itemID))
    // Lines that came meanwhile are new.
    if (!offer) return ids.has(line.itemID) ? undefined : line
    const { goods, types } = offer
    const { availableQty, availableQtyFormat, priceMap } = goods
    // The answer tells what lies of the goods from their usual day.
    const isOfThatDay = (goods.productionDate || '') === (line.productionDate || '')
    const renewed = settledLine({
      ...(needsPrices(line) ? { ...repriced(line, goods, types), ...referencePrices(goods) } : line),
      ...(isOfThatDay && { availableQty, availableQtyFormat }),
      priceMap,
    })
    const complete = hasMaterials ? withMaterialsOf(renewed, goods) : renewed
    return pricedLine(complete, readPower().diffReferencePrice)
  }
}

/** What was left off a whole bill was for the lines that its copy lacks, too: it goes with them, and the user is told. */
export const cutText = (lacks: string, discount: unknown) =>
  Number(discount) ? `${lacks}，原优惠金额已取消` : lacks

/**
 * A copied bill has the prices of the old one and the stock of today; what had no price gets that of today. One that is
 * edited keeps every line. A failed reading leaves everything as it was.
 */
export async function refreshCopy(bill: CustomerBill): Promise<void> {
  const { rules, cart, change, contextOf, setLines } = bill
  const isEdit = !!cart.value.billNo
  const readings = []
  for (const part of rules.parts as readonly BillPart[]) {
    const lines = linesOf(cart.value, part)
    if (!lines.length) continue
    const context = contextOf(part)
    const renew = await rereadLines(lines, context, rules.reread, rules.kindOf(part), hasNoPrice)
    readings.push({ part, context, renew })
  }
  const isMoved = readings.some(({ part, context }) => contextOf(part).warehouseID !== context.warehouseID)
  if (isMoved) return refreshCopy(bill)
  let isCut = false
  for (const { part, renew } of readings) {
    const before = linesOf(cart.value, part)
    const renewed = before.flatMap((line) => {
      // What a saved line tells of the stock is long past.
      const known = { ...line, availableQty: undefined, availableQtyFormat: undefined }
      return renew(known) ?? (isEdit ? line : [])
    })
    isCut ||= renewed.length < before.length
    setLines(part, renewed)
  }
  if (!isCut) return
  toast(cutText('部分商品已不能销售，未复制', cart.value.discountAmt))
  if (cart.value.discountAmt) change({ discountAmt: 0 })
}

/**
 * Brings a bill that is opened with saved lines up to date, and any copy that was left before that was done: until then
 * it lacks materials and prices.
 */
export function useFreshCopy(bill: CustomerBill, isOpenedSo: boolean) {
  const { rules, cart, change } = bill
  async function refresh() {
    await refreshCopy(bill)
    change({ isStale: undefined })
    for (const part of rules.parts as readonly BillPart[])
      if (!rules.kindOf(part).comesBack) void refreshStock(bill, part, isWithoutStock)
    return true
  }
  const copy = useLoaded(() => bill.expect(refresh()), false, { start: 'manual' })
  if (isOpenedSo || cart.value.isStale) void copy.reload()
  // His draft may be one, who is chosen as the customer, or the bill that the page goes on with.
  watch(
    () => cart.value.isStale,
    (isStale) => isStale && copy.reload(),
    { flush: 'sync' },
  )
  return copy
}

const isWithoutStock = ({ availableQty }: BillLine) => availableQty === undefined

/**
 * Reads the stock of a part's goods in its new warehouse, or that of some of its lines. Answers true when all of it
 * came; lines whose stock didn't come keep the former figures.
 */
export async function refreshStock(
  { cart, contextOf, setLines }: CustomerBill,
  part: BillPart,
  isAsked: (line: BillLine) => boolean = () => true,
) {
  const { warehouseID } = contextOf(part)
  const asked = linesOf(cart.value, part).filter(isAsked)
  if (!warehouseID || !asked.length) return false
  const stock = await readStock(asked, warehouseID)
  if (contextOf(part).warehouseID !== warehouseID) return false
  setLines(part, linesOf(cart.value, part).map(stock.renew))
  return stock.isComplete
}
