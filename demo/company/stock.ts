import dayjs from 'dayjs'
import type { Random } from '../random.ts'
import { Refusal } from '../route.ts'
import { isBestseller, qtyText, type Goods } from './goods.ts'
import { money, sum } from './money.ts'
import type { Warehouse } from './warehouses.ts'

/** Goods of one production date, in smallest units. */
interface Lot {
  productionDate: string
  qty: number
}

export interface Move {
  warehouse: Warehouse
  goods: Goods
  /** Below 0 the goods leave the warehouse. */
  qty: number
  productionDate?: string
}

const place = (warehouseID: string, { itemID }: Goods) => `${warehouseID} ${itemID}`

/** What lies in the warehouses, by production date. Only `move` changes it. */
export class Stock {
  /** In smallest units. */
  private readonly totals = new Map<string, number>()
  private readonly lots = new Map<string, Lot[]>()
  private readonly undated = new WeakMap<Lot[], Lot[]>()

  constructor(
    random: Random,
    private readonly warehouses: readonly Warehouse[],
    goods: readonly Goods[],
    private readonly firstDay: string,
    private readonly settings: () => { isEnableProductDate: string; isAllowShowVehicleInv: string },
  ) {
    for (const house of warehouses)
      for (const item of goods) {
        const qty = firstQty(random, house, item)
        if (qty) this.totals.set(place(house.warehouseID, item), qty)
      }
  }

  qtyOf(warehouseID: string, goods: Goods): number {
    return this.totals.get(place(warehouseID, goods)) ?? 0
  }

  /** In all warehouses together. */
  qtyOfAll(goods: Goods): number {
    return sum(this.warehouses, ({ warehouseID }) => this.qtyOf(warehouseID, goods))
  }

  /** So much lies there at least. */
  raiseTo(warehouse: Warehouse, goods: Goods, least: number) {
    const key = place(warehouse.warehouseID, goods)
    const lying = this.qtyOf(warehouse.warehouseID, goods)
    if (lying >= least) return
    const qty = money(least)
    if (this.lots.has(key)) this.move([{ warehouse, goods, qty: money(qty - lying) }])
    else this.totals.set(key, qty)
  }

  /** The oldest first; one without a date where the enterprise wants none. */
  lotsOf(warehouseID: string, goods: Goods): Lot[] {
    const lots = this.datedLots(warehouseID, goods)
    if (this.settings().isEnableProductDate !== 'N' || !lots.length) return lots
    let undated = this.undated.get(lots)
    if (!undated)
      this.undated.set(lots, (undated = [{ productionDate: '', qty: this.qtyOf(warehouseID, goods) }]))
    return undated
  }

  private datedLots(warehouseID: string, goods: Goods): Lot[] {
    const key = place(warehouseID, goods)
    const known = this.lots.get(key)
    if (known) return known
    const lots = this.firstLots(warehouseID, goods)
    this.lots.set(key, lots)
    return lots
  }

  /** A third of the goods came on two or three days. */
  private firstLots(warehouseID: string, goods: Goods): Lot[] {
    const total = this.qtyOf(warehouseID, goods)
    const seed = Number(goods.itemID)
    const count = total > 2 && seed % 3 === 0 ? (seed % 2) + 2 : 1
    const share = Math.floor(total / count)
    const lots = Array.from({ length: count }, (_, at) => ({
      productionDate: dayjs(this.firstDay)
        .subtract(((seed % 40) + 20) * (count - at), 'day')
        .format('YYYY-MM-DD'),
      qty: at ? share : total - share * (count - 1),
    }))
    return lots.filter(({ qty }) => qty)
  }

  /** All moves or, when one asks for more than there is, none. */
  move(moves: readonly Move[]) {
    const isShown = this.settings().isAllowShowVehicleInv !== 'N'
    const changed = new Map<string, Lot[]>()
    for (const move of moves) {
      const { warehouseID } = move.warehouse
      const key = place(warehouseID, move.goods)
      changed.set(key, after(changed.get(key) ?? this.datedLots(warehouseID, move.goods), move, isShown))
    }
    for (const [key, lots] of changed) {
      const left = lots.filter(({ qty }) => qty)
      this.lots.set(key, left)
      this.totals.set(
        key,
        sum(left, ({ qty }) => qty),
      )
    }
  }
}

/** How much of the range lies in a warehouse of each type, and up to how many large units of a goods. */
const FILL = { A: [0.85, 15], B: [0.02, 3], C: [0.04, 8], D: [0.01, 2], E: [0.01, 2] } as const

function firstQty(random: Random, { warehouseType }: Warehouse, goods: Goods): number {
  const [share, most] = FILL[warehouseType]
  const isForSale = warehouseType === 'A' || warehouseType === 'C'
  const least = isForSale && isBestseller(goods) ? 20 * goods.salUnitConversion : 0
  return least || random.chance(share) ? least + random.int(1, most * goods.salUnitConversion) : 0
}

/**
 * Goods leave from the date that was asked for, or from the oldest where there is no such date; and goods without a
 * date come back to the oldest.
 */
function after(
  lots: readonly Lot[],
  { warehouse, goods, qty, productionDate: asked }: Move,
  isShown: boolean,
): Lot[] {
  const productionDate = asked || (qty > 0 ? (lots[0]?.productionDate ?? '') : '')
  const isAsked = (lot: Lot) => lot.productionDate === productionDate
  const isDated = !!productionDate && lots.some(isAsked)
  if (qty < 0 && warehouse.isOverOut !== 'Y') {
    const lying = sum(isDated ? lots.filter(isAsked) : lots, (lot) => lot.qty)
    if (money(lying + qty) < 0)
      throw new Refusal(
        isShown ? shortage(goods, isDated ? productionDate : '', lying, -qty) : `库存不足：${goods.itemName}`,
      )
  }
  if (qty > 0 || !lots.length) {
    const others = lots.filter((lot) => !isAsked(lot))
    const known = sum(lots.filter(isAsked), (lot) => lot.qty)
    return [...others, { productionDate, qty: money(known + qty) }].sort((a, b) =>
      a.productionDate.localeCompare(b.productionDate),
    )
  }

  let left = -qty
  const last = lots.filter((lot) => !isDated || isAsked(lot)).at(-1)
  // An emptied date stays until all moves are made: the next line may ask for it too.
  return lots.map((lot) => {
    if (isDated && !isAsked(lot)) return lot
    const part = lot === last ? left : Math.min(Math.max(lot.qty, 0), left)
    left = money(left - part)
    return { ...lot, qty: money(lot.qty - part) }
  })
}

const shortage = (goods: Goods, date: string, lying: number, asked: number) =>
  `库存不足：${goods.itemName}${date && `（${date}）`}只有${qtyText(goods, lying)}，需要${qtyText(goods, asked)}`
