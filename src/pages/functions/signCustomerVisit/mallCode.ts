/*
 * Fetches a shop's mall code, shows it in an overlay, and can draw it on a poster that becomes a
 * local JPEG file. showMallCode asks for the code and hands it to the overlay; drawMallPoster
 * takes such a code and paints ground, header, texts and picture in that order, since later
 * strokes cover earlier ones. Positions are in a fixed 520 by 764 space, whatever the screen's
 * density.
 */
import { createMallCode, type VisitedShop } from '@/api/visits'
import { fetchImage } from '@/platform/fetchFile'
import { toast } from '@/platform/feedback'
import { loadImage, toLocalFile, type LocalFile } from '@/platform/media'
import { fetchOverlay } from '@/runtime/overlay'
import { hold } from '@/runtime/waiting'
import { inMall } from '@/store/mall'
import { readUser } from '@/store/session'

const WIDTH = 520
const HEIGHT = 764
const SUPPORT = `鹭航通提供技术支持 ${import.meta.env.VITE_HOTLINE}`

/** Shows a code that opens the mall for this shop, to be scanned or saved. */
export async function showMallCode(shop: VisitedShop) {
  const { id: userId, userName } = readUser() ?? {}
  const { id: customerId, enterpriseCode } = shop
  const work = inMall(() => createMallCode({ customerId, userId, userName, enterpriseCode }))
  // A failed request becomes an empty code and so ends in the same toast as an empty answer.
  // Undefined is left for `hold` itself and ends without a message.
  const code = await hold(work.catch(() => ''))
  if (code === undefined) return
  if (!code) return toast('该功能尚未开发，尽请期待')
  await fetchOverlay(() => import('./MallCode.vue'), { shop, code })
}

/** One line of a text; what is too long ends with "...". */
export function fitted(text: string, width: number, measure: (text: string) => number): string {
  let line = ''
  for (const letter of text) {
    // The last letter that fitted gives way to the dots: with letters 32 wide, 15 fit into 480,
    // and a 16th leaves 14 and "...". The test on `line` lets the first letter in however wide it
    // is.
    if (line && measure(line + letter) > width) return `${line.slice(0, -1)}...`
    line += letter
  }
  return line
}

/** The code on a poster of the enterprise. */
export async function drawMallPoster(
  { customerName, enterpriseName = '' }: VisitedShop,
  code: string,
): Promise<LocalFile> {
  const picture = await (code.startsWith('http') ? fetchImage(code) : loadImage(code))
  const canvas = document.createElement('canvas')
  canvas.width = WIDTH * devicePixelRatio
  canvas.height = HEIGHT * devicePixelRatio
  const pen = canvas.getContext('2d')!
  // Setting a canvas's size resets its pen, so the scale has to come after both sizes.
  pen.scale(devicePixelRatio, devicePixelRatio)
  // JPEG knows no transparency, so the whole sheet is painted white first.
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, WIDTH, HEIGHT)
  drawHeader(pen)

  const write = (text: string, y: number, font: string, colour: string) => {
    // The font must be set before `fitted` runs, because measureText measures in the current font.
    pen.font = `${font} sans-serif`
    pen.fillStyle = colour
    pen.fillText(
      fitted(text, 480, (part) => pen.measureText(part).width),
      WIDTH / 2,
      y,
    )
  }
  pen.font = '16px sans-serif'
  pen.fillStyle = '#fff'
  // Written before textAlign changes, so x = 20 is the left edge here; for the later texts x is
  // the middle.
  pen.fillText(SUPPORT, 20, 38)
  pen.textAlign = 'center'
  write(customerName, 118, 'bold 32px', '#fff')
  pen.drawImage(picture, 93, 188, 334, 334)
  drawStrip(pen)
  const { userName, phone } = readUser() ?? {}
  write(enterpriseName, 638, '24px', '#333333')
  write([userName, phone].filter(Boolean).join('/'), 673, '24px', '#333333')
  write('提示：此码只用于指定客户', 739, '16px', '#999999')

  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', 1))
  if (!blob) throw new Error('The poster could not be exported')
  return toLocalFile(blob, `mall-${Date.now()}.jpg`)
}

function drawHeader(pen: CanvasRenderingContext2D) {
  const ground = pen.createLinearGradient(0, 0, WIDTH, 151)
  ground.addColorStop(0, '#0073df')
  ground.addColorStop(1, '#2f93f0')
  pen.fillStyle = ground
  pen.fillRect(0, 0, WIDTH, 151)
}

/** Parts the code from the names under it. */
function drawStrip(pen: CanvasRenderingContext2D) {
  pen.fillStyle = '#e6f2fe'
  pen.fillRect(20, 555, WIDTH - 40, 2)
}
