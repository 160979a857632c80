import { defineAsyncComponent } from 'vue'
import { openOverlay } from '@/runtime/overlay'

const RemarkBox = defineAsyncComponent(() => import('@/components/RemarkBox.vue'))

/** Lets the user write a remark; undefined when he closed it without "确定". */
export const askRemark = (text = '') => openOverlay<string>(RemarkBox, { text })
