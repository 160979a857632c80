/*
 * Prints with the app's own `Printer` and reads the bytes back as blocks, in ESC and in CPCL,
 * expecting the same texts, codes and picture of both. A second test runs the made-up Bluetooth
 * printer from its source text and asks for its devices.
 */
import { expect, test } from 'vitest'
import { Printer } from '@/domain/print/printer'
import { madeUpBluetooth } from './bluetooth.ts'
import { readStrip } from './strip.ts'

const PICTURE = { data: new Uint8ClampedArray(8 * 2 * 4), width: 8, height: 2 }

test.each(['ESC', 'CPCL'] as const)('a strip of %s shows texts, codes and pictures', (language) => {
  const printer = new Printer(language).setPaperWidth(58)
  printer.oneLine('合计：', '80.00').newLine().printText('超过一行的商品名称会在纸边换行')
  printer.newLine().printBarCode(3, 60, '6900000442036')
  printer.newLine().printQRCode(10, 'https://example.com').newLine().printImage(PICTURE)

  const blocks = readStrip(printer.queue, 32)
  const texts = blocks.flatMap((block) => (block.kind === 'text' && block.text ? [block.text] : []))
  // The blanks fill the line to 32 columns: 6 for the label, 21 blanks, 5 for the amount.
  expect(texts).toEqual([`合计：${' '.repeat(21)}80.00`, '超过一行的商品名称会在纸边换行'])
  expect(blocks).toContainEqual(expect.objectContaining({ kind: 'barCode', code: '6900000442036' }))
  expect(blocks).toContainEqual(expect.objectContaining({ kind: 'qrCode', code: 'https://example.com' }))
  expect(blocks.at(-1)).toEqual({ kind: 'picture', rows: [Array(8).fill(1), Array(8).fill(1)] })
})

test('the made-up printer needs nothing but the page', async () => {
  // Built from text, the function sees globals but no imports, as in the page.
  new Function(`(${madeUpBluetooth})()`)()
  const { bluetooth } = navigator as Navigator & { bluetooth: { getDevices(): Promise<unknown[]> } }
  expect(await bluetooth.getDevices()).toHaveLength(3)
})
