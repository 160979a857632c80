import type { VehicleWarehouse } from '@/api/menus'
import type { OpenVisit, VisitBegun, VisitPoint } from '@/api/visits'
import { isSameId } from '@/domain/values'
import { removeSavedFiles } from '@/platform/savedFiles'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { writeDraft } from './drafts'
import { readUser } from './session'

/** The shop that was chosen last, and the open visit: what the pages that are opened on a visit work with. */
export interface Visit extends VisitPoint, Partial<VehicleWarehouse> {
  customerID?: string
  customerName?: string
  /** The open visit's number. Its bills are filed under it. */
  vehicleNo?: string
  /** Whose visit it is. */
  userID?: string
  /** Who sells on it, where it isn't the user. */
  salesmanID?: string
  salesmanName?: string
}

const VEHICLE_CARTS = ['sale', 'reject', 'still', 'exchange']

const readOrder = () => readStored<Visit>('order') ?? {}
const change = (fields: Visit) => writeStored('order', { ...readOrder(), ...fields })

/** The open visit. Older versions didn't note whose it is: it is found anew before anything is filed under it. */
interface VisitNumber {
  billNo?: string
  customerID?: string
}

/** The number under which a customer's bill is filed: that of the open visit, if it is his. */
export function readVisitNumber(customerID: string | number | undefined) {
  const visit = readStored<VisitNumber>('shopSalesBillNo')
  return customerID && isSameId(visit?.customerID, customerID) ? visit?.billNo : undefined
}

/** While the user looks at another shop than the one where he is signed in, the number isn't part of it. */
export function readVisit(): Visit {
  const { vehicleNo, ...visit } = readOrder()
  return vehicleNo && readVisitNumber(visit.customerID) ? { ...visit, vehicleNo } : visit
}

/** Another shop's card is opened; a visit that is open somewhere else stays open. */
export const chooseShop = ({ id, customerName }: { id: string; customerName: string }) =>
  change({ customerID: id, customerName })

/** The shop as the server has it now: somebody may have given it another name. */
export function shopRead({ id, customerName }: { id: string; customerName: string }) {
  if (isSameId(readOrder().customerID, id)) change({ customerName })
}

/**
 * The server says which visit is open: bills go under its number, and goods are sold where it began. It may have begun on
 * another phone.
 */
export function visitFound({
  billNo,
  customerID,
  singeLongitude,
  singeLatitude,
}: Pick<OpenVisit, 'billNo' | 'customerID' | keyof VisitPoint>) {
  change({ vehicleNo: billNo, singeLongitude, singeLatitude })
  writeStored('shopSalesBillNo', { billNo, customerID } satisfies VisitNumber)
}

/** Back to the shop where the user is signed in. What another user left in the vehicle's carts isn't his. */
export function resumeVisit(visit: OpenVisit) {
  const { customerID, customerName, userID } = visit
  if (!isSameId(readOrder().userID, userID)) removeStored(...VEHICLE_CARTS)
  change({ customerID, customerName, userID })
  visitFound(visit)
}

/** The server says that no visit is open. */
export function noVisitFound() {
  const { vehicleNo: _, singeLongitude: __, singeLatitude: ___, ...rest } = readOrder()
  writeStored('order', { ...rest, userID: readUser()?.id })
  removeStored('shopSalesBillNo')
}

/** Signed in at a shop, which was chosen before. */
export function visitBegun({ vehicleNo, userID, ...point }: VisitBegun, customerID: string) {
  change({ userID })
  visitFound({ billNo: vehicleNo, customerID, ...point })
  writeDraft('visitRatingList', { list: [], info: { isSubmit: false } }, 'untilLogout')
}

/** The user's vehicle, which sells on the visit. */
export const vehicleFound = ({ warehouseID, warehouseName, isOverOut, isOverInv }: VehicleWarehouse) =>
  change({ warehouseID, warehouseName, isOverOut, isOverInv })

/** Where the open visit waits while a sale that belongs to none stands in its place. */
const WAITING = 'waitingOrder'

/** The pages that sell from a vehicle work with a visit. A copied sale brings one of its own along. */
export function putVisitAside(sale: Visit) {
  if (!readStored(WAITING)) writeStored(WAITING, readOrder())
  writeStored('order', sale)
}

/** When that sale is closed; after a killed app at the next start. Its goods wait with their own shop. */
export function takeVisitBack() {
  const visit = readStored<Visit>(WAITING)
  if (!visit) return
  writeStored('order', visit)
  removeStored(WAITING, ...VEHICLE_CARTS)
}

/** Signed out: what was unfinished at the shop is gone, except the drafts of bills, which lie with their shops. */
export function visitEnded() {
  removeStored(...VEHICLE_CARTS, 'visitRatingList', 'shopSalesBillNo')
  const photos = readStored<{ customerID?: string }>('displayPhotoList')
  if (!photos?.customerID || isSameId(photos.customerID, readVisit().customerID)) {
    removeStored('displayPhotoList')
    void removeSavedFiles()
  }
  writeStored('order', { userID: readUser()?.id })
}
