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
      // What lies apart doesn't come in again: no more can be ordered than there is.
      isOverInv: warehouseType === 'A' ? common.isOverInv : ('N' as const),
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
