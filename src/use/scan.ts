import { toast } from '@/platform/feedback'
import { fetchOverlay } from '@/runtime/overlay'
import { offerSettings } from './permission'

/** By the names that browsers give these failures. */
const REASONS: Record<string, string> = {
  NotFoundError: '没有找到可用的相机',
  NotReadableError: '相机正被其他应用使用，请关闭后重试',
  SecurityError: '当前网址不能使用相机，请改用 https 地址打开',
}

async function explain({ name }: Error) {
  if (name === 'NotAllowedError')
    await offerSettings('鹭航通需要在扫码时访问您的相机权限，是否允许获取您的相机权限？')
  else toast(REASONS[name] ?? '扫码功能打开失败，请重试')
}

/**
 * Reads a code with the camera; undefined when there is none: the user closed the scanner, or has been told why it
 * can't work. Formats are those of the web's BarcodeDetector, and "linear_codes" for bar codes of every kind; all
 * kinds when left out.
 */
export async function scanCode({ formats }: { formats?: string[] } = {}): Promise<string | undefined> {
  const answer = await fetchOverlay<string | Error>(() => import('@/components/ScannerBox.vue'), { formats })
  if (!(answer instanceof Error)) return answer
  await explain(answer)
  return undefined
}
