import { listMenuRights } from '@/api/menus'
import { isMenu } from '@/domain/menuGroups'
import { showLoading, toast } from '@/platform/feedback'
import { markPlace } from '@/runtime/stack'

/** The menus of the user, asked for at once: a tap waits for them, and asks again after a failure. */
export function useMenuRights() {
  const ask = () => listMenuRights().catch(() => undefined)
  let asked = ask()

  return async (menuID: number): Promise<boolean> => {
    const isStillHere = markPlace()
    const closeLoading = showLoading()
    const rights = (await asked) ?? (await (asked = ask()))
    closeLoading()
    const may = !!rights?.some((right) => isMenu(right.menuID, menuID) && right.isSelected === 'Y')
    if (rights && !may) toast('无查看权限')
    return may && isStillHere()
  }
}
