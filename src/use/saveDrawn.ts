import { showLoading, toast } from '@/platform/feedback'
import { saveToAlbum, type LocalFile } from '@/platform/media'

/** Puts a picture that the app draws into the album. Tells the user how it went, and answers whether it is there. */
export async function saveDrawn(draw: () => Promise<LocalFile>, text: string): Promise<boolean> {
  const closeLoading = showLoading(text)
  try {
    const { blob, name } = await draw()
    await saveToAlbum(blob, name)
    toast('保存成功')
    return true
  } catch {
    toast('保存失败，请稍后再试')
    return false
  } finally {
    closeLoading()
  }
}
