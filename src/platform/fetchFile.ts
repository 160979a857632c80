import { isNative } from './device'
import { loadImage, toDataUrl } from './media'
import { timeoutSignal } from './timeout'

const TIMEOUT = 60_000

/** Loads a file from the server. Throws when it can't be had. */
export async function fetchFile(url: string): Promise<Blob> {
  if (!isNative) {
    const response = await fetch(url, { credentials: 'omit', signal: timeoutSignal(TIMEOUT) })
    if (!response.ok) throw new Error(`The file was refused with ${response.status}`)
    return response.blob()
  }
  // On a phone the server is of another origin, whose files a page may show but not read.
  const { CapacitorHttp } = await import('@capacitor/core')
  const { status, data, headers } = await CapacitorHttp.get({
    url,
    responseType: 'blob',
    connectTimeout: TIMEOUT,
    readTimeout: TIMEOUT,
  })
  if (status !== 200) throw new Error(`The file was refused with ${status}`)
  const type = headers['Content-Type'] ?? headers['content-type'] ?? ''
  return (await fetch(`data:${type};base64,${data}`)).blob()
}

/** A picture for a canvas that is to be saved: one that the page itself loads from another server would lock it. */
export const fetchImage = async (url: string) => loadImage(await toDataUrl(await fetchFile(url)))
