import { onAppHide } from './appLife'
import { isNative } from './device'
import { toast } from './feedback'

/** The records as JSON texts, so that whoever reads one gets a copy of his own. */
const records = new Map<string, string>()
const unsaved = new Set<string>()
let timer: ReturnType<typeof setTimeout> | undefined
let isTold = false

/** Keeps a record on the device; without a text it is removed. */
let save = async (key: string, text?: string) => {
  if (text === undefined) localStorage.removeItem(key)
  else localStorage.setItem(key, text)
}

/** Once, before the app mounts. */
export async function loadStorage() {
  if (isNative) {
    const { Preferences } = await import('@capacitor/preferences')
    save = (key, value) =>
      value === undefined ? Preferences.remove({ key }) : Preferences.set({ key, value })
    const { keys } = await Preferences.keys()
    const found = await Promise.all(keys.map((key) => Preferences.get({ key })))
    found.forEach(({ value }, i) => value !== null && records.set(keys[i]!, value))
  } else {
    try {
      for (const [key, text] of Object.entries<string>(localStorage)) records.set(key, text)
    } catch {
      // A browser that keeps nothing for this page: the records live as long as the app runs.
    }
  }
  // After the other listeners, which may still write.
  onAppHide(() => queueMicrotask(flushStorage))
  addEventListener('pagehide', flushStorage)
}

export function readStored<T>(key: string): T | undefined {
  const text = records.get(key)
  if (text === undefined) return undefined
  try {
    return JSON.parse(text) as T
  } catch {
    // In a browser another app may have used the same address.
    return undefined
  }
}

export function writeStored(key: string, value: unknown) {
  const text = JSON.stringify(value) as string | undefined
  if (text === undefined) return removeStored(key)
  records.set(key, text)
  saveSoon(key)
}

export function removeStored(...keys: string[]) {
  for (const key of keys) {
    records.delete(key)
    // Also one that only the device has: another tab of the browser may have written it.
    saveSoon(key)
  }
}

/** A bill in the making is written at every key press; the device gets it once for each pause. */
function saveSoon(key: string) {
  unsaved.add(key)
  timer ??= setTimeout(flushStorage, 100)
}

/** Brings what is still only in memory to the device. */
export async function flushStorage() {
  clearTimeout(timer)
  timer = undefined
  const keys = [...unsaved]
  unsaved.clear()
  const results = await Promise.allSettled(keys.map((key) => save(key, records.get(key))))
  const failed = keys.filter((_, i) => results[i]!.status === 'rejected')
  // They are tried again with the next record.
  for (const key of failed) unsaved.add(key)
  if (failed.length === 0 || isTold) return
  isTold = true
  toast('手机存储已满，新填的内容在退出后可能丢失，请清理手机空间', 4000)
}
