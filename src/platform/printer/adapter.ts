import { isIos, isNative } from '../device'
import { PrinterError } from './port'

export const loadPlugin = () => import('@capacitor-community/bluetooth-le')

/** Android asks by itself; the answer holds what it said to each permission, and "denied" is for good. */
type AndroidPermissions = Record<string, 'granted' | 'denied' | 'prompt' | 'prompt-with-rationale'>

export type Adapter =
  | { state: 'on' | 'off' | 'missing' }
  /** `forGood`: the permissions that only the phone's settings can give now. */
  | { state: 'refused'; forGood: string[] }

/** Makes Bluetooth ready, and asks the user for it where that is needed. */
export async function openAdapter(): Promise<Adapter> {
  const { BleClient } = await loadPlugin()
  try {
    await BleClient.initialize()
    return { state: (await BleClient.isEnabled()) ? 'on' : 'off' }
  } catch (error) {
    const text = String(error)
    // So a browser says that Bluetooth is off.
    if (/no bluetooth radio/i.test(text)) return { state: 'off' }
    if (!/denied/i.test(text)) return { state: 'missing' }
    return { state: 'refused', forGood: isIos ? ['Bluetooth'] : await lostPermissions() }
  }
}

async function lostPermissions() {
  const { BluetoothLe } = await loadPlugin()
  // Every plugin has this call; the types of this one leave it out.
  const plugin = BluetoothLe as unknown as { checkPermissions(): Promise<AndroidPermissions> }
  const states = await plugin.checkPermissions().catch(() => ({}))
  return Object.entries(states).flatMap(([name, state]) => (state === 'denied' ? [name] : []))
}

export async function openBluetoothSettings() {
  if (isNative && !isIos) await (await loadPlugin()).BleClient.openBluetoothSettings()
}

export const openAppSettings = async () => (await loadPlugin()).BleClient.openAppSettings()

/** For what can't be done without Bluetooth. */
export async function needAdapter() {
  const { state } = await openAdapter()
  if (state !== 'on') throw new PrinterError(10001)
}
