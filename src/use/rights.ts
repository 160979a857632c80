import { watch } from 'vue'
import { askCostPriceRight, listButtonRights } from '@/api/menus'
import { ServerFailure, unlessLost } from '@/common/request'
import { hasMenuRights } from '@/domain/edition'
import { toast } from '@/platform/feedback'
import { readStored, writeStored, removeStored } from '@/platform/storage'
import { topPage, type OpenPage } from '@/runtime/stack'
import { hold } from '@/runtime/waiting'
import { readPower } from '@/store/session'
import { offerRetry, useLoaded } from './loaded'

interface Menu {
  id: string | number
}
const readMenu = () => readStored<Menu>('menuID')

/** Notes the menu through which the user enters a function: the button rights are asked for it. */
export function noteMenu(id: Menu['id']) {
  if (hasMenuRights(readPower())) writeStored('menuID', { id })
  else removeStored('menuID')
}

/**
 * A page works in the menu through which it was entered, whatever has been opened from it meanwhile. The tabs belong to
 * none.
 */
export function keepMenus() {
  const menus = new WeakMap<OpenPage, Menu | undefined>()
  function enter(page?: OpenPage) {
    if (!page) return
    if (!menus.has(page)) menus.set(page, page.record.tab === undefined ? readMenu() : undefined)
    const menu = menus.get(page)
    if (menu) writeStored('menuID', menu)
    else removeStored('menuID')
  }
  // Before the page is drawn, or told that it shows: it may ask for its rights then.
  watch(topPage, enter, { flush: 'sync' })
}

interface Asked {
  /** 1: the names of the buttons in place of their ids. */
  type?: number | string
  billType?: string
}

/**
 * Where the server refuses to tell the rights there are none: it would refuse again, and what needs no right has to go on
 * all the same. Rejects when there was no answer: that doesn't mean "no rights".
 */
async function readRights(menuID: string | number, { type, billType = '' }: Asked): Promise<string[]> {
  const rights = await listButtonRights(menuID, billType).catch((error: unknown) => {
    if (error instanceof ServerFailure) return []
    throw error
  })
  return rights
    .filter((right) => right.isEnabled === 'Y')
    .map((right) => (Number(type) === 1 ? right.buttonDesc : String(right.buttonID)))
}

/**
 * The buttons that the user may use in a menu: their names for type 1, else their ids. No menu means the one that was
 * entered.
 */
export const getBtnPower = (type?: number | string, menu?: string | number, billType?: string) =>
  readRights(menu || readMenu()?.id || '', { type, billType })

/**
 * The rights for what a page will do later. They are asked for at once, and always in the menu through which the page
 * was entered, whatever is opened from it meanwhile.
 */
export function askRights(menu?: string | number, asked: Asked = {}) {
  const menuID = menu || readMenu()?.id || ''
  const rights = useLoaded<readonly string[]>(() => readRights(menuID, asked), [])
  /** `whenRead` for a tap that is waiting for them. */
  return Object.assign(rights, { known: () => hold(rights.whenRead()) })
}

export type Rights = ReturnType<typeof askRights>

/** What the user may do on a page. Where that can't be read buttons are missing, so the page offers to ask again. */
export function useRights(menu?: string | number, asked?: Asked) {
  const rights = askRights(menu, asked)
  offerRetry(Object.assign(rights, { name: '权限' }))
  return rights
}

/** Whether a saved bill is printed: by a right of the menu, or in editions without such rights by a setting. */
export async function printTypeAfterSave(rights: Rights, right = '21') {
  const power = readPower()
  if (!hasMenuRights(power)) return power.isPrintPreview === 'Y' ? '1' : '0'
  const known = await rights.whenRead()
  // In place of the request client's words, after which the user would write the bill again.
  if (!known) toast('单据已保存，但打印权限读取失败')
  return known?.includes(right) ? '1' : '0'
}

export type CostPriceCode =
  | 'isAllocateRecord'
  | 'isInventoryReport'
  | 'isItemDefine'
  | 'isPurchaseRecord'
  | 'isPurchaseReport'
  | 'isPurchaseReturn'
  | 'isSaleReport'

/**
 * Whether the user may see cost prices on a kind of page. A general setting decides where the server refuses to tell, and
 * in editions without such rights. Rejects when the answer got lost: then nobody knows.
 */
export async function getCostPricePower(code: CostPriceCode) {
  const hasOwnRight = hasMenuRights(readPower())
  const answer = await askCostPriceRight(code).catch(hasOwnRight ? unlessLost(undefined) : () => undefined)
  const { allowCostPrice } = (hasOwnRight && answer) || readPower()
  return { allowCostPrice }
}
