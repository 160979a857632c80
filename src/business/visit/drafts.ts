import type { ImageRecord } from '@/domain/imageRecord'
import { isSameId } from '@/domain/values'
import { readStored } from '@/platform/storage'
import { readVisitNumber } from '@/store/visit'

/** The photos of one shop's display that have not been sent. */
export interface PhotoDraft {
  /** Whose display it is; drafts of older versions don't say. */
  customerID?: string
  customerName?: string
  /** Of the kinds that must be there, and all others. */
  list?: Partial<ImageRecord>[]
  other?: Partial<ImageRecord>[]
}

export const readPhotoDraft = () => readStored<PhotoDraft>('displayPhotoList') ?? {}

const photosIn = ({ list = [], other = [] }: PhotoDraft) =>
  [...list, ...other].filter(({ url }) => url).length
const isOf = (draft: PhotoDraft, customerID?: string) =>
  !draft.customerID || isSameId(draft.customerID, customerID)

export function countPhotos(customerID: string): number {
  const draft = readPhotoDraft()
  return isOf(draft, customerID) ? photosIn(draft) : 0
}

/** Photos of another shop, which would have to make room for this one's. */
export function findOtherPhotos(customerID?: string) {
  const draft = readPhotoDraft()
  const count = isOf(draft, customerID) ? 0 : photosIn(draft)
  return count ? { customerName: draft.customerName ?? '其他客户', count } : undefined
}

/** The rating of a visit that has not been sent. */
export interface RatingDraft<Item> {
  /** The visit; drafts of older versions don't say. */
  shopSalesBillNo?: string
  list?: Item[]
  info?: { isSubmit?: boolean }
}

/** That of the open visit to a shop: one that has been ended, perhaps on another phone, can't be rated any more. */
export function readRating<Item>(customerID: string): RatingDraft<Item> {
  const draft = readStored<RatingDraft<Item>>('visitRatingList') ?? {}
  const { shopSalesBillNo } = draft
  return !shopSalesBillNo || isSameId(shopSalesBillNo, readVisitNumber(customerID)) ? draft : {}
}

export const countRated = (customerID: string) =>
  (readRating<{ number?: unknown }>(customerID).list ?? []).filter(({ number }) => Number(number)).length
