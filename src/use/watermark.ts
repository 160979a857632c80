import { layOutWatermark, type PhotoFacts } from '@/domain/watermark'
import { showLoading } from '@/platform/feedback'
import { redraw, type LocalFile } from '@/platform/media'
import { readUser } from '@/store/session'
import { readVisit } from '@/store/visit'

/** The widest phone, in points: on a larger screen the letters would be too small for the picture. */
const WIDEST = 540
const FONT = 'px sans-serif'

/**
 * A copy of the photo with time, photographer, place and shop in its lower left corner. The shop is the one that is
 * being visited, unless another is given. Throws when the photo can't be read.
 */
export function getWatermarkV2(
  photo: LocalFile,
  facts: PhotoFacts,
  { isSilent = false } = {},
): Promise<LocalFile> {
  const closeLoading = isSilent ? undefined : showLoading('正在绘制水印...')
  const allFacts = {
    ...facts,
    userName: readUser()?.userName,
    customerName: facts.customerName ?? readVisit().customerName,
  }
  return redraw(photo, () => 2 * Math.min(innerWidth, WIDEST), {
    write: (pen) => drawWatermark(pen, allFacts),
  }).finally(closeLoading)
}

function drawWatermark(pen: CanvasRenderingContext2D, facts: PhotoFacts) {
  const { width, height } = pen.canvas
  pen.font = 14 + FONT
  const { lines, badgeTop, proof, scale } = layOutWatermark(
    facts,
    new Date(),
    pen.canvas,
    (text) => pen.measureText(text).width,
  )
  pen.translate(0, (1 - scale) * height)
  pen.scale(scale, scale)

  const write = (text: string, x: number, y: number, size: number, colour = '#FFFFFF') => {
    pen.font = size + FONT
    pen.fillStyle = colour
    // A name that is too long is drawn closer, not cut.
    const room = width / scale - x - 20
    pen.strokeText(text, x, y, room)
    pen.fillText(text, x, y, room)
  }
  Object.assign(pen, { shadowOffsetX: 3, shadowOffsetY: 3, shadowBlur: 8, shadowColor: 'rgba(0,0,0,0.3)' })
  // On a white wall the shadow alone doesn't make white letters readable.
  Object.assign(pen, { strokeStyle: 'rgba(0,0,0,0.4)', lineWidth: 6, lineJoin: 'round' })
  for (const { text, x, y } of lines) write(text, x, y, 28)
  if (proof) {
    write(proof, 64, height - 44, 24)
    drawShield(pen, 18, height - 80)
  }
  Object.assign(pen, { shadowColor: 'transparent', strokeStyle: 'transparent' })

  if (!facts.picType) return
  pen.font = 30 + FONT
  const typeWidth = pen.measureText(facts.picType).width
  drawRoundedRect(pen, 30, badgeTop, 159 + typeWidth, 54, '#FFFFFF')
  drawRoundedRect(pen, 38, badgeTop + 7, 125, 40, '#FE2948')
  write('拍照类型', 48, badgeTop + 36, 26)
  write(facts.picType, 171, badgeTop + 37, 30, '#333333')
}

/** `roundRect` is younger than the phones in use. */
function drawRoundedRect(
  pen: CanvasRenderingContext2D,
  x: number,
  y: number,
  width: number,
  height: number,
  colour: string,
  radius = 8,
) {
  const [right, bottom] = [x + width, y + height]
  pen.beginPath()
  pen.moveTo(x + radius, y)
  pen.arcTo(right, y, right, bottom, radius)
  pen.arcTo(right, bottom, x, bottom, radius)
  pen.arcTo(x, bottom, x, y, radius)
  pen.arcTo(x, y, right, y, radius)
  pen.fillStyle = colour
  pen.fill()
}

/** 48 wide and 56 high, with a tick. */
function drawShield(pen: CanvasRenderingContext2D, x: number, y: number) {
  pen.translate(x, y)
  pen.fillStyle = '#1BB3A1'
  pen.fill(new Path2D('M24 4 43 11V27C43 40 35 48 24 52 13 48 5 40 5 27V11Z'))
  Object.assign(pen, { strokeStyle: '#FFFFFF', lineWidth: 4, lineCap: 'round', lineJoin: 'round' })
  pen.stroke(new Path2D('M15 28 22 35 34 21'))
  pen.translate(-x, -y)
}
