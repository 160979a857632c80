import type { ImageRecord } from '@/domain/imageRecord'
import { isSameId } from '@/domain/values'
import { readStored } from '@/platform/storage'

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

/** The rating of the open visit that has not been sent. */
export interface RatingDraft<Item = { number?: number | string }> {
  list?: Item[]
  info?: { isSubmit?: boolean }
}

export const countRated = () =>
  (readStored<RatingDraft>('visitRatingList')?.list ?? []).filter(({ number }) => Number(number)).length
