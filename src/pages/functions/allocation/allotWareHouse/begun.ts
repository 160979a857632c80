import type { VehicleWarehouse } from '@/api/menus'
import { olderTransfer, type OlderTransfer } from '@/business/transfer/older'
import { isMenu } from '@/domain/menuGroups'
import { isSameId } from '@/domain/values'
import { readUser, readUserType } from '@/store/session'

export type Side = 'out' | 'in'

/** A warehouse with its kind, which has a name and a colour. */
export interface House extends Omit<VehicleWarehouse, 'isOverInv'> {
  warehouseType?: string
  warehouseTypeStr?: string
}

/** The menu, and the vehicle of its user; an empty list where he has none. */
export interface Launch {
  id: string | number
  data: House | []
}
const LOADING = 18

const sideOf = ({ id }: Launch): Side => (isMenu(id, LOADING) ? 'in' : 'out')
/** On which side the vehicle stands. */
export const vehicleSide = (launch: Launch) => (Array.isArray(launch.data) ? undefined : sideOf(launch))

/** Who loads his own vehicle chooses neither it nor the salesman. */
export const isDriver = () => ['003', '004'].includes(readUserType() ?? '')

export function houseOf(head: OlderTransfer, side: Side): House {
  const [warehouseID = '', warehouseName = '', warehouseType, warehouseTypeStr] =
    side === 'out'
      ? [head.outWarehouseID, head.outWarehouseName, head.outWarehouseType, head.outWarehouseTypeStr]
      : [head.inWarehouseID, head.inWarehouseName, head.inWarehouseType, head.inWarehouseTypeStr]
  return { warehouseID, warehouseName, warehouseType, warehouseTypeStr }
}

export function withHouse(head: OlderTransfer, side: Side, house: House): OlderTransfer {
  const { warehouseID, warehouseName, warehouseType = '', warehouseTypeStr = '', isOverOut = 'N' } = house
  return {
    ...head,
    [`${side}WarehouseID`]: warehouseID,
    [`${side}WarehouseName`]: warehouseName,
    [`${side}WarehouseType`]: warehouseType,
    [`${side}WarehouseTypeStr`]: warehouseTypeStr,
    // Only what lies in the warehouse that gives the goods can run short.
    ...(side === 'out' && { isOverOut }),
  }
}

/**
 * The transfer as the menu begins it, or the one that its user has left unfinished there. Of what was chosen `before`,
 * the next one keeps the salesman and, where no vehicle is loaded, the warehouses.
 */
export function begun(launch: Launch, before: OlderTransfer = {}): OlderTransfer {
  const isLoading = sideOf(launch) === 'in'
  const nowhere: House = { warehouseID: '', warehouseName: '' }
  const empty = withHouse(withHouse({}, 'out', nowhere), 'in', nowhere)
  const { id, userName } = readUser() ?? {}
  const { salesmanID = '', salesmanName = '' } = isDriver()
    ? { salesmanID: String(id), salesmanName: userName }
    : before
  const fresh: OlderTransfer = {
    ...(Array.isArray(launch.data) ? { ...empty, ...before } : withHouse(empty, sideOf(launch), launch.data)),
    ...{ salesmanID, salesmanName },
    ...{ warehouseBilltype: isLoading ? 1 : 2, isShowSale: isLoading, isShowReturn: !isLoading },
  }

  const former = olderTransfer.takeUp()
  if (former?.warehouseBilltype !== fresh.warehouseBilltype) return fresh
  // Meanwhile the user may drive another vehicle.
  const side = vehicleSide(launch)
  const isOwn =
    !isDriver() ||
    (isSameId(former!.salesmanID, fresh.salesmanID) &&
      (!side || isSameId(houseOf(former!, side).warehouseID, houseOf(fresh, side).warehouseID)))
  return isOwn ? former! : fresh
}
