import { isIos, isNative } from './device'
import { toast } from './feedback'
import { askPermission } from './permissions'

/** A picture or video on this phone. */
export interface LocalFile {
  name: string
  blob: Blob
  /** For an <img> or <video>. It works as long as somebody holds this record. */
  url: string
}

const urls = new FinalizationRegistry<string>((url) => URL.revokeObjectURL(url))

export function toLocalFile(blob: Blob, name: string): LocalFile {
  const file = { name, blob, url: URL.createObjectURL(blob) }
  urls.register(file, file.url)
  return file
}

/** Android's shell opens either the album or the camera; browsers and iOS let the user choose between them. */
export const mustChooseSource = isNative && !isIos

export interface PickOptions {
  /** On a computer the camera can't be demanded. */
  isCameraOnly?: boolean
}

/** JPEG or PNG pictures; none when the user takes back. Throws a NotAllowedError for a refused camera. */
export async function pickPhotos({
  count,
  isCameraOnly,
}: PickOptions & { count: number }): Promise<LocalFile[]> {
  const photos = await pickFiles(isCameraOnly ? 'image/*' : 'image/jpeg,image/png', isCameraOnly, count > 1)
  // A file dialog knows no limit.
  if (photos.length > count) toast(`最多选择${count}张图片`)
  return photos.slice(0, count)
}

/** Undefined when the user takes back. Throws a NotAllowedError for a refused camera. */
export async function pickVideo({ isCameraOnly }: PickOptions = {}): Promise<LocalFile | undefined> {
  return (await pickFiles('video/*', isCameraOnly))[0]
}

type DialogSettings = { accept: string; multiple: boolean; capture?: 'environment' }

function pickFiles(accept: string, isCameraOnly = false, multiple = false): Promise<LocalFile[]> {
  const pick = () => openDialog({ accept, multiple, ...(isCameraOnly && { capture: 'environment' }) })
  return isCameraOnly && isNative && !isIos ? explainCamera(pick) : pick()
}

async function openDialog(settings: DialogSettings): Promise<LocalFile[]> {
  const input = document.createElement('input')
  Object.assign(input, { type: 'file', hidden: true }, settings)
  // Safari may forget an input that lies nowhere before it answers.
  document.body.append(input)
  await new Promise((resolve) => {
    input.onchange = input.oncancel = resolve
    // Older browsers don't tell that the user took back. He touches the page again, and what he chose would be there.
    addEventListener('pointerdown', () => setTimeout(resolve, 1000), { once: true, capture: true })
    input.click()
  })
  input.remove()
  return [...(input.files ?? [])].map((file) => toLocalFile(file, file.name))
}

/** Android's shell asks for the camera by itself, but without the reason, and a refusal looks like taking back. */
async function explainCamera<T>(shoot: () => Promise<T>): Promise<T> {
  const { Camera } = await import('@capacitor/camera')
  const state = async () => (await Camera.checkPermissions()).camera
  if ((await state()) === 'granted') return shoot()
  const shot = shoot()
  const answer = await askPermission('android.permission.CAMERA', () => shot.then(state))
  if (answer !== 'granted') throw new DOMException('Refused', 'NotAllowedError')
  return shot
}

/** Once is enough: each time the picture loses some of its sharpness. */
const compressed = new WeakSet<LocalFile>()
let turn: Promise<unknown> = Promise.resolve()

/**
 * The picture as a new JPEG, upright and as wide as wanted; `write` adds to it. One after another: a phone has no room
 * for several large photos at once.
 */
export function redraw(
  file: LocalFile,
  widthOf: (image: HTMLImageElement) => number,
  { write, quality = 0.5 }: { write?(pen: CanvasRenderingContext2D): void; quality?: number } = {},
): Promise<LocalFile> {
  const redrawn = turn.then(async () => {
    const image = await loadImage(file.url)
    const canvas = document.createElement('canvas')
    canvas.width = widthOf(image)
    canvas.height = (canvas.width * image.naturalHeight) / image.naturalWidth
    const pen = canvas.getContext('2d')!
    // JPEG knows no transparency; without a ground it turns black.
    pen.fillStyle = '#fff'
    pen.fillRect(0, 0, canvas.width, canvas.height)
    pen.drawImage(image, 0, 0, canvas.width, canvas.height)
    write?.(pen)
    const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality))
    // Safari frees a canvas late, and soon has no room for another.
    canvas.width = canvas.height = 0
    if (!blob) throw new Error('The picture could not be encoded')
    const copy = toLocalFile(blob, file.name.replace(/(\.\w+)?$/, '.jpg'))
    compressed.add(copy)
    return copy
  })
  turn = redrawn.catch(() => {})
  return redrawn
}

/** Unlike `decode`, this leaves the work to the drawing; large photos would be decoded twice. */
export const loadImage = (url: string) =>
  new Promise<HTMLImageElement>((resolve, reject) => {
    const image = new Image()
    image.onload = () => resolve(image)
    image.onerror = () => reject(new Error('The picture could not be read'))
    image.src = url
  })

/** Enough to read a licence on a photo; an old phone can't hold much more. */
const LONGEST_SIDE = 2048

export async function compressImage(file: LocalFile): Promise<LocalFile> {
  if (compressed.has(file)) return file
  return redraw(file, ({ naturalWidth: width, naturalHeight: height }) =>
    Math.min(width, (width * LONGEST_SIDE) / Math.max(width, height)),
  )
}

/** The content as "data:image/jpeg;base64,...". */
export const toDataUrl = (blob: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(blob)
  })

const ALBUM = '鹭航通'

/** Puts a picture or video into the phone's album; a browser downloads it. */
export async function saveToAlbum(blob: Blob, name: string) {
  if (!isNative) {
    const url = URL.createObjectURL(blob)
    Object.assign(document.createElement('a'), { href: url, download: name }).click()
    setTimeout(() => URL.revokeObjectURL(url), 60_000)
    return
  }
  const { Media } = await import('@capacitor-community/media')
  const options = {
    path: await toDataUrl(blob),
    fileName: name.replace(/\.\w+$/, ''),
    albumIdentifier: isIos ? undefined : await androidAlbum(),
  }
  await (blob.type.startsWith('video/') ? Media.saveVideo(options) : Media.savePhoto(options))
}

async function androidAlbum() {
  const { Media } = await import('@capacitor-community/media')
  // Refused when the album is there already.
  await Media.createAlbum({ name: ALBUM }).catch(() => {})
  return `${(await Media.getAlbumsPath()).path}/${ALBUM}`
}
