/*
 * Fetches the kinds of feedback that can be chosen and sends the finished report, each as a single
 * `ask` call with the shared `busy` options.
 */
import { ask } from '@/common/request'
import { busy, ERP } from './calls'

export interface FeedbackType {
  value: string
  text: string
}
export const listFeedbackTypes = () =>
  ask<FeedbackType[]>(`${ERP}problemFeedback/selectFeedType.html`, {}, busy)

export interface Feedback {
  feedType: string
  context: string
  mobile: string
  /** Addresses of pictures, joined with commas. */
  picPath?: string
  versionCode: string
  phoneModel: string
  systemVersion: string
}
export const sendFeedback = (feedback: Feedback) =>
  ask(`${ERP}/problemFeedback/insertFeedback.html`, feedback, busy)
