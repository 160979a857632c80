import type { BleService } from '@capacitor-community/bluetooth-le'

const uuid = (short: string) => `0000${short}-0000-1000-8000-00805f9b34fb`

/** Where receipt printers take their bytes. A browser lets a page see only the services that it names before. */
export const PRINTER_SERVICES = [
  ...['18f0', 'ff00', 'ffe0', 'fff0', 'ff80', 'ae30', 'fee7'].map(uuid),
  '49535343-fe7d-4ae5-8fa9-9fafd205e455',
  'e7810a71-73ae-499d-8c15-faa9aef0c3f2',
  '6e400001-b5a3-f393-e0a9-e50e24dcca9e',
]

/** The first service that confirms what is written and can answer: that is how printers talk. */
export function writableOf(services: readonly BleService[]) {
  for (const { uuid: serviceId, characteristics } of services) {
    const writable = characteristics.find(({ properties }) => properties.write)
    const canAnswer = characteristics.some(({ properties }) => properties.notify || properties.indicate)
    if (writable && canAnswer) return { serviceId, writeId: writable.uuid }
  }
}
