import { defineAsyncComponent } from 'vue'
import { openOverlay } from '@/runtime/overlay'

const PicturePreview = defineAsyncComponent(() => import('@/components/PicturePreview.vue'))

/** Shows pictures one by one over the whole screen. */
export const previewPictures = (images: string[]) => openOverlay(PicturePreview, { images })
