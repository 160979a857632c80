import { fetchEntryGoods, type DetailQuery, type ListedGoods } from '@/api/classicGoods'
import type { ClassicLine } from '@/domain/classic/line'
import { openOverlay } from '@/runtime/overlay'
import { bring } from '@/runtime/waiting'
import CountPopup from './CountPopup.vue'
import { withEntered, withoutPart, type CountedGoods } from './report'

/**
 * Asks how much of a goods the shop has: more of it, or another figure for the part that was tapped. Answers the goods
 * as it is then, or nothing when the user has changed nothing.
 */
export async function countGoods(
  goods: ListedGoods & Partial<CountedGoods>,
  at: number | undefined,
  query: Omit<DetailQuery, 'itemID'>,
): Promise<CountedGoods | undefined> {
  const found = await bring(fetchEntryGoods({ itemID: goods.itemID, ...query }))
  if (!found) return
  const part = at === undefined ? {} : { ...goods.appendList![at], isMerge: true }
  const entered = await openOverlay<ClassicLine | 'removed'>(CountPopup, {
    goods: { ...found, ...part, isDelivery: false },
    customerId: query.customerID ?? '',
  })
  if (entered === 'removed') return withoutPart(goods as CountedGoods, at!)
  return entered && withEntered(goods, entered, at)
}
