import type { LocalFile } from '@/platform/media'
import { fetchOverlay } from '@/runtime/overlay'

/** On this phone, or the address of a stored one. */
export type Photo = LocalFile | string

export const addressOf = (photo: Photo) => (typeof photo === 'string' ? photo : photo.url)

/** Fills the screen with the photos, beginning with one of them; `hasActions` offers to share and to save it. */
export const previewPhotos = (photos: Photo[], start = 0, hasActions = false) =>
  fetchOverlay(() => import('@/components/photo/ImagePreview.vue'), { photos, start, hasActions })
