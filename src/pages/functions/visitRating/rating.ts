import {
  fetchRating,
  isVisitRated,
  sendRating,
  startRating,
  type Rating,
  type RatingItem,
} from '@/api/visitRating'
import { readRating, type RatingDraft } from '@/business/visit/drafts'
import { isSameId } from '@/domain/values'
import { totalScoreOf } from '@/domain/visitRating'
import { writeDraft } from '@/store/drafts'
import { readVisitNumber } from '@/store/visit'

/** What the page is opened with. */
export interface Opening {
  customerID: string
  customerName: string
  /** A rating that was sent before, only to be read. */
  id?: string
  /** The visit has been rated, and the rating is changed. */
  isEdit?: boolean
}

export interface RatedItem extends RatingItem {
  /** Addresses of the photos that prove it. */
  fileList: string[]
}
export type Rated = Omit<Rating, 'visitRatingList'> & { items: RatedItem[] }

export const isDone = ({ number }: Pick<RatingItem, 'number'>) => !!Number(number)

const writeRating = (customerID: string, draft: RatingDraft<RatedItem>) =>
  writeDraft('visitRatingList', { ...draft, shopSalesBillNo: readVisitNumber(customerID) }, 'untilLogout')

export function keepItems({ customerID }: Opening, list: RatedItem[]) {
  const { info = { isSubmit: false } } = readRating(customerID)
  writeRating(customerID, { list, info })
}

const withPhotos = (item: RatingItem): RatedItem => ({
  ...item,
  fileList: item.displayPhotos?.split(',').filter(Boolean) ?? [],
})
const asSent = (item: RatingItem) => withPhotos({ ...item, number: Number(item.number) ? item.number : '' })

/** The items, with what was rated before and what has not been sent yet. */
export async function loadRating({ id, isEdit, customerID, customerName }: Opening): Promise<Rated> {
  if (id) {
    const { visitRatingList, ...rating } = await fetchRating({ lastVisitRatingID: id, customerID })
    return { ...rating, items: visitRatingList.map(asSent) }
  }
  const visit = { customerID, shopSalesBillNo: readVisitNumber(customerID) }
  const { visitRatingList } = await (isEdit ? fetchRating(visit) : startRating({ ...visit, customerName }))
  const { list = [] } = readRating<RatedItem>(customerID)
  const items = visitRatingList.map((item) => ({
    ...(isEdit ? asSent(item) : withPhotos(item)),
    ...list.find((kept) => isSameId(kept.id, item.id)),
  }))
  return { items }
}

export async function submitRating(opening: Opening, items: readonly RatedItem[]) {
  const { customerID } = opening
  const visit = { customerID, shopSalesBillNo: readVisitNumber(customerID) }
  const rating = {
    ...opening,
    ...visit,
    totalScore: totalScoreOf(items),
    visitRatingList: items.map((item) => ({ ...item, displayPhotos: item.fileList.join(',') })),
  }
  await sendRating(rating).catch(async (error: unknown) => {
    // The answer to the first rating may have been lost: then this one takes its place.
    if (rating.isEdit || !(await isVisitRated(visit))) throw error
    await sendRating({ ...rating, isEdit: true })
  })
  writeRating(customerID, { list: [], info: { isSubmit: true } })
}
