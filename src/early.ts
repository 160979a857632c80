import { loadDevice } from '@/platform/device'
import { readSecret } from '@/platform/secrets'
import type { RememberedLogin } from '@/store/session'

/** What a start has to wait for anyway is asked for before the other files run. */
export const early = Promise.all([readSecret<RememberedLogin>('rememberUser'), loadDevice()])
