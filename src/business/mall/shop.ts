import * as calls from '@/api/mall'
import { inMall } from '@/store/mall'

type Call = (...words: any[]) => Promise<unknown>

/** What can be asked of the shop, by a user who is signed in there or will be then. */
export const shop = Object.fromEntries(
  Object.entries(calls).map(([name, call]) => [
    name,
    (...words: unknown[]) => inMall(() => (call as Call)(...words)),
  ]),
) as typeof calls
