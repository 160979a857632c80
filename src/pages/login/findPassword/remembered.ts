import { writeSecret } from '@/platform/secrets'
import { readRememberedLogin, readUser } from '@/store/session'

/** Keeps the automatic login working after a change. Another user's remembered password stays his. */
export async function rememberNewPassword(password: string) {
  const remembered = await readRememberedLogin()
  if (!remembered?.password || remembered.userName !== readUser()?.accountName) return
  await writeSecret('rememberUser', { ...remembered, password })
}
