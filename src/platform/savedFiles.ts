import { isIos, isNative } from './device'
import { toDataUrl, toLocalFile, type LocalFile } from './media'

/** Photos that wait in a draft: a folder of the app; in browsers, whose small storage has no room, a database. */
const PHOTOS = 'draftPhotos'

/** Keeps a photo until `removeSavedFiles`. Answers what the draft notes to find it again. */
export async function savePhoto({ blob }: LocalFile): Promise<string> {
  const name = `${Date.now()}${Math.random()}.jpg`
  try {
    if (isNative) await writeFile(name, blob)
    else await inDatabase((photos) => photos.put(blob, name))
    return name
  } catch {
    // It lies in the draft itself then, and is lost no sooner than the rest of it.
    return toDataUrl(blob)
  }
}

/** Throws when it can't be found. */
export async function readPhoto(noted: string): Promise<LocalFile> {
  const photo = noted.startsWith('data:')
    ? await toBlob(noted)
    : isNative
      ? await readFile(noted)
      : await inDatabase<Blob | undefined>((photos) => photos.get(noted))
  if (!photo) throw new Error('The photo is gone')
  return toLocalFile(photo, `${Date.now()}.jpg`)
}

const toBlob = async (dataUrl: string) => (await fetch(dataUrl)).blob()

async function writeFile(name: string, blob: Blob) {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const file = { directory: Directory.Data, path: `${PHOTOS}/${name}`, recursive: true }
  await Filesystem.writeFile({ ...file, data: await toDataUrl(blob) })
}

async function readFile(name: string) {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const { data } = await Filesystem.readFile({ directory: Directory.Data, path: `${PHOTOS}/${name}` })
  return toBlob(`data:image/jpeg;base64,${data as string}`)
}

async function inDatabase<T>(ask: (photos: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  const opening = indexedDB.open(PHOTOS)
  opening.onupgradeneeded = () => opening.result.createObjectStore(PHOTOS)
  const database = await new Promise<IDBDatabase>((resolve, reject) => {
    opening.onsuccess = () => resolve(opening.result)
    opening.onerror = () => reject(opening.error)
  })
  try {
    const transaction = database.transaction(PHOTOS, 'readwrite')
    const request = ask(transaction.objectStore(PHOTOS))
    // A full device refuses the whole transaction after the request was granted.
    await new Promise((resolve, reject) => {
      transaction.oncomplete = resolve
      transaction.onabort = () => reject(transaction.error)
    })
    return request.result
  } finally {
    database.close()
  }
}

/** Deletes the photos of drafts, and what the camera and the album have left on the phone. */
export async function removeSavedFiles() {
  if (!isNative) return inDatabase((photos) => photos.clear()).catch(() => {})
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const folders = [
    { directory: Directory.Data, path: PHOTOS },
    ...(isIos
      ? [{ directory: Directory.Temporary, path: '' }]
      : [
          { directory: Directory.External, path: 'Pictures' },
          { directory: Directory.Cache, path: '' },
        ]),
  ]
  for (const { directory, path } of folders) {
    const { files } = await Filesystem.readdir({ directory, path }).catch(() => ({ files: [] }))
    const pictures = files.filter(({ type }) => type === 'file')
    await Promise.allSettled(
      pictures.map(({ name }) => Filesystem.deleteFile({ directory, path: `${path}/${name}` })),
    )
  }
}
