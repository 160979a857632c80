/*
 * Runs the serial printer against a made-up plugin that logs each call that succeeds. Every test
 * makes its own port, and with it a connection state of its own.
 */
import { expect, test, vi } from 'vitest'
import { serialPort, type SerialPlugin } from './serial'

vi.mock('./adapter')

function madeUpPlugin() {
  const log: string[] = []
  const plugin: SerialPlugin = {
    listPaired: async () => ({ devices: [{ name: '佳博', address: 'A' }] }),
    connect: async ({ address }) => {
      if (address === 'off') throw new Error('read failed, socket might closed')
      log.push(`connect ${address}`)
    },
    write: async ({ data }) => {
      // After "close" and "connect A" there is room for three pieces; the fourth write fails.
      if (log.length > 4) throw new Error('Broken pipe')
      log.push(atob(data))
    },
    close: async () => void log.push('close'),
  }
  return { log, port: serialPort(plugin) }
}
const bytes = (text: string) => new TextEncoder().encode(text)

test('a receipt goes out in small pieces over one connection', async () => {
  const { log, port } = madeUpPlugin()
  expect(await port.connect('A')).toEqual({ deviceId: 'A', serviceId: 'real', writeId: 'real' })
  await port.connect('A')
  await port.write(bytes('0123456789abcdefghijklmno'))
  // The "close" comes from the first connect, which closes before it opens; the second connect to
  // A leaves no trace.
  expect(log).toEqual(['close', 'connect A', '0123456789', 'abcdefghij', 'klmno'])
})

test('a printer that has gone is connected anew, and one that is off is said to be', async () => {
  const { log, port } = madeUpPlugin()
  await port.connect('A')
  await expect(port.write(bytes('x'.repeat(50)))).rejects.toMatchObject({ code: 10006 })
  // The failed write has dropped the connection, so this one is refused before it reaches the
  // plugin.
  await expect(port.write(bytes('x'))).rejects.toMatchObject({ code: 10006 })
  await port.connect('A')
  expect(log.filter((entry) => entry === 'connect A')).toHaveLength(2)
  await expect(port.connect('off')).rejects.toThrow('设备连接失败')
})
