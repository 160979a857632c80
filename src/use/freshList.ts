import { pageStack, redirectTo } from '@/runtime/navigation'

/**
 * A list as it is now, after one of its records was changed. It takes the place of all pages over the tab: else each
 * change would leave one more list under the next.
 */
export const openFreshList = (route: string) => redirectTo(route, {}, pageStack().length - 1)
