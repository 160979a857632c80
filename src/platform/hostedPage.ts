import { isNative } from './device'
import { openNativeView } from './nativeView'

export interface HostedPageOptions {
  url: string
  /** What the page is called, for who can't see it. */
  title?: string
  /** The page is drawn in it; without one it works unseen. */
  frame?: HTMLElement
  /** Hears what the page posts, as long as it is at the address's own origin. */
  onMessage?(record: unknown): void
  onLoad?(): void
  onError?(): void
  /** On a phone: the back key has closed the page. */
  onClose?(): void
  /** On a phone as well, the page stands between the app's own bars; it can't be called there. */
  isEmbedded?: boolean
}

/** A page of the server inside the app. */
export interface HostedPage {
  /**
   * Runs a global function of the page as soon as it has one: parts of it may come after it has loaded.
   * The argument reaches it as data, never as script text. Answers false when the page is known to lack it so far.
   */
  call(functionName: string, argument: unknown): boolean
  /** On a phone the page covers whatever the app shows, and has to make room for it. */
  setShown(isShown: boolean): void
  close(): void
}

export const openHostedPage = (options: HostedPageOptions): HostedPage =>
  isNative && !options.isEmbedded ? openNativeView(options) : openFrame(options)

type PageWindow = Pick<Window, 'setTimeout'> & Record<string, ((argument: unknown) => void) | undefined>

function openFrame({ url, title = '', frame, onMessage, onLoad, onError }: HostedPageOptions): HostedPage {
  const { origin } = new URL(url, location.href)
  const view = document.createElement('iframe')
  view.src = url
  view.title = title
  view.hidden = !frame
  view.allowFullscreen = true

  // In place of a page that can't be reached, the browser shows one that nobody may look into.
  const isLost = () => origin === location.origin && !view.contentDocument
  view.onload = () => (isLost() ? onError : onLoad)?.()

  const hear = ({ source, origin: sender, data }: MessageEvent) => {
    if (source === view.contentWindow && sender === origin) onMessage?.(data)
  }
  addEventListener('message', hear)
  if (frame) frame.replaceChildren(view)
  else document.body.append(view)

  return {
    call(functionName, argument) {
      // A page that has gone elsewhere may not be looked into.
      if (!view.contentDocument) return false
      const page = view.contentWindow as unknown as PageWindow
      const run = () => {
        const wanted = page[functionName]
        if (wanted) wanted(argument)
        else page.setTimeout(run, 100)
      }
      // In a turn of its own, which ends with the page: what fails there is not the app's failure.
      page.setTimeout(run)
      return !!page[functionName]
    },
    setShown() {},
    close() {
      removeEventListener('message', hear)
      // What the user sees goes with its frame, which may still be sliding away.
      if (!frame) view.remove()
    },
  }
}
