import { isNative } from './device'

/*
 * The protected store. Nothing here ever fails towards the caller: where the device can't protect a secret,
 * it is not kept, and an error, which might carry it, goes nowhere.
 */

interface Vault {
  read(key: string): Promise<unknown>
  write(key: string, value: unknown): Promise<void>
  remove(key: string): Promise<unknown>
}

/** The phone's keychain; never copied to a cloud or to another phone. */
async function openKeychain(): Promise<Vault> {
  const { KeychainAccess, SecureStorage } = await import('@aparajita/capacitor-secure-storage')
  return {
    read: (key) => SecureStorage.get(key, false, false),
    write: (key, value) =>
      SecureStorage.set(
        key,
        value as Record<string, unknown>,
        false,
        false,
        KeychainAccess.whenUnlockedThisDeviceOnly,
      ),
    remove: (key) => SecureStorage.remove(key, false),
  }
}

const done = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

const CIPHER = 'AES-GCM'
const KEY = 'key'
interface Sealed {
  iv: Uint8Array<ArrayBuffer>
  data: ArrayBuffer
}

/** In a browser: sealed with a key that no script can read. */
async function openBrowserVault(): Promise<Vault> {
  const { subtle } = crypto
  const opening = indexedDB.open('secrets', 1)
  opening.onupgradeneeded = () => opening.result.createObjectStore('secrets')
  const database = await done(opening)
  const store = (mode: IDBTransactionMode) => database.transaction('secrets', mode).objectStore('secrets')

  let sealKey: CryptoKey | undefined = await done(store('readonly').get(KEY))
  if (!sealKey) {
    sealKey = await subtle.generateKey({ name: CIPHER, length: 256 }, false, ['encrypt', 'decrypt'])
    await done(store('readwrite').put(sealKey, KEY))
  }
  const key = sealKey
  return {
    async read(name) {
      const sealed: Sealed | undefined = await done(store('readonly').get(`record ${name}`))
      if (!sealed) return undefined
      const data = await subtle.decrypt({ name: CIPHER, iv: sealed.iv }, key, sealed.data)
      return JSON.parse(new TextDecoder().decode(data))
    },
    async write(name, value) {
      const iv = crypto.getRandomValues(new Uint8Array(12))
      const data = await subtle.encrypt(
        { name: CIPHER, iv },
        key,
        new TextEncoder().encode(JSON.stringify(value)),
      )
      await done(store('readwrite').put({ iv, data } satisfies Sealed, `record ${name}`))
    },
    remove: (name) => done(store('readwrite').delete(`record ${name}`)),
  }
}

let vault: Promise<Vault> | undefined
const open = () => (vault ??= isNative ? openKeychain() : openBrowserVault())

export async function readSecret<T>(key: string): Promise<T | undefined> {
  try {
    return ((await (await open()).read(key)) ?? undefined) as T | undefined
  } catch {
    return undefined
  }
}

export async function writeSecret(key: string, value: unknown): Promise<void> {
  try {
    await (await open()).write(key, value)
  } catch {
    // Better none than a former one, which the user has replaced.
    await removeSecret(key)
  }
}

export async function removeSecret(key: string): Promise<void> {
  try {
    await (await open()).remove(key)
  } catch {
    // There was none to keep.
  }
}
