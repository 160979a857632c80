import type { Random } from '../random.ts'
import { isBestseller, type Goods } from './goods.ts'
import type { Staff } from './people.ts'

export interface Warehouse {
  warehouseID: string
  warehouseName: string
  /** "A" for sale, "B" returns, "C" a vehicle, "D" defective goods, "E" expired goods. */
  warehouseType: 'A' | 'B' | 'C' | 'D' | 'E'
  /** The user a vehicle belongs to. */
  salesmanID: string
  driverNumber: string
  /** May more leave it than lies there, and may more be ordered? */
  isOverOut: 'Y' | 'N'
  isOverInv: 'Y' | 'N'
  isEnabled: 'Y' | 'N'
}

export const WAREHOUSE_TYPES = { A: '销售库', B: '退货库', C: '车库', D: '残次库', E: '超期库' }

export function createWarehouses(staff: Staff[]): Warehouse[] {
  const houses = [
    ['鹭岛总仓', 'A'],
    ['同安分仓', 'A'],
    ['退货仓', 'B'],
    ['残次品仓', 'D'],
    ['临期超期仓', 'E'],
  ] as const
  const onWheels = staff.filter(({ userTypeCode }) => userTypeCode === '003' || userTypeCode === '004')
  const common = { isOverOut: 'N', isOverInv: 'Y', isEnabled: 'Y' } as const
  return [
    ...houses.map(([warehouseName, warehouseType], index) => ({
      warehouseID: String(401 + index),
      warehouseName,
      warehouseType,
      salesmanID: '',
      driverNumber: '',
      ...common,
      // The branch sells before the lorry has come.
      isOverOut: warehouseName === '同安分仓' ? ('Y' as const) : common.isOverOut,
    })),
    ...onWheels.map(({ id, userName }, index) => ({
      warehouseID: String(451 + index),
      warehouseName: `${userName}车仓`,
      warehouseType: 'C' as const,
      salesmanID: id,
      driverNumber: `闽D·${5801 + index * 37}`,
      ...common,
    })),
  ]
}

/** What lies in each warehouse: smallest units by goods. */
export type Stock = Map<string, Map<string, number>>

export function createStock(random: Random, warehouses: Warehouse[], goods: Goods[]): Stock {
  // How much of the range lies there, and up to how many large units of it.
  const fill = { A: [0.85, 15], B: [0.02, 3], C: [0.04, 8], D: [0.01, 2], E: [0.01, 2] } as const
  return new Map(
    warehouses.map(({ warehouseID, warehouseType }) => {
      const [share, most] = fill[warehouseType]
      const isForSale = warehouseType === 'A' || warehouseType === 'C'
      const lying = goods.map((item): [string, number] => {
        const least = isForSale && isBestseller(item) ? 20 * item.salUnitConversion : 0
        if (!least && !random.chance(share)) return [item.itemID, 0]
        return [item.itemID, least + random.int(1, most * item.salUnitConversion)]
      })
      return [warehouseID, new Map(lying.filter(([, qty]) => qty))]
    }),
  )
}
