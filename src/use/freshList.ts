import { pageStack, redirectTo } from '@/runtime/navigation'
import type { OpenPage } from '@/runtime/stack'

/**
 * A list as it is now, after one of its records was changed. It takes the place of all pages over the tab: else each
 * change would leave one more list under the next.
 */
export const openFreshList = (page: OpenPage, route: string) =>
  redirectTo(page, route, {}, Math.max(1, pageStack().length - 1))
