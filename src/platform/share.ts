import { isNative } from './device'
import { toast } from './feedback'

export interface Shared {
  title?: string
  text?: string
  url?: string
}

/** Lets the user send something through another app. Throws when that fails; changing one's mind is no failure. */
export async function share(shared: Shared): Promise<void> {
  if (!isNative && !navigator.share) return toast('此浏览器不支持分享，请在手机上使用')
  try {
    if (isNative) await (await import('@capacitor/share')).Share.share(shared)
    else await navigator.share(shared)
  } catch (error) {
    const { name, message } = error as Error
    if (name !== 'AbortError' && message !== 'Share canceled') throw error
  }
}
