import { isIos, isNative } from './device'

type Listener = () => void
const shown: Listener[] = []
const hidden: Listener[] = []

/** The app comes back to the foreground. */
export const onAppShow = (listener: Listener) => void shown.push(listener)
/** The app goes to the background. */
export const onAppHide = (listener: Listener) => void hidden.push(listener)

let isVisible = true
function changed(visible: boolean) {
  if (visible === isVisible) return
  isVisible = visible
  for (const listener of visible ? shown : hidden) listener()
}

async function followPhone() {
  const { App } = await import('@capacitor/app')
  // On iOS the state also changes under a system dialog, which is no reason to hide a page.
  if (isIos) {
    await App.addListener('pause', () => changed(false))
    await App.addListener('resume', () => changed(true))
  } else await App.addListener('appStateChange', ({ isActive }) => changed(isActive))
}

if (isNative) void followPhone()
else document.addEventListener('visibilitychange', () => changed(!document.hidden))

/** Android's back key. */
export async function onBackKey(listener: Listener) {
  const { App } = await import('@capacitor/app')
  await App.addListener('backButton', listener)
}

/** Starts the client anew at its entry page. */
export function restartApp() {
  // The hash may name a page to reopen. The state stays: it counts the entries that lie under this one.
  history.replaceState(history.state, '', location.pathname)
  location.reload()
}

/** Leaves the app. iOS and browsers leave that to the user. */
export function exitApp() {
  if (isNative && !isIos) void import('@capacitor/app').then(({ App }) => App.exitApp())
}
