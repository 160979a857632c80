import { ask } from '@/common/request'
import type { Figure, ScoreRule } from '@/domain/visitRating'
import { busy, ERP } from './calls'
import type { YesNo } from './enterprise'

const RATING = `${ERP}mobileVisitRating/`

/** What a shop is rated by. */
export interface RatingItem extends ScoreRule {
  id: number | string
  secondaryTitle: string
  /** How the points are given. */
  description?: string
  /** What is counted, and in what. */
  label?: string
  unit?: string
  number?: Figure
  score?: Figure
  /** Whether the item knows model shops, and whether this is one. */
  isModelstore?: YesNo
  modelRoom?: YesNo | null
  /** Addresses, joined by commas. */
  displayPhotos?: string | null
}

export interface Rating {
  visitRatingList: RatingItem[]
  entryTime?: number | string
  totalScore?: Figure
  salesmanName?: string
}

interface RatedVisit {
  customerID: string
  /** The number of the visit. */
  shopSalesBillNo?: string
}

/** Whether the visit has been rated; a failure counts as not yet. */
export const isVisitRated = (visit: RatedVisit) =>
  ask<{ isRating?: YesNo }>(`${RATING}selectIsRating`, visit).then(
    ({ isRating }) => isRating === 'Y',
    () => false,
  )

/** The items for a first rating. */
export const startRating = (visit: RatedVisit & { customerName: string }) =>
  ask<Rating>(`${RATING}selectVisitRatingList`, visit, busy)

/** What was sent before: that of a visit, or any by its own id. */
export const fetchRating = (query: RatedVisit | { customerID: string; lastVisitRatingID: string }) =>
  ask<Rating>(`${RATING}selectVisitRatingListDetails`, query, busy)

export interface SentRating extends RatedVisit {
  customerName: string
  /** It takes the place of the one that was sent before. */
  isEdit?: boolean
  totalScore: number
  visitRatingList: RatingItem[]
}

export const sendRating = (rating: SentRating) =>
  ask(RATING + (rating.isEdit ? 'editVisitRating' : 'updateVisitRating'), rating, busy)
