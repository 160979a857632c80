/*
 * Drives the Bluetooth LE printer against a mocked plugin, which keeps in `paper` one entry for
 * each write that succeeds. Each write takes one entry off the front of `failures`, and
 * `disconnect` plays a printer that goes away. The printer is a single object of its module, so
 * its connection outlives a test and is closed before the next.
 */
import { BleClient } from '@capacitor-community/bluetooth-le'
import { beforeEach, expect, test, vi } from 'vitest'
import { bluetoothPrinter as printer } from './bluetooth'

vi.mock('@capacitor-community/bluetooth-le')

const service = (uuid: string, ...characteristics: [uuid: string, ...properties: string[]][]) => ({
  uuid,
  characteristics: characteristics.map(([id, ...names]) => ({
    uuid: id,
    properties: Object.fromEntries(names.map((name) => [name, true])),
  })),
})
/**
 * A takes bytes but can't answer. In B, c doesn't confirm, so d is the first that fits.
 */
const SERVICES = [
  service('A', ['a', 'write']),
  service('B', ['b', 'notify'], ['c', 'writeWithoutResponse'], ['d', 'write'], ['e', 'write']),
]

let paper: number[][]
/** What goes wrong with the writes to come. */
let failures: (string | undefined)[]
let disconnect: () => void

beforeEach(async () => {
  paper = []
  failures = []
  await printer.close()
  const client = vi.mocked(BleClient)
  client.isEnabled.mockResolvedValue(true)
  client.getDevices.mockResolvedValue([{ deviceId: 'P' }])
  client.disconnect.mockResolvedValue()
  client.connect.mockImplementation(async (id, lost) => void (disconnect = () => lost?.(id)))
  client.getServices.mockResolvedValue(SERVICES as never)
  // Records the whole buffer behind the view: a piece that merely pointed into the 41 bytes would
  // show up as 41, not 20.
  client.write.mockImplementation(async (_device, _service, _characteristic, { buffer }) => {
    const failure = failures.shift()
    if (failure) throw new Error(failure)
    paper.push([...new Uint8Array(buffer)])
  })
})

const bytes = (count: number) => Uint8Array.from({ length: count }, (_, at) => at)

test('it writes to the first service that confirms and answers', async () => {
  expect(await printer.connect('P')).toEqual({ deviceId: 'P', serviceId: 'B', writeId: 'd' })
  vi.mocked(BleClient.getServices).mockResolvedValue([SERVICES[0]] as never)
  // Without this, connecting to P again would return the present address and never look at the
  // services.
  await printer.close()
  await expect(printer.connect('P')).rejects.toMatchObject({ code: 10005 })
})

const REFUSED = 'Writing characteristic failed.'
// An empty fault lets a write pass. In the second row the first piece passes, and the next is
// refused twice and goes out at its third try: five writes, three pieces.
test.each([
  ['20 bytes at a time', 41, [], [20, 20, 1], undefined],
  ['a refused piece again, and only that', 41, ['', REFUSED, REFUSED], [20, 20, 1], undefined],
  ['no piece for a fourth time', 41, ['', REFUSED, REFUSED, REFUSED], [20], 10007],
  ['nothing after a lost connection', 41, ['', 'Not connected to device.'], [20], 10006],
  ['nothing after a lost answer', 41, ['', 'Write timeout.'], [20], 10012],
])('it writes %s', async (_, count, faults, pieces, code) => {
  await printer.connect('P')
  failures = faults
  const writing = printer.write(bytes(count))
  if (code) await expect(writing).rejects.toMatchObject({ code })
  else await writing
  expect(paper.map((piece) => piece.length)).toEqual(pieces)
  expect(paper.flat()).toEqual([...bytes(count)].slice(0, paper.flat().length))
})

test('a printer that went unnoticed is connected anew for the next receipt', async () => {
  await printer.connect('P')
  failures = ['Not connected to device.']
  await expect(printer.write(bytes(1))).rejects.toMatchObject({ code: 10006 })
  // Forgets the calls so far but keeps the mocked behaviour, so only the new connection is
  // counted.
  vi.mocked(BleClient.connect).mockClear()
  await printer.connect('P')
  await printer.write(bytes(1))
  expect(BleClient.connect).toHaveBeenCalledOnce()
  expect(paper).toEqual([[0]])
})

test('only the connected printer can be lost', async () => {
  const lost = vi.fn()
  const stop = printer.onLost(lost)
  await printer.connect('P')
  // Connecting to Q replaces `disconnect`, so P's is kept to report its loss late.
  const leaveFirst = disconnect
  await printer.connect('Q')
  leaveFirst()
  expect(lost).not.toHaveBeenCalled()
  disconnect()
  expect(lost).toHaveBeenCalledExactlyOnceWith('Q')
  stop()
})
