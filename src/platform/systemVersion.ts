/** "Android 13", "iOS 17.4". */
export async function systemVersion(): Promise<string> {
  const { Device } = await import('@capacitor/device')
  const { operatingSystem, osVersion } = await Device.getInfo()
  const names: Record<string, string> = { android: 'Android', ios: 'iOS', mac: 'macOS', windows: 'Windows' }
  // A system without an entry keeps the name the plugin gave: "unknown" with version "1" becomes
  // "unknown 1".
  return `${names[operatingSystem] ?? operatingSystem} ${osVersion}`
}
