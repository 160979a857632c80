import type { ImageRecord } from '@/domain/imageRecord'
import { isSameId } from '@/domain/values'
import { readStored } from '@/platform/storage'

/** The photos of one shop's display that have not been sent. */
export interface PhotoDraft {
  /** Whose display it is; drafts of older versions don't say. */
  customerID?: string
  /** Of the kinds that must be there, and all others. */
  list?: Partial<ImageRecord>[]
  other?: Partial<ImageRecord>[]
}

export const readPhotoDraft = () => readStored<PhotoDraft>('displayPhotoList') ?? {}

export function countPhotos(customerID: string): number {
  const draft = readPhotoDraft()
  if (draft.customerID && !isSameId(draft.customerID, customerID)) return 0
  return [...(draft.list ?? []), ...(draft.other ?? [])].filter(({ url }) => url).length
}

/** The rating of the open visit that has not been sent. */
export interface RatingDraft<Item = { number?: number | string }> {
  list?: Item[]
  info?: { isSubmit?: boolean }
}

export const countRated = () =>
  (readStored<RatingDraft>('visitRatingList')?.list ?? []).filter(({ number }) => Number(number)).length
