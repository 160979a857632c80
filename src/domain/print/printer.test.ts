/*
 * Checks what `Printer` writes, down to single bytes, together with the character table and the
 * column widths it relies on. `text` reads the queue as plain text to compare layouts, and `bytes`
 * gives the encoded queue as hex to compare commands.
 */
import { expect, test } from 'vitest'
import { gbk } from './gbk'
import { columnsOf, millimetresOf, textWidth } from './columns'
import { Printer } from './printer'

/**
 * "Android" keeps alignment bytes out of the text; width 58 gives 32 columns.
 */
const text = (write: (printer: Printer) => unknown, width = 58) => {
  const printer = new Printer('ESC', 'Android').setPaperWidth(width)
  write(printer)
  return printer.queue_data.join('')
}
const bytes = (write: (printer: Printer) => unknown, language: 'ESC' | 'CPCL' = 'ESC') => {
  const printer = new Printer(language).setPaperWidth(58)
  write(printer)
  // Only the reset at the very start is removed. Codes and pictures send one of their own, which
  // stays visible in the expected bytes.
  return Buffer.from(printer.encode()).toString('hex').replace(/^1b40/, '')
}

test('every character of GBK survives the way to bytes and back', () => {
  // Characters that turn into the square cannot come back and are left out, as is `¥`, which is
  // printed as its full-width form.
  const all = Array.from({ length: 0xffff }, (_, code) => String.fromCharCode(code)).filter(
    (character) => gbk(character).length === 2 && character !== '¥' && `${gbk(character)}` !== `${gbk('□')}`,
  )
  expect(all.length).toBeGreaterThan(21000)
  expect(new TextDecoder('gbk').decode(Uint8Array.from(gbk(all.join(''))))).toBe(all.join(''))
})

test.each([
  ['a euro', '€5', '\x805'],
  ['what GBK lacks', 'ñ😀', '□□'],
  ['the other yen sign', '¥12', '￥12'],
  ['narrow and unbreakable spaces', 'A\u00a0B\u2009C\u202fD', 'A B C D'],
  ['signs without width', '\ufeff阿\u200b明\u200d\u2060商\u00ad行\ufe0f\u202c', '阿明商行'],
  ['a heart from a chat', '❤\ufe0f', '□'],
])('%s on paper', (_, typed, printed) => {
  // '\x80' marks the single byte of the euro sign; the other signs go through the table.
  const bytes = [...printed].flatMap((sign) => (sign === '\x80' ? 0x80 : gbk(sign)))
  expect(gbk(typed)).toEqual(bytes)
  // Padding is computed from `textWidth`, so a width that differs from the byte count would shift
  // the right edge.
  expect(textWidth(typed)).toBe(bytes.length)
})

test('control characters are no commands', () => {
  // Escape and tab vanish, while the newline stays and counts as a column: 32 − 3 − 3 leaves 26
  // spaces.
  expect(text((printer) => printer.oneLine('A\x1b@\tB', '1\r\n2'))).toBe(`A@B${' '.repeat(26)}1\n2`)
  // The length byte is 2: the newline is dropped before the content is counted.
  expect(bytes((printer) => printer.printBarCode(3, 60, '1\n2'))).toContain('6b49023132')
  // CPCL reads commands line by line, so a newline in the content would turn its 'PRINT' into a
  // command.
  expect(bytes((printer) => printer.printQRCode(6, '1\nPRINT\n'), 'CPCL')).toContain(
    Buffer.from('MA,1PRINT\nENDQR').toString('hex'),
  )
})

// All cases use 32 columns. A left text of 40 wraps and leaves 24 in its second line: a right text
// of 23 fits after one space, while one of 24 would touch it and moves to its own line.
test.each<[string, (printer: Printer) => unknown, string[]]>([
  ['two texts', (p) => p.oneLine('水 550ml×24瓶', '折扣：12'), ['水 550ml×24瓶          折扣：12']],
  ['two that do not fit', (p) => p.oneLine('a'.repeat(30), 'bbb'), ['a'.repeat(30), 'bbb']],
  [
    'a wrapped left one',
    (p) => p.oneLine('a'.repeat(40), 'b'.repeat(23)),
    ['a'.repeat(32), `aaaaaaaa ${'b'.repeat(23)}`],
  ],
  [
    'a right one without room',
    (p) => p.oneLine('a'.repeat(40), 'b'.repeat(24)),
    ['a'.repeat(32), 'a'.repeat(8), 'b'.repeat(24)],
  ],
  [
    'three',
    (p) => p.threeLine('a'.repeat(10), 'b'.repeat(6), 'c'.repeat(5)),
    ['aaaaaaaaaa     bbbbbb      ccccc'],
  ],
  [
    'three, the first wrapped',
    (p) => p.threeLine('a'.repeat(40), 'bb', 'cc'),
    ['a'.repeat(32), 'aaaaaaaa          bb          cc'],
  ],
  ['four', (p) => p.fourLine('aaaaa', 'bbbbb', 'ccccc', 'dddddd'), ['aaaaa   bbbbb   ccccc   dddddd']],
  [
    'four on two lines',
    (p) => p.fourLine('a'.repeat(20), 'bb', 'c'.repeat(20), 'dd'),
    [`${'a'.repeat(20)}          bb`, `${'c'.repeat(20)}          dd`],
  ],
  ['a title', (p) => p.printTextFill('销售单', '*'), [`${'*'.repeat(13)}销售单${'*'.repeat(13)}`]],
  ['a title as wide as the line', (p) => p.printTextFill('单'.repeat(16), '*'), ['单'.repeat(16)]],
])('%s in columns', (_, write, lines) => expect(text(write).split('\n')).toEqual(lines))

test('widths of paper and screen in columns', () => {
  expect([columnsOf(58), columnsOf(241), columnsOf(millimetresOf(100))]).toEqual([30, 125, 13])
})

test('a table keeps its borders straight', () => {
  // The widths and four borders make 33, one too many, so the last column shrinks from 10 to 9.
  const lines = text((printer) =>
    printer.printTable(
      [
        ['a'.repeat(25), '销'.repeat(7) + 'b', '售价'],
        ['x', null],
      ],
      [9, 10, 10],
      true,
    ),
  ).split('\n')
  expect(lines).toEqual([
    '+---------+----------+---------+',
    '|aaaaaaaaa|销销销销销|售价     |',
    '|aaaaaaaaa|销销b     |         |',
    '|aaaaaaa  |          |         |',
    '+---------+----------+---------+',
    '|x        |          |         |',
    '+---------+----------+---------+',
  ])
  expect(new Set(lines.map(textWidth))).toEqual(new Set([32]))
})

test('commands', () => {
  // 10 × 2 dots: the first row black, the second as light as the threshold.
  const data = new Uint8ClampedArray(80).fill(180).fill(0, 0, 40)
  const picture = { data, width: 10, height: 2 }

  expect(bytes((printer) => printer.printText('A销'))).toBe('1b610041cffa')
  expect(bytes((printer) => printer.printBarCode(3, 60, '123'))).toBe(
    '1b401b61011d77031d683c1d6b49033132331b6100',
  )
  // The size counts three bytes besides the content: 303 is 0x012f, sent low byte first as 2f 01.
  expect(bytes((printer) => printer.printQRCode(10, 'x'.repeat(300)))).toContain(
    '1d286b2f01315030' + '78'.repeat(300),
  )
  const row = '1b401b61011d76300002000100'
  // Ten dots fill two bytes, ffc0, with six empty bits at the end. The second row is equally
  // black, so a dot exactly at the threshold is printed.
  expect(bytes((printer) => printer.printImage(picture))).toBe(`${row}ffc0${row}ffc0`)
  // The picture starts at (464 − 10) / 2 − 24 = 203.
  expect(
    Buffer.from(
      bytes((printer) => printer.printText('A').printImage(picture).printBarCode(3, 60, '123'), 'CPCL'),
      'hex',
    ).toString(),
  ).toBe(
    'A! 0 200 200 210 1\nCENTER\nEG 2 2 203 0 ffc00000\nFORM\nPRINT\n' +
      '! 0 200 200 60 1\nCENTER\nB 128 1 1 60 0 0 123\nFORM\nPRINT\n',
  )
})
