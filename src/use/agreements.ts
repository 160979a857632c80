import { baseUrl } from '@/common/request'
import { navigateTo } from '@/runtime/navigation'

/** Opens the user agreement or the privacy terms, which lie on the server. */
export async function readAgreement(document: 'userAgreement' | 'privacyForApp') {
  const page = await navigateTo('/pages/web/index')
  page.emit('urlParams', { url: `${baseUrl()}/kv/${document}.html` })
}
