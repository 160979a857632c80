const shell = globalThis.window?.Capacitor

/** Inside the phone's shell; else in a browser. */
export const isNative = shell?.isNativePlatform?.() ?? false
export const isIos = isNative
  ? shell?.getPlatform?.() === 'ios'
  : /iPhone|iPad|iPod/.test(globalThis.navigator?.userAgent)

interface DeviceInfo {
  /** Empty when unknown. */
  brand: string
  model: string
}

let version: string | undefined
let info: DeviceInfo = { brand: '', model: '' }

/** Once, before the app mounts: afterwards everything here answers at once. */
export async function loadDevice() {
  if (!isNative) {
    info = { brand: '', model: await browserModel() }
    return
  }
  const [{ App }, { Device }] = await Promise.all([import('@capacitor/app'), import('@capacitor/device')])
  const [app, device] = await Promise.all([App.getInfo(), Device.getInfo()])
  version = app.version
  info = { brand: device.manufacturer, model: device.model }
}

interface UserAgentData {
  platform: string
  getHighEntropyValues(hints: string[]): Promise<{ model?: string }>
}

/** Newer browsers hide the phone's model from the user agent, and tell it when asked. */
async function browserModel() {
  const { userAgentData, userAgent } = navigator as Navigator & { userAgentData?: UserAgentData }
  const told = await userAgentData?.getHighEntropyValues(['model']).catch(() => undefined)
  if (userAgentData) return told?.model || userAgentData.platform
  // "(Linux; Android 13; SM-G991B Build/TP1A)", "(iPhone; CPU iPhone OS 17_0 like Mac OS X)"
  return /\((?:Linux; Android [^;]+; )?([^;)]+?)(?: Build[^;)]*)?[;)]/.exec(userAgent)?.[1] ?? ''
}

export const appVersion = () => version ?? __APP_VERSION__
export const deviceInfo = () => info

/** "Android 13", "iOS 17.4". */
export async function systemVersion(): Promise<string> {
  const { Device } = await import('@capacitor/device')
  const { operatingSystem, osVersion } = await Device.getInfo()
  const names: Record<string, string> = { android: 'Android', ios: 'iOS', mac: 'macOS', windows: 'Windows' }
  return `${names[operatingSystem] ?? operatingSystem} ${osVersion}`
}

/** In pixels; 0 where the page begins below the status bar. */
export const statusBarHeight = () =>
  parseFloat(getComputedStyle(document.documentElement).getPropertyValue('--status-bar')) || 0
