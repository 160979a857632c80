import { toast } from '@/platform/feedback'
import { openOverlay } from '@/runtime/overlay'

/** The scanner can't work. The user has been told why, unless it is code 11: then the page offers the settings. */
export class ScanFailure extends Error {
  /** 11: the camera was refused; 0: there is no permission to ask for. */
  readonly code: 0 | 11

  constructor({ name, message }: Error) {
    super(message)
    this.code = name === 'NotAllowedError' ? 11 : 0
  }
}

/** By the names that browsers give these failures. */
const REASONS: Record<string, string> = {
  NotFoundError: '没有找到可用的相机',
  NotReadableError: '相机正被其他应用使用，请关闭后重试',
  SecurityError: '当前网址不能使用相机，请改用 https 地址打开',
}

/**
 * Reads a code with the camera; undefined when the user closed the scanner. Formats are those of the web's
 * BarcodeDetector, and "linear_codes" for bar codes of every kind; all kinds when left out.
 */
export async function scanCode({ formats }: { formats?: string[] } = {}): Promise<string | undefined> {
  try {
    const { default: ScannerBox } = await import('@/components/ScannerBox.vue')
    const answer = await openOverlay<string | Error>(ScannerBox, { formats })
    if (answer instanceof Error) throw answer
    return answer
  } catch (error) {
    const failure = new ScanFailure(error as Error)
    if (!failure.code) toast(REASONS[(error as Error).name] ?? '扫码功能打开失败，请重试')
    throw failure
  }
}
