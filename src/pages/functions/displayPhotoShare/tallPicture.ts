import { toLocalFile, type LocalFile } from '@/platform/media'

interface Size {
  width: number
  height: number
}

/** Lengths on the screen come in 750ths of its width. */
const toPixels = (screenWidth: number) => (length: number) => (screenWidth * length) / 750

/** Photos of one width under each other, with a white margin. In pixels of the screen. */
export function layOut(photos: readonly Size[], screenWidth: number) {
  const px = toPixels(screenWidth)
  const [margin, gap] = [px(20), px(16)]
  const width = px(460)
  const photoWidth = width - 2 * margin
  let y = margin
  const places = photos.map((photo) => {
    const place = { x: margin, y, width: photoWidth, height: (photoWidth * photo.height) / photo.width }
    y += place.height + gap
    return place
  })
  return { width, height: y, places }
}

/** The widest phone, in points: a larger screen doesn't make the photos clearer. */
const WIDEST = 540

/** All photos in one picture, as sharp as the screen shows them. */
export async function drawTallPicture(images: readonly HTMLImageElement[]): Promise<LocalFile> {
  const sizes = images.map(({ naturalWidth: width, naturalHeight: height }) => ({ width, height }))
  const { width, height, places } = layOut(sizes, Math.min(innerWidth, WIDEST))
  const canvas = document.createElement('canvas')
  canvas.width = width * devicePixelRatio
  canvas.height = height * devicePixelRatio
  const pen = canvas.getContext('2d')!
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.scale(devicePixelRatio, devicePixelRatio)
  for (const [at, place] of places.entries())
    pen.drawImage(images[at]!, place.x, place.y, place.width, place.height)
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'))
  // Safari frees a canvas late, and soon has no room for another.
  canvas.width = canvas.height = 0
  if (!blob) throw new Error('The picture could not be encoded')
  return toLocalFile(blob, 'display.png')
}
