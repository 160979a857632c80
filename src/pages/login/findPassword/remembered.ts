import type { User } from '@/api/session'
import { writeSecret } from '@/platform/secrets'
import { readRememberedLogin, readUser } from '@/store/session'

/** A user signs in by his account's name, in capitals or not, or by his phone number. */
const isNameOf = ({ accountName, phone }: Partial<User> = {}, typed = '') =>
  !!typed && [accountName, phone].some((own) => `${own ?? ''}`.toLowerCase() === typed.toLowerCase())

/** Keeps the automatic login working after a change. Another user's remembered password stays his. */
export async function rememberNewPassword(password: string) {
  const remembered = await readRememberedLogin()
  if (!remembered?.password || !isNameOf(readUser(), remembered.userName)) return
  await writeSecret('rememberUser', { ...remembered, password })
}
