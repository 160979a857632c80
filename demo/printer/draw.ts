import { encode } from 'uqr'
import { code128 } from './code128.ts'
import { readStrip, type Block } from './strip.ts'

/** Dots that a letter takes; a Chinese character takes two of them. */
const CELL = 12
const LINE = 30
const EDGE = 24

const escaped = (text: string) => text.replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`)
/** As on paper: the printer's alphabet has two bytes for all but ASCII. */
const cellsOf = (character: string) => (character.charCodeAt(0) < 0x80 ? 1 : 2)

/** The paper strip that a printer with so many dots in a line makes of these bytes, as an SVG picture. */
export function drawStrip(bytes: readonly number[], dots: number): string {
  let y = EDGE
  const parts = readStrip(bytes, dots / CELL).map((block) => {
    const { height, content } = draw(block, dots)
    const part = `<g transform="translate(0 ${y})">${content}</g>`
    y += height
    return part
  })
  const [width, height] = [dots + 2 * EDGE, y + EDGE]
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${-EDGE} 0 ${width} ${height}" width="${width}"
  font-family="'Noto Sans Mono CJK SC', monospace" font-size="21" shape-rendering="crispEdges">
  <path fill="#fff" d="M${-EDGE} 0h${width}v${height}h${-width}z"/>${parts.join('')}</svg>`
}

function draw(block: Block, dots: number): { height: number; content: string } {
  if (block.kind === 'text') return { height: LINE, content: drawText(block, dots) }
  if (block.kind === 'picture') return drawDots(block.rows, 1, 1, dots)
  if (block.kind === 'barCode') {
    const bars = code128(block.code)
    const width = Math.max(1, Math.min(block.moduleWidth, Math.floor(dots / bars.length)))
    return drawDots([bars], width, block.height, dots)
  }
  const { data, size } = encode(block.code, { ecc: 'M' })
  const module = Math.max(1, Math.min(block.moduleSize, Math.floor(dots / size)))
  return drawDots(
    data.map((row) => row.map(Number)),
    module,
    module,
    dots,
  )
}

/** Each character stands where the printer's head would put it, whatever the font. */
function drawText({ text, align }: Extract<Block, { kind: 'text' }>, dots: number) {
  const characters = [...text]
  const width = CELL * characters.reduce((sum, character) => sum + cellsOf(character), 0)
  let x = ((dots - width) * align) / 2
  const places = characters.map((character) => {
    const place = x
    x += CELL * cellsOf(character)
    return place
  })
  return `<text xml:space="preserve" y="22" x="${places.join(' ')}">${escaped(text)}</text>`
}

/** In the middle of the paper. */
function drawDots(rows: readonly number[][], width: number, height: number, dots: number) {
  const left = Math.floor((dots - (rows[0]?.length ?? 0) * width) / 2)
  const path = rows.flatMap((row, y) =>
    row.flatMap((dot, x) =>
      dot ? [`M${left + x * width} ${y * height}h${width}v${height}h-${width}z`] : [],
    ),
  )
  return { height: rows.length * height, content: `<path d="${path.join('')}"/>` }
}
