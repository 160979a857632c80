import { startSession } from '@/common/request'
import { removeSavedFiles } from '@/platform/savedFiles'
import { writeSecret } from '@/platform/secrets'
import { removeStored } from '@/platform/storage'
import { reLaunch } from '@/runtime/navigation'
import { DRAFTS, readRememberedLogin } from './session'

/** The session, the open visit, and the carts and drafts that belong to this user. Everything else stays. */
const ENDED_WITH_SESSION = [
  ...DRAFTS,
  'shiro',
  'userInfo',
  'mallInfo',
  'userTypeCode',
  'power',
  'sale',
  'reject',
  'still',
  'exchange',
  'order',
  'waitingOrder',
  'loginSuccess',
  'displayPhotoList',
  'visitRatingList',
  'loginInfo',
]

/** Ends the session on this phone. Name and password stay remembered, but the next start asks for them. */
export async function logout() {
  startSession()
  removeStored(...ENDED_WITH_SESSION)
  void removeSavedFiles()
  const remembered = await readRememberedLogin()
  if (remembered?.password) await writeSecret('rememberUser', { ...remembered, isLogin: false })
  await reLaunch('/pages/login/index')
}
