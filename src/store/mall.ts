import { signInToMall } from '@/api/session'
import { ServerFailure } from '@/common/request'
import { toast } from '@/platform/feedback'
import { readStored, writeStored } from '@/platform/storage'

/**
 * The online shop has a sign-in of its own, which runs beside the login and may fail. Name and password stay in
 * memory, never in storage, so that it can be done again when the shop is needed.
 */
interface Account {
  name: string
  password: string
}
let account: Account | undefined
let underWay: Promise<void> | undefined

const hasToken = () => !!readStored<{ mallToken?: string }>('mallInfo')?.mallToken

function signIn(showLoading: boolean): Promise<void> {
  const asked = account
  if (!asked) return Promise.resolve()
  const mine = signInToMall(asked.name, asked.password, showLoading)
    .then(({ tokenHead, token }) => {
      // Somebody else may have signed in, or out, meanwhile.
      if (account === asked)
        writeStored('mallInfo', { ...readStored<object>('mallInfo'), mallToken: tokenHead + token })
    })
    .finally(() => {
      if (underWay === mine) underWay = undefined
    })
  underWay = mine
  return mine
}

/** With every login; without an account the shop is closed to this user. */
export function openMall(given: Account | undefined, showLoading = false) {
  account = given
  underWay = undefined
  signIn(showLoading).catch(() => {})
}

/** Does something in the shop, and signs in first where the token is missing or no longer taken. */
export async function inMall<A>(call: () => Promise<A>): Promise<A> {
  await underWay?.catch(() => {})
  if (!hasToken()) await (underWay ?? signIn(false))
  try {
    return await call()
  } catch (error) {
    if (!(error instanceof ServerFailure) || Number(error.code) !== 401 || !account) throw error
    await (underWay ?? signIn(false))
    // In place of the refusal, which is mended.
    toast('')
    return call()
  }
}
