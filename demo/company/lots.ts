import dayjs from 'dayjs'
import { Refusal } from '../route.ts'
import { money, sum } from './book.ts'
import { qtyText, type Goods } from './goods.ts'
import type { Stock, Warehouse } from './warehouses.ts'

/** Goods of one production date, in smallest units. */
export interface Lot {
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

/** The stock by production date, and the only way in which it changes. */
export class Lots {
  private readonly changed = new Map<string, Lot[]>()

  constructor(
    private readonly stock: Stock,
    private readonly firstDay: string,
  ) {}

  /** What lies in a warehouse, the oldest first. */
  of(warehouseID: string, goods: Goods): Lot[] {
    return this.changed.get(`${warehouseID} ${goods.itemID}`) ?? this.atFirst(warehouseID, goods)
  }

  /** A third of the goods came on two or three days. */
  private atFirst(warehouseID: string, goods: Goods): Lot[] {
    const total = this.stock.get(warehouseID)?.get(goods.itemID) ?? 0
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
    const changed = new Map<Goods, Map<Warehouse, Lot[]>>()
    for (const move of moves) {
      const houses = changed.get(move.goods) ?? new Map<Warehouse, Lot[]>()
      const lots = houses.get(move.warehouse) ?? this.of(move.warehouse.warehouseID, move.goods)
      changed.set(move.goods, houses.set(move.warehouse, after(lots, move)))
    }
    for (const [{ itemID }, houses] of changed)
      for (const [{ warehouseID }, lots] of houses) {
        const total = sum(lots, ({ qty }) => qty)
        this.stock.get(warehouseID)!.set(itemID, total)
        this.changed.set(
          `${warehouseID} ${itemID}`,
          lots.filter(({ qty }) => qty),
        )
      }
  }
}

/** Goods leave from the date that was asked for, or from the oldest where there is no such date. */
function after(lots: readonly Lot[], { warehouse, goods, qty, productionDate = '' }: Move): Lot[] {
  const isAsked = (lot: Lot) => lot.productionDate === productionDate
  const isDated = lots.some(isAsked)
  if (qty < 0 && warehouse.isOverOut !== 'Y') {
    const lying = sum(isDated ? lots.filter(isAsked) : lots, (lot) => lot.qty)
    if (money(lying + qty) < 0) throw new Refusal(shortage(goods, isDated ? productionDate : '', lying, -qty))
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
