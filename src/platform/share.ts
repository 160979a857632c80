import { isNative } from './device'
import { toast } from './feedback'
import { toDataUrl, type LocalFile } from './media'

export interface Shared {
  title?: string
  text?: string
  url?: string
}

const NO_SHARING = '此浏览器不支持分享，请在手机上使用'

/** Whether there is another app to send something through; otherwise the user is told. */
export function canShare(): boolean {
  const can = isNative || !!navigator.share
  if (!can) toast(NO_SHARING)
  return can
}

/** Lets the user send something through another app. Throws when that fails; changing one's mind is no failure. */
export async function share(shared: Shared): Promise<void> {
  if (!canShare()) return
  return hand(async () =>
    isNative ? (await import('@capacitor/share')).Share.share(shared) : navigator.share(shared),
  )
}

/** The same for a file. */
export async function shareFile(file: LocalFile): Promise<void> {
  if (isNative) return hand(() => shareSaved(file))
  const shared = { files: [new File([file.blob], file.name, { type: file.blob.type })] }
  if (!navigator.canShare?.(shared)) return toast(NO_SHARING)
  return hand(() => navigator.share(shared))
}

/** The phone gives other apps what is saved on it; the next file of the same name takes its place. */
async function shareSaved({ name: path, blob }: LocalFile) {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const data = await toDataUrl(blob)
  const { uri } = await Filesystem.writeFile({ path, data, directory: Directory.Cache })
  await (await import('@capacitor/share')).Share.share({ files: [uri] })
}

async function hand(toOthers: () => Promise<unknown>) {
  try {
    await toOthers()
  } catch (error) {
    const { name, message } = error as Error
    if (name !== 'AbortError' && message !== 'Share canceled') throw error
  }
}
