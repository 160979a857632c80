import { needAdapter } from './adapter'
import { PrinterError, type PrinterPort } from './port'

/**
 * Many receipt printers know only Bluetooth's old serial connection, which Android offers to native code alone.
 * This is all that the app needs of a native plugin "SerialPrinter"; without one it looks for Bluetooth LE printers.
 */
export interface SerialPlugin {
  /** The devices that the phone is paired with, in the system's order. */
  listPaired(): Promise<{ devices: { name: string; address: string }[] }>
  /**
   * Opens an insecure RFCOMM socket to the service 00001101-0000-1000-8000-00805F9B34FB, in place of an open one.
   * Rejects when the address is none, or the printer doesn't answer.
   */
  connect(options: { address: string }): Promise<void>
  /** Writes bytes, given as Base64, and flushes. Rejects when the printer has gone. */
  write(options: { data: string }): Promise<void>
  /** Does nothing without an open socket. */
  close(): Promise<void>
}

/** More at once overruns the memory of old printers. */
const PIECE = 10
/** Stands where Bluetooth LE has the id of a service. */
const REAL = 'real'

/** Printers over the serial connection. Nobody tells when one goes: the next write fails. */
export function serialPort(plugin: SerialPlugin): PrinterPort {
  let connected: string | undefined
  const close = async () => {
    connected = undefined
    await plugin.close().catch(() => {})
  }
  return {
    async find(listener) {
      await needAdapter()
      const { devices } = await plugin.listPaired()
      listener(devices.map(({ name, address }) => ({ deviceId: address, name, RSSI: 0 })))
      return () => {}
    },
    async connect(deviceId) {
      if (connected !== deviceId) {
        await close()
        await plugin.connect({ address: deviceId }).catch((cause) => {
          throw new PrinterError(10003, cause, '设备连接失败')
        })
        connected = deviceId
      }
      return { deviceId, serviceId: REAL, writeId: REAL }
    },
    async write(bytes) {
      for (let from = 0; from < bytes.length; from += PIECE) {
        const data = btoa(String.fromCharCode(...bytes.subarray(from, from + PIECE)))
        try {
          if (!connected) throw new Error('Not connected')
          await plugin.write({ data })
        } catch (cause) {
          await close()
          throw new PrinterError(10006, cause)
        }
      }
    },
    close,
    onLost: () => () => {},
  }
}

const plugin = globalThis.window?.Capacitor?.Plugins?.SerialPrinter
export const serialPrinter = plugin && serialPort(plugin)
