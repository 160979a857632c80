import { startSession } from '@/common/request'
import { writeSecret } from '@/platform/secrets'
import { removeStored } from '@/platform/storage'
import { reLaunch } from '@/runtime/navigation'
import { endDrafts } from './drafts'
import { openMall } from './mall'
import { readRememberedLogin } from './session'

/** The session and the open visit. Drafts know themselves whether they end with it; everything else stays. */
const SESSION = [
  'shiro',
  'userInfo',
  'mallInfo',
  'userTypeCode',
  'power',
  'order',
  'waitingOrder',
  'loginSuccess',
  'loginInfo',
]

/** Ends the session on this phone. Name and password stay remembered, but the next start asks for them. */
export async function logout() {
  startSession()
  openMall(undefined)
  endDrafts()
  removeStored(...SESSION)
  const remembered = await readRememberedLogin()
  if (remembered?.password) await writeSecret('rememberUser', { ...remembered, isLogin: false })
  await reLaunch('/pages/login/index')
}
