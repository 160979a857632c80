import { showLoading } from '@/platform/feedback'
import { navigateTo } from '@/runtime/navigation'
import { hold } from '@/runtime/waiting'
import { scanCode } from '@/use/scan'

/** A watch shows a code; its login is confirmed on the page that opens. */
export async function scanToLogIn() {
  const scanID = await scanCode({ formats: ['qr_code'] })
  if (!scanID) return
  const closeLoading = showLoading('识别中，请稍后...')
  if (!(await hold(new Promise((resolve) => setTimeout(resolve, 1200, true))))) return closeLoading()
  const page = await navigateTo('/pages/home/codeLogin').finally(closeLoading)
  page.emit('loginInfo', { scanID })
}
