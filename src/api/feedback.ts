import { ask } from '@/common/request'

const B = '/erpnew/account/c/wkxgl31jfc/'
const LOADING = { showLoading: true }

export interface FeedbackType {
  value: string
  text: string
}
export const listFeedbackTypes = () =>
  ask<FeedbackType[]>(`${B}problemFeedback/selectFeedType.html`, {}, LOADING)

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
  ask(`${B}/problemFeedback/insertFeedback.html`, feedback, LOADING)
