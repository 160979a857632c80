import type { ScanResult } from '@capacitor-community/bluetooth-le'
import { isNative } from '../device'
import { loadPlugin, needAdapter } from './adapter'
import { PrinterError, type FoundPrinter, type PrinterAddress, type PrinterPort } from './port'
import { PRINTER_SERVICES, writableOf } from './services'

/** What every printer takes at once. */
const PIECE = 20
const TRIES = 3
const LIMIT = 10_000

let connected: PrinterAddress | undefined
/** The last one that the user chose in a browser's own box. */
let askedFor: string | undefined
const lostListeners = new Set<(deviceId: string) => void>()

/** Printers over Bluetooth LE. */
export const bluetoothPrinter: PrinterPort = {
  async find(listener) {
    const { BleClient } = await loadPlugin()
    await needAdapter()
    if (!isNative) {
      const device = await askBrowser().catch(() => undefined)
      listener(device ? [device] : [])
      return () => {}
    }
    const found = new Map<string, FoundPrinter>()
    await BleClient.requestLEScan({ allowDuplicates: true }, (result) => {
      const printer = foundPrinter(result)
      // Not every call holds the name.
      printer.name ||= found.get(printer.deviceId)?.name ?? ''
      found.set(printer.deviceId, printer)
      listener([...found.values()])
    }).catch((cause) => {
      throw new PrinterError(10008, cause)
    })
    return () => void BleClient.stopLEScan().catch(() => {})
  },

  async connect(deviceId, onAnswer) {
    if (connected?.deviceId === deviceId) return connected
    await this.close()
    await needAdapter()
    const { BleClient } = await loadPlugin()
    const id = await recall(deviceId)
    await BleClient.connect(id, lost).catch((cause) => {
      throw new PrinterError(10003, cause)
    })
    onAnswer?.()
    const services = await BleClient.getServices(id).catch(() => undefined)
    const writable = services && writableOf(services)
    if (writable) return (connected = { deviceId: id, ...writable })
    await BleClient.disconnect(id).catch(() => {})
    throw new PrinterError(services ? 10005 : 10004)
  },

  async write(bytes) {
    const { BleClient } = await loadPlugin()
    for (let from = 0; from < bytes.length; from += PIECE) {
      const piece = bytes.slice(from, from + PIECE)
      for (let tries = 1; ; tries++) {
        if (!connected) throw new PrinterError(10006)
        const { deviceId, serviceId, writeId } = connected
        try {
          await inTime(BleClient.write(deviceId, serviceId, writeId, new DataView(piece.buffer)))
          break
        } catch (cause) {
          const code = codeOf(cause)
          // Nobody may have told that it went: the next receipt connects anew.
          if (code === 10006) await this.close()
          // Only what the printer refused is sent again: of a lost answer nobody knows whether it was printed.
          if (code !== 10007 || tries === TRIES) throw new PrinterError(code, cause)
        }
      }
    }
  },

  async close() {
    if (!connected) return
    const { deviceId } = connected
    connected = undefined
    await (await loadPlugin()).BleClient.disconnect(deviceId).catch(() => {})
  },

  onLost(listener) {
    lostListeners.add(listener)
    return () => void lostListeners.delete(listener)
  },
}

/** The chooser of the browser; rejects when the user closes it. */
async function askBrowser(): Promise<FoundPrinter> {
  const { BleClient } = await loadPlugin()
  const { deviceId, name = '' } = await BleClient.requestDevice({ optionalServices: PRINTER_SERVICES })
  askedFor = deviceId
  return { deviceId, name, RSSI: 0 }
}

/** After a restart a phone has to be reminded of a device; a browser may have forgotten it, and asks again. */
async function recall(deviceId: string) {
  if (deviceId === askedFor) return deviceId
  const { BleClient } = await loadPlugin()
  const known = await BleClient.getDevices([deviceId]).catch(() => [])
  if (known.length || isNative) return deviceId
  const device = await askBrowser().catch((cause) => {
    throw new PrinterError(10002, cause)
  })
  return device.deviceId
}

/** A printer without paper may never answer. */
async function inTime<T>(work: Promise<T>) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('timeout')), LIMIT)
  })
  return Promise.race([work, late]).finally(() => clearTimeout(timer))
}

/** A device that we left ourselves says so too. */
function lost(deviceId: string) {
  if (connected?.deviceId !== deviceId) return
  connected = undefined
  for (const listener of lostListeners) listener(deviceId)
}

function codeOf(cause: unknown) {
  const text = String(cause)
  if (!connected || /disconnected|not connected/i.test(text)) return 10006
  return /timeout/i.test(text) ? 10012 : 10007
}

function foundPrinter({ device, localName, rssi = -100, manufacturerData = {} }: ScanResult): FoundPrinter {
  const advMac = Object.values(manufacturerData).map(addressIn).find(Boolean)
  return { deviceId: device.deviceId, name: device.name ?? localName ?? '', RSSI: rssi, advMac }
}

/** Some makers put the printer's address, and one more byte, into what it tells of itself. */
const addressIn = (data: DataView) =>
  data.byteLength === 6
    ? [0, 1, 2, 3, 4].map((at) => data.getUint8(at).toString(16).padStart(2, '0').toUpperCase()).join(':')
    : undefined
