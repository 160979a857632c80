import { ask } from '@/common/request'
import { ERP } from './calls'
import type { YesNo } from './enterprise'

/** Something that happened to a bill. */
export interface Message {
  messageID: string
  messageTitle: string
  addDateTime: string
  sourceBillNo: string
  billType: string
  billTypeName: string
  /** "B" and "C": the bill comes from the micro-shop. */
  source?: string
}

export interface MessageQuery {
  /** Empty for all. */
  isRead: YesNo | ''
  messageType?: string
  page: number
  size: number
}

export const listMessages = (query: MessageQuery) =>
  ask<Message[]>(`${ERP}message/selectMessageList.html`, query)

export const markMessageRead = (messageID: string) =>
  ask(`${ERP}message/updateMessageStatus.html`, { messageID })
