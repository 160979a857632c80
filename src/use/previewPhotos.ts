import type { LocalFile } from '@/platform/media'
import { fetchOverlay } from '@/runtime/overlay'

/** On this phone, or the address of a stored one. */
export type Photo = LocalFile | string

export const addressOf = (photo: Photo) => (typeof photo === 'string' ? photo : photo.url)

/** A tap on the picture of a goods shows all that there are; without any the tap goes to what lies below. */
export function lookAt({ picUrlList }: { picUrlList?: string[] | null }, event: Event) {
  const pictures = picUrlList?.filter(Boolean) ?? []
  if (!pictures.length) return
  event.stopPropagation()
  void previewPhotos(pictures)
}

/** Fills the screen with the photos, beginning with one of them; `hasActions` offers to share and to save it. */
export const previewPhotos = (photos: Photo[], start = 0, hasActions = false) =>
  fetchOverlay(() => import('@/components/photo/ImagePreview.vue'), { photos, start, hasActions })
