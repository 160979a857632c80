import { showLoading } from '@/platform/feedback'
import { navigateTo } from '@/runtime/navigation'
import { offerSettings } from '@/use/permission'
import { scanCode, ScanFailure } from '@/use/scan'

/** A watch shows a code; its login is confirmed on the page that opens. */
export async function scanToLogIn() {
  let scanID: string | undefined
  try {
    scanID = await scanCode({ formats: ['qr_code'] })
  } catch (error) {
    const isRefused = error instanceof ScanFailure && error.code !== 0
    if (isRefused) await offerSettings('鹭航通需要在扫码时访问您的相机权限，是否允许获取您的相机权限？')
    return
  }
  if (!scanID) return
  const closeLoading = showLoading('识别中，请稍后...')
  await new Promise((resolve) => setTimeout(resolve, 1200))
  const page = await navigateTo('/pages/home/codeLogin').finally(closeLoading)
  page.emit('loginInfo', { scanID })
}
