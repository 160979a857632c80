import { fetchOverlay } from '@/runtime/overlay'

const open = (props: object) => fetchOverlay<string>(() => import('@/components/RemarkBox.vue'), props)

/** Lets the user write a remark; undefined when he closed it without "确定", unless what he wrote is kept then too. */
export const askRemark = (text = '', { isKept = false, limit }: { isKept?: boolean; limit?: number } = {}) =>
  open({ text, isKept, limit, missing: isKept ? '请输入评论内容' : undefined })

/** Lets the user write a text of another kind; undefined when he closed it without "确定". `missing` refuses an empty one. */
export const askText = (title: string, text: string, missing?: string, { isKept = false } = {}) =>
  open({ title, text, missing, isKept })

/** The same for a few words to search for. */
export const askWords = (title: string, text: string, placeholder: string) =>
  open({ title, text, placeholder, isLine: true, cancelText: '取消' })
