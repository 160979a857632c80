/** What is printed for a character that GBK lacks. Names from chats are full of signs that nobody sees. */
function standIn(character: string) {
  if (character === '¥') return '￥'
  if (/\p{Zs}/u.test(character)) return ' '
  return /[\p{Cf}\p{M}]/u.test(character) ? '' : '□'
}

let codes: Uint16Array | undefined

/** The platform only reads GBK: so it reads every pair of bytes once, and the table is the way back. */
function readCodes() {
  const pairs: number[] = []
  for (let lead = 0x81; lead < 0xff; lead++)
    for (let trail = 0x40; trail < 0xff; trail++) pairs.push((lead << 8) | trail)

  // A pair without a character would swallow what follows it: each has a line of its own.
  const bytes = new Uint8Array(3 * pairs.length).fill(0x0a)
  for (const [at, pair] of pairs.entries()) {
    bytes[3 * at] = pair >> 8
    bytes[3 * at + 1] = pair & 0xff
  }
  const characters = new TextDecoder('gbk').decode(bytes).split('\n')

  const table = new Uint16Array(0x10000)
  for (let code = 0; code < 0x80; code++) table[code] = code
  table['€'.charCodeAt(0)] = 0x80
  for (const [at, pair] of pairs.entries()) {
    const character = characters[at]!
    if (character.length === 1 && character !== '\ufffd') table[character.charCodeAt(0)] ||= pair
  }
  return table
}

/** The text as Chinese printers read it: one byte for ASCII, two for a Chinese character. */
export function gbk(text: string): number[] {
  codes ??= readCodes()
  const bytes: number[] = []
  for (const character of text) {
    const code = codes[character.codePointAt(0)!]
    if (!code) bytes.push(...gbk(standIn(character)))
    else if (code > 0xff) bytes.push(code >> 8, code & 0xff)
    else bytes.push(code)
  }
  return bytes
}
