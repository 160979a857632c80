import { onAppHide } from './appLife'
import { isNative } from './device'
import { toast } from './feedback'
import { mayWrite, takeOver } from './oneWindow'

/** Where the records lie as JSON texts. The app on phones reads its own once. */
interface Device {
  read(key: string): string | undefined
  /** Without a text the record is removed. */
  save(key: string, text?: string): Promise<unknown>
}

let device: Device = {
  read(key) {
    try {
      return localStorage.getItem(key) ?? undefined
    } catch {
      // A browser that keeps nothing for this page: the records live as long as the app runs.
      return undefined
    }
  },
  async save(key, text) {
    if (text === undefined) localStorage.removeItem(key)
    else localStorage.setItem(key, text)
  },
}

/** What the device has not taken so far; a record without a text is removed. */
const unsaved = new Map<string, string | undefined>()
let timer: ReturnType<typeof setTimeout> | undefined
let isTold = false

/** Once, before the app mounts. */
export async function loadStorage() {
  if (isNative) {
    const { Preferences } = await import('@capacitor/preferences')
    const { keys } = await Preferences.keys()
    const found = await Promise.all(keys.map((key) => Preferences.get({ key })))
    const records = new Map(found.map(({ value }, i) => [keys[i]!, value ?? undefined]))
    device = {
      read: (key) => records.get(key),
      save(key, value) {
        records.set(key, value)
        return value === undefined ? Preferences.remove({ key }) : Preferences.set({ key, value })
      },
    }
  } else await takeOver()
  // After the other listeners, which may still write.
  onAppHide(() => queueMicrotask(flushStorage))
  addEventListener('pagehide', flushStorage)
}

/** Whoever reads a record gets a copy of his own, as it stands now. */
export function readStored<T>(key: string): T | undefined {
  return parse<T>(unsaved.has(key) ? unsaved.get(key) : device.read(key))
}

function parse<T>(text?: string): T | undefined {
  if (text === undefined) return undefined
  try {
    return JSON.parse(text) as T
  } catch {
    // In a browser another app may have used the same address.
    return undefined
  }
}

export const writeStored = (key: string, value: unknown) => saveSoon(key, JSON.stringify(value))

/** Changes one entry of a record that holds many, or without a value removes it. */
export const writeEntry = (key: string, id: string, value: unknown) =>
  writeStored(key, { ...readStored<object>(key), [id]: value })

export function removeStored(...keys: string[]) {
  for (const key of keys) saveSoon(key)
}

/** A bill in the making is written at every key press; the device gets it once for each pause. */
function saveSoon(key: string, text?: string) {
  unsaved.set(key, text)
  timer ??= setTimeout(flushStorage, 100)
}

/**
 * Brings what is still only in memory to the device. Answers whether it has taken everything, and never where another
 * window works: what waits for it isn't sent.
 */
export async function flushStorage(): Promise<boolean> {
  clearTimeout(timer)
  timer = undefined
  if (!mayWrite()) return new Promise(() => {})
  const records = [...unsaved]
  const results = await Promise.allSettled(records.map(([key, text]) => device.save(key, text)))
  // What failed is tried again with the next record.
  records.forEach(([key, text], i) => {
    if (results[i]!.status === 'fulfilled' && unsaved.get(key) === text) unsaved.delete(key)
  })
  const isFull = results.some(({ status }) => status === 'rejected')
  if (isFull && !isTold) toast('手机存储已满，新填的内容在退出后可能丢失，请清理手机空间', 4000)
  isTold = isFull
  return !isFull
}

/** The same when the app comes back: a device that is still full is told of again. */
export function flushAgain() {
  isTold = false
  return flushStorage()
}
