import { ask } from '@/common/request'
import { busy, ERP, records } from './calls'
import type { YesNo } from './enterprise'

/** What a salesman did on his visits. */
export interface VisitorSum {
  singeManID: string
  singeManName: string
  customerNum?: number
  visitNum?: number
  /** How many of the visits led to a sale, worded by the server. */
  dealPercentage?: string
  /** How many were rated; -1 for none. */
  visitRatingCount?: number
}

export const listVisitors = records<VisitorSum>('customervisit/selectCustomerVisitSum.html')

export interface VisitComment {
  /** Who wrote it. */
  likePeople: string
  valueText: string
  valueId: string
}

export interface VisitRecord {
  billNo: string
  singeManName: string
  /** How many metres from the shop he signed in. */
  offsetDistance?: number | string
  totalAmt?: number | string
  billNum?: number | string
  customerID: string
  customerName: string
  domainDesc?: string
  smallDomainDesc?: string
  classifyName?: string
  visitDate?: string
  inDateTime?: string
  outDateTime?: string
  /** How long he stayed, worded by the server. */
  stayDateTime?: string
  /** How many days later he signed out. */
  days?: number | string
  remarkList?: string[] | null
  /** -1 when it was not rated. */
  visitRatingScore?: number | string
  visitRatingID?: string
  visitPics?: { picURL: string }[] | null
  isLike?: YesNo
  likePeople?: string
  commentList?: VisitComment[] | null
}

export const listVisitRecords = records<VisitRecord>('customervisit/selectVisitDetail.html')

export const likeVisit = (like: { billNo: string; isLike: YesNo }) =>
  ask(`${ERP}commentOrCancelComment.html`, like, busy)

export const commentOnVisit = (comment: { billNo: string; commentContent: string }) =>
  ask<VisitComment>(`${ERP}commitComment.html`, comment, busy)

export const deleteComment = (valueId: string) => ask(`${ERP}deleteComment.html`, { valueId }, busy)
