import { defineAsyncComponent } from 'vue'
import { openOverlay } from '@/runtime/overlay'

const RemarkBox = defineAsyncComponent(() => import('@/components/RemarkBox.vue'))

/** Lets the user write a remark; undefined when he closed it without "确定", unless what he wrote is kept then too. */
export const askRemark = (text = '', { isKept = false } = {}) =>
  openOverlay<string>(RemarkBox, { text, isKept })

/** Lets the user write a text of another kind; undefined when he closed it without "确定". */
export const askText = (title: string, text: string) => openOverlay<string>(RemarkBox, { title, text })
