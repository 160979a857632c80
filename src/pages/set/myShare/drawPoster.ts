import { toPictureData, type PosterGround } from '@/api/referral'

const WIDTH = 640
const HEIGHT = 1120

/** Undefined when there is none or it can't be had: the poster is then drawn without it. */
async function loadPicture(source: string): Promise<HTMLImageElement | undefined> {
  try {
    const picture = new Image()
    picture.src = /https?:\/\//i.test(source) ? await toPictureData(source) : source
    await picture.decode()
    return picture
  } catch {
    return undefined
  }
}

/** The ground over the whole poster, and the QR code at its place. Throws when no picture came of it. */
export async function drawPoster(ground: Partial<PosterGround>, qrCode: string): Promise<Blob> {
  const canvas = document.createElement('canvas')
  canvas.width = WIDTH
  canvas.height = HEIGHT
  const pen = canvas.getContext('2d')!

  const [back, code] = await Promise.all([loadPicture(ground.url ?? ''), loadPicture(qrCode)])
  if (back) pen.drawImage(back, 0, 0, WIDTH, HEIGHT)
  const { x, y, w, h } = ground
  if (code) pen.drawImage(code, Number(x), Number(y), Number(w), Number(h))

  return new Promise((resolve, reject) =>
    canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('The poster could not be exported')))),
  )
}
