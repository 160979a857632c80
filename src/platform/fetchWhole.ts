import { isNative } from './device'

/** Has come, or is on its way. */
const files = new Map<string, Promise<void>>()

async function fetchFile(url: string) {
  // The start page brings some itself.
  if (document.querySelector(`script[src="${url}"], link[href="${url}"]`)) return
  const response = await fetch(url)
  if (!response.ok) throw new Error(`${url} answers with ${response.status}`)
  await response.arrayBuffer()
}

/**
 * Brings the files of a page into the browser's cache. Nothing is imported before all of them are there: Safari and
 * Firefox never ask again for a script that failed to load once. The phone's shell has its code on board.
 */
export async function fetchWhole(names: string[]) {
  if (isNative) return
  await Promise.all(
    names.map((name) => {
      const url = import.meta.env.BASE_URL + name
      const file = files.get(url) ?? fetchFile(url)
      files.set(url, file)
      file.catch(() => files.delete(url))
      return file
    }),
  )
}
