import type { FoundPrinter } from '@/platform/printer/port'

/** Devices with a name and a signal above the threshold; the text is a part of their name or id. */
export const shownPrinters = (found: readonly FoundPrinter[], threshold: number, text: string) =>
  found.filter(
    ({ name, deviceId, RSSI }) =>
      name && RSSI > threshold && (name.includes(text) || deviceId.includes(text)),
  )
