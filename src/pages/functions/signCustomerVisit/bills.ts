import type { VisitedShop } from '@/api/visits'
import { compositeKeys, VISIT } from '@/business/compositeBill/cart'
import { KINDS } from '@/business/vehicleSale/carts'
import { begunBill } from '@/components/bill/entry/customerBill'
import { isEmptyCart, PARTS, type CompositeCart } from '@/domain/bill/compositeCart'
import { linesOf } from '@/domain/bill/parts'
import { isSameId } from '@/domain/values'
import { readStored } from '@/platform/storage'
import { writeDraft } from '@/store/drafts'
import { readVisit, readVisitNumber } from '@/store/visit'
import { readCart } from '@/use/classic/cart'

type Shop = Pick<VisitedShop, 'id' | 'customerName'>

/** An unfinished bill of the composite kind, and where those of all shops lie. */
interface Keys {
  record: string
  drafts: string
  /** The field with the visit's number. */
  number: 'vehicleNo' | 'shopSalesBillNo'
}
export const COMPOSITE: Keys = { ...compositeKeys(VISIT), number: 'vehicleNo' }
export const VISIT_ORDER: Keys = {
  record: 'inStorePromotion',
  drafts: 'inStorePromotionInfo',
  number: 'shopSalesBillNo',
}

const NO_LINES = Object.fromEntries(PARTS.map(({ list }) => [list, []]))

/** The bill to go on with at this shop: its own draft, or a new one, under the number of this visit. */
export function takeBill({ id, customerName }: Shop, { record, drafts: key, number }: Keys) {
  const drafts = { ...readStored<Record<string, CompositeCart>>(key) }
  const open = readStored<CompositeCart>(record)
  // A saved bill of this shop that was being changed when the app was killed goes on under its own numbers.
  if (open?.billNo && isSameId(open.customerID, id)) return
  // A killed app has left the last shop's bill where it was written.
  const last = begunBill(open)
  if (last?.customerID && !isEmptyCart(last)) drafts[last.customerID] = last

  const visit = { userID: readVisit().userID, [number]: readVisitNumber(id) }
  const bill = { ...(drafts[id] ?? NO_LINES), customerID: id, customerName, ...visit }
  writeDraft(record, bill, { goesTo: key })
  writeDraft(key, { ...drafts, [id]: bill }, 'waits')
}

/** Whether something was entered at this shop and not submitted. */
export function hasUnsentLines({ id }: Shop): boolean {
  const here = ({ record, drafts, number }: Keys) => {
    const open = readStored<CompositeCart>(record)
    if (isSameId(open?.customerID, id)) return open!
    // A copy for somebody else may have taken its place since.
    const draft = readStored<Record<string, CompositeCart>>(drafts)?.[id]
    return draft?.[number] && draft[number] === readVisitNumber(id) ? draft : {}
  }
  const [composite, order] = [here(COMPOSITE), here(VISIT_ORDER)]
  const materials = [composite.materialRecoveryItemList, composite.materialPutItemList] as (
    | unknown[]
    | undefined
  )[]
  return [
    ...KINDS.map(({ cart }) => readCart(cart!)),
    ...PARTS.map((part) => linesOf(composite, part)),
    ...materials,
    // What is owed from an order meeting is no order.
    ...PARTS.slice(0, 3).map((part) => linesOf(order, part)),
  ].some((list) => list?.length)
}
