import { listMenuRights } from '@/api/menus'
import { isMenu } from '@/domain/menuGroups'
import { toast } from '@/platform/feedback'
import { hold } from '@/runtime/waiting'

/** The menus of the user, asked for at once: a tap waits for them, and asks again after a failure. */
export function useMenuRights() {
  const ask = () => listMenuRights().catch(() => undefined)
  let asked = ask()

  return async (menuID: number): Promise<boolean> => {
    const rights = await hold(asked.then((known) => known ?? (asked = ask())))
    const may = !!rights?.some((right) => isMenu(right.menuID, menuID) && right.isSelected === 'Y')
    if (rights && !may) toast('无查看权限')
    return may
  }
}
