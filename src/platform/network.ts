import { isNative } from './device'

/** "none" when the phone is offline. Rejects when the phone doesn't say. */
export async function networkType(): Promise<string> {
  if (!isNative) return navigator.onLine ? 'unknown' : 'none'
  const { Network } = await import('@capacitor/network')
  return (await Network.getStatus()).connectionType
}
