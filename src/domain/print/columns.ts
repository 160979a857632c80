import { gbk } from './gbk'

/** Names and remarks are typed by people; a control character in them would be a command. */
export const printable = (text: string) => text.replace(/(?!\n)\p{Cc}/gu, '')

/** The same for what has to stay in one line, like a code. */
export const inOneLine = (text: string) => text.replace(/\p{Cc}/gu, '')

/** Columns that a text takes on paper: a character is as wide there as it is long in bytes. */
export const textWidth = (text: string) => gbk(printable(text)).length

/** Whole millimetres of so many pixels on a screen. */
export const millimetresOf = (pixels: number, dpi = 96) => Math.floor((pixels * 25.4) / dpi)
/** Columns that find room on paper of this width. */
export const columnsOf = (millimetres: number) => Math.floor(0.52 * millimetres)

export const spaces = (count: number) => ' '.repeat(Math.max(0, Math.floor(count)))

/** The text in pieces no wider than the line. */
export function piecesOf(text: string, width: number) {
  const pieces: string[] = []
  let free = 0
  for (const character of text) {
    const size = textWidth(character)
    if (!pieces.length || size > free) {
      pieces.push('')
      free = width
    }
    pieces[pieces.length - 1] += character
    free -= size
  }
  return pieces
}

/** The text of a table cell in pieces exactly as wide as the column. */
export function cellPieces(text: string, width: number) {
  const pieces: string[] = []
  let piece = ''
  let free = width
  const close = () => {
    pieces.push(piece + spaces(free))
    piece = ''
    free = width
  }
  for (const character of text) {
    const size = textWidth(character)
    if (size > free) close()
    piece += character
    free -= size
    if (free === 0) close()
  }
  if (free !== width) close()
  return pieces
}
