import type { Picture } from '@/domain/print/cpcl'
import { fetchFile } from '@/platform/fetchFile'
import { readPower } from '@/store/session'

/** Dots on the paper; printers want a multiple of 8. */
const WIDTH = 200
/** Paler than this stays white. */
const THRESHOLD = 200

let drawn: { url: string; picture: Promise<Picture | undefined> } | undefined

/** The enterprise's seal as printers need it; undefined when there is none, or none that can be read now. */
export function readSeal(): Promise<Picture | undefined> {
  const { isPrintOfficialSeal, officialSealUrl: url } = readPower()
  if (isPrintOfficialSeal !== 'Y' || !url) return Promise.resolve(undefined)
  if (drawn?.url !== url) {
    const picture = draw(url).catch(() => (drawn = undefined))
    drawn = { url, picture }
  }
  return drawn.picture
}

async function draw(url: string): Promise<Picture> {
  // Loaded as a file: a picture of another origin would lock the canvas.
  const address = URL.createObjectURL(await fetchFile(url))
  try {
    const image = new Image()
    image.src = address
    await image.decode()
    const height = Math.floor((image.naturalHeight * WIDTH) / image.naturalWidth)
    const canvas = Object.assign(document.createElement('canvas'), { width: WIDTH, height })
    const context = canvas.getContext('2d')!
    context.fillStyle = '#fff'
    context.fillRect(0, 0, WIDTH, height)
    context.drawImage(image, 0, 0, WIDTH, height)
    return Object.assign(context.getImageData(0, 0, WIDTH, height), { threshold: THRESHOLD })
  } finally {
    URL.revokeObjectURL(address)
  }
}
