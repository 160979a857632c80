/** What a printer makes of the bytes that it gets, line by line. */
export type Block =
  | { kind: 'text'; text: string; align: number }
  | { kind: 'barCode'; code: string; moduleWidth: number; height: number }
  | { kind: 'qrCode'; code: string; moduleSize: number }
  /** Rows of dots, 1 for a black one. */
  | { kind: 'picture'; rows: number[][] }

const [ESC, GS, LINE_FEED] = [0x1b, 0x1d, 0x0a]
const decoder = new TextDecoder('gbk')
const textOf = (bytes: readonly number[]) => decoder.decode(Uint8Array.from(bytes))
/**
 * The highest bit comes first, as the leftmost dot: 0x80 gives 1 and seven zeros.
 */
const bitsOf = (bytes: readonly number[]) =>
  bytes.flatMap((byte) => Array.from({ length: 8 }, (_, bit) => (byte >> (7 - bit)) & 1))

/** Reads ESC/POS, with pages of CPCL among the lines. An unknown command is an error: paper would show rubbish. */
export function readStrip(bytes: readonly number[], columns: number): Block[] {
  const blocks: Block[] = []
  let line: number[] = []
  let used = 0
  let align = 0
  // The alignment that held at the line's first character; a change in mid-line counts from the
  // next line on.
  let lineAlign = 0
  let moduleWidth = 3
  let height = 60
  let moduleSize = 3
  let qrCode = ''
  let at = 0

  // The start is read before `at` moves on. Past the end the piece is just shorter, hence the
  // defaults of 0 where lengths are read.
  const take = (count: number) => bytes.slice(at, (at += count))
  function endLine() {
    blocks.push({ kind: 'text', text: textOf(line), align: lineAlign })
    line = []
    used = 0
  }
  /** Pictures and codes begin on a line of their own. */
  const endText = () => void (line.length && endLine())

  function put(character: number[]) {
    // A full line breaks only when another character comes, so a line feed right after column 32
    // adds no empty line. A two-byte character at column 31 of 32 moves down whole.
    if (used + character.length > columns) endLine()
    if (!line.length) lineAlign = align
    line.push(...character)
    used += character.length
  }

  function command() {
    const [lead, name] = take(2)
    if (lead === ESC && name === 0x40) align = 0
    else if (lead === ESC && name === 0x61) align = take(1)[0]!
    else if (lead === GS && name === 0x77) moduleWidth = take(1)[0]!
    else if (lead === GS && name === 0x68) height = take(1)[0]!
    else if (lead === GS && name === 0x6b) {
      // The byte before the length is skipped.
      const [, length = 0] = take(2)
      endText()
      blocks.push({ kind: 'barCode', code: textOf(take(length)), moduleWidth, height })
    } else if (lead === GS && name === 0x76) {
      // The width counts bytes, low byte first: 48 and 0 make rows of 384 dots.
      const [, , low = 0, high = 0, rows = 0, moreRows = 0] = take(6)
      endText()
      for (let row = rows + 256 * moreRows; row > 0; row--) addRow(bitsOf(take(low + 256 * high)))
    } else if (lead === GS && name === 0x28) {
      const [, low = 0, high = 0] = take(3)
      // The length covers the two bytes before the data as well. Size (0x43) and text (0x50) are
      // kept until 0x51 draws the code; other tasks are passed over.
      const [, task, ...rest] = take(low + 256 * high)
      if (task === 0x43) moduleSize = rest[0]!
      if (task === 0x50) qrCode = textOf(rest.slice(1))
      if (task !== 0x51) return
      endText()
      blocks.push({ kind: 'qrCode', code: qrCode, moduleSize })
    } else throw new Error(`The printer doesn't know the command ${lead} ${name} at ${at - 2}`)
  }

  /** Rows follow each other without a gap. */
  function addRow(row: number[]) {
    const last = blocks.at(-1)
    // A picture sent in several commands thus becomes one block, as long as no other block comes
    // between.
    if (last?.kind === 'picture') last.rows.push(row)
    else blocks.push({ kind: 'picture', rows: [row] })
  }

  while (at < bytes.length) {
    const byte = bytes[at]!
    if (byte === ESC || byte === GS) command()
    else if (byte === LINE_FEED) {
      at++
      // With no text waiting this adds an empty block, which keeps the blank line on the paper.
      endLine()
    } else if (byte === 0x21 && !line.length && textOf(bytes.slice(at, at + 3)) === '! 0') {
      const end = Buffer.from(bytes).indexOf('\nPRINT\n', at)
      // A page without its end draws nothing, and reading stops there.
      if (end < 0) break
      blocks.push(...readPage(textOf(take(end - at))))
      take('\nPRINT\n'.length)
    } else put(take(byte > 0x80 ? 2 : 1))
  }
  // Text without a closing line feed still gets its block.
  endText()
  return blocks
}

function readPage(page: string): Block[] {
  // A page gives one block at most: a bar code is looked for first, then a QR code, then a
  // picture. The five numbers before the bar code's text are skipped.
  const [, barCode] = /^B 128 (?:\d+ ){5}(.*)$/m.exec(page) ?? []
  if (barCode !== undefined) return [{ kind: 'barCode', code: barCode, moduleWidth: 2, height: 60 }]
  const [, size, qrCode] = /^B QR .*U (\d+)\nMA,(.*)$/m.exec(page) ?? []
  if (qrCode !== undefined) return [{ kind: 'qrCode', code: qrCode, moduleSize: Number(size) }]
  const [, width, dots = ''] = /^EG (\d+) \d+ \d+ \d+ ([\da-f]*)$/m.exec(page) ?? []
  if (!width) return []
  const bytes = (dots.match(/../g) ?? []).map((byte) => parseInt(byte, 16))
  const rows = []
  // The width counts bytes here too, so 48 takes 96 hex digits for a row.
  for (let at = 0; at < bytes.length; at += Number(width))
    rows.push(bitsOf(bytes.slice(at, at + Number(width))))
  return [{ kind: 'picture', rows }]
}
