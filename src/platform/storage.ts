import { onAppHide } from './appLife'
import { isNative } from './device'
import { toast } from './feedback'

/** Where the records lie as JSON texts. The app on phones reads its own once; a browser's other windows write, too. */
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

/** A record as a whole, or some entries of one that holds many. */
type Change = string | undefined | ReadonlyMap<string, unknown>

/** What the device has not taken so far. */
const unsaved = new Map<string, Change>()
let timer: ReturnType<typeof setTimeout> | undefined
let isTold = false

/**
 * At which shop and in which menu the user is. Each window has its own; the device keeps the latest for the next start.
 */
const OF_WINDOW = ['order', 'waitingOrder', 'shopSalesBillNo', 'menuID']
const ofWindow = new Map<string, Change>()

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
  }
  for (const key of OF_WINDOW) ofWindow.set(key, device.read(key))
  // After the other listeners, which may still write.
  onAppHide(() => queueMicrotask(flushStorage))
  addEventListener('pagehide', flushStorage)
}

function readText(key: string) {
  const mine = [ofWindow, unsaved].find((records) => records.has(key))
  return mine ? textOf(key, mine.get(key)) : device.read(key)
}

/** Entries are changed in the record as it stands now. */
const textOf = (key: string, change: Change) =>
  typeof change === 'object'
    ? JSON.stringify({ ...parse<object>(device.read(key)), ...Object.fromEntries(change) })
    : change

/** Whoever reads a record gets a copy of his own, as it stands now. */
export function readStored<T>(key: string): T | undefined {
  return parse<T>(readText(key))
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

/**
 * Changes one entry of a record that holds many, or without a value removes it. Another window of the browser may change
 * the others at the same time.
 */
export function writeEntry(key: string, id: string, value: unknown) {
  const before = unsaved.has(key) ? unsaved.get(key) : new Map<string, unknown>()
  if (typeof before === 'object') saveSoon(key, new Map(before).set(id, value))
  else writeStored(key, { ...readStored<object>(key), [id]: value })
}

export function removeStored(...keys: string[]) {
  for (const key of keys) saveSoon(key)
}

/** A bill in the making is written at every key press; the device gets it once for each pause. */
function saveSoon(key: string, change?: Change) {
  if (ofWindow.has(key)) ofWindow.set(key, change)
  unsaved.set(key, change)
  timer ??= setTimeout(flushStorage, 100)
}

/** Brings what is still only in memory to the device. Answers whether it has taken everything. */
export async function flushStorage(): Promise<boolean> {
  clearTimeout(timer)
  timer = undefined
  const records = [...unsaved]
  const results = await Promise.allSettled(
    records.map(([key, change]) => device.save(key, textOf(key, change))),
  )
  // What failed is tried again with the next record.
  records.forEach(([key, change], i) => {
    if (results[i]!.status === 'fulfilled' && unsaved.get(key) === change) unsaved.delete(key)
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

/**
 * Hears of records that another window of the browser has written or removed, with their texts before and now. Answers
 * how to stop listening.
 */
export function onStoredElsewhere(
  keys: readonly string[],
  listener: (key: string, before: string | null, now: string | null) => void,
) {
  const hear = ({ key, oldValue, newValue }: StorageEvent) =>
    void (key && keys.includes(key) && listener(key, oldValue, newValue))
  addEventListener('storage', hear)
  return () => removeEventListener('storage', hear)
}
