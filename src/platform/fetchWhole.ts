import { isNative } from './device'

/** Has come, or is on its way. */
const files = new Map<string, Promise<void>>()

/** So long nothing may come before all is given up: while a page is on its way, no other one opens or closes. */
const STANDSTILL = 15_000
let patience = new AbortController()
let timer: ReturnType<typeof setTimeout> | undefined

/** Something moves, in whatever file: on a slow network they wait for each other. */
function goOn() {
  clearTimeout(timer)
  timer = setTimeout(() => {
    patience.abort()
    patience = new AbortController()
  }, STANDSTILL)
}

/** Some servers have a page for what they don't know. */
const isMissing = ({ ok, headers }: Response) => !ok || !!headers.get('content-type')?.startsWith('text/html')

async function fetchFile(url: string) {
  // The start page brings some itself.
  if (document.querySelector(`script[src="${url}"], link[href="${url}"]`)) return
  goOn()
  const { signal } = patience
  let response = await fetch(url, { signal })
  // Browsers keep that answer, too, and the server may only have been in the middle of an update.
  if (isMissing(response)) response = await fetch(url, { signal, cache: 'reload' })
  if (isMissing(response)) throw new Error(`The server has no ${url}`)
  const reader = response.body!.getReader()
  do goOn()
  while (!(await reader.read()).done)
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
