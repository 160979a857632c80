import type { SerialPlugin } from '@/platform/printer/serial'
import type { DemoPrinter } from './bluetooth.ts'

/**
 * Gives the browser what a phone with Android has for older printers; their paper is that of the made-up Bluetooth
 * printer. It runs in the page, alone, like that one.
 */
export function madeUpSerial() {
  const printers = [
    { name: '演示针式打印机', address: '00:11:22:33:44:55' },
    { name: '仓库打印机（关机）', address: '66:77:88:99:AA:BB' },
  ]
  let isOpen = false
  const SerialPrinter: SerialPlugin = {
    listPaired: async () => ({ devices: printers }),
    async connect({ address }) {
      if (address !== printers[0]!.address) throw new Error('read failed, socket might closed or timeout')
      isOpen = true
    },
    async write({ data }) {
      // As long as a receipt takes, its page may be left.
      await new Promise((resolve) => setTimeout(resolve))
      if (!isOpen) throw new Error('Broken pipe')
      const { demoPrinter } = window as unknown as { demoPrinter: DemoPrinter }
      demoPrinter.take(
        Array.from(atob(data), (character) => character.charCodeAt(0)),
        1512,
      )
    },
    async close() {
      isOpen = false
    },
  }
  Object.assign(window, { Capacitor: { Plugins: { SerialPrinter } } })
}
