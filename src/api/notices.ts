import { ask } from '@/common/request'
import { askString } from './calls'

/** News about the app. */
export interface Notice {
  id: string
  title_name: string
  enterDate: string
}

const FORM = { showLoading: true, formEncoded: true }

/** The list lies as a JSON text in the answer. */
export const listNotices = async (paging: { page: number; size: number }): Promise<Notice[]> =>
  JSON.parse((await askString('/Account/noticeDefine/selectNoticeDetail.html?T=T', paging, FORM)) || '[]')

/** The text of a notice, as HTML. */
export const readNotice = async (id: string) =>
  (await ask<{ context?: string }>('/Account/noticeDefine/selectNoticeByid.html?T=T', { id }, FORM))
    .context ?? ''
