import { pageStack, redirectTo } from '@/runtime/navigation'

/**
 * The list of customers as it is now. It takes the place of all pages over the tab: else each change would leave one
 * more list under the next.
 */
export const openFreshList = () =>
  redirectTo('/pages/functions/customerProfile/customerList', {}, Math.max(1, pageStack().length - 1))
