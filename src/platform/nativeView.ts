import type { HostedPage, HostedPageOptions } from './hostedPage'

/** Hands on what the page posts to the window around it, which here is its own. Runs once in each document. */
const FORWARD = `if (!window.isForwarding) {
  window.isForwarding = true
  addEventListener('message', ({ source, data }) => source === window && mobileApp.postMessage({ detail: data }))
}`

const UNSEEN = { width: 1, height: 1 }

/**
 * On a phone the server's pages are of another origin, whose functions can't be called in a frame. They get a web
 * view of their own: there is one at a time, it lies over the whole app, and on Android it takes the keyboard and
 * the back key as long as it is open, also unseen.
 */
export function openNativeView(options: HostedPageOptions): HostedPage {
  const { url, frame, onMessage, onLoad, onError, onClose } = options
  const { origin } = new URL(url)
  const size = (isShown: boolean) => (isShown ? { width: innerWidth, height: innerHeight } : UNSEEN)

  const opening = (async () => {
    const { BackgroundColor, InAppBrowser, ToolBarType } = await import('@capgo/inappbrowser')
    const run = (code: string) => InAppBrowser.executeScript({ code })
    let isAtHome = true
    const listeners = await Promise.all([
      InAppBrowser.addListener('urlChangeEvent', (event) => {
        isAtHome = new URL(event.url).origin === origin
        void run(FORWARD)
      }),
      InAppBrowser.addListener('browserPageLoaded', () => {
        void run(FORWARD)
        onLoad?.()
      }),
      InAppBrowser.addListener('pageLoadError', () => onError?.()),
      InAppBrowser.addListener('messageFromWebview', ({ detail }) => isAtHome && onMessage?.(detail)),
      InAppBrowser.addListener('closeEvent', () => onClose?.()),
    ])
    await InAppBrowser.openWebView({
      url,
      toolbarType: ToolBarType.BLANK,
      backgroundColor: BackgroundColor.WHITE,
      isAnimated: false,
      ...size(!!frame),
    })
    return { InAppBrowser, run, listeners }
  })()
  opening.catch(() => onError?.())

  /** One after another, and none after a failure. */
  const then = (work: (view: Awaited<typeof opening>) => unknown) => void opening.then(work).catch(() => {})
  return {
    call(functionName, argument) {
      const [name, data] = [functionName, argument].map((value) => JSON.stringify(value))
      then(({ run }) =>
        run(`(function call() {
          if (window[${name}]) window[${name}](${data})
          else setTimeout(call, 100)
        })()`),
      )
      return true
    },
    setShown: (isShown) => then(({ InAppBrowser }) => InAppBrowser.updateDimensions(size(isShown))),
    close: () =>
      then(async ({ InAppBrowser, listeners }) => {
        await Promise.all(listeners.map((listener) => listener.remove()))
        await InAppBrowser.close({ isAnimated: false })
      }),
  }
}
