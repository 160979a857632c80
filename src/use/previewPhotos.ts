import { defineAsyncComponent } from 'vue'
import type { LocalFile } from '@/platform/media'
import { openOverlay } from '@/runtime/overlay'

/** On this phone, or the address of a stored one. */
export type Photo = LocalFile | string

export const addressOf = (photo: Photo) => (typeof photo === 'string' ? photo : photo.url)

const ImagePreview = defineAsyncComponent(() => import('@/components/photo/ImagePreview.vue'))

/** Fills the screen with the photos, beginning with one of them; `hasActions` offers to share and to save it. */
export const previewPhotos = (photos: Photo[], start = 0, hasActions = false) =>
  openOverlay(ImagePreview, { photos, start, hasActions })
