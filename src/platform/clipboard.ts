import { isNative } from './device'

/** Throws when the text could not be copied: some browsers allow it only at a secure address. */
export async function copyText(text: string): Promise<void> {
  if (isNative) await (await import('@capacitor/clipboard')).Clipboard.write({ string: text })
  else await navigator.clipboard.writeText(text)
}
