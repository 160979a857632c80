import { CLASSIC_KINDS } from '@/domain/classic/kinds'
import type { ClassicLine } from '@/domain/classic/line'
import { readStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { writeDraft } from '@/store/drafts'
import { readVisit } from '@/store/visit'
import type { BeforeCopy } from '@/use/bill'
import { readCart, removeCart, useUnanswered, writeCart } from '@/use/classic/cart'

/** Goods that a shop gets in place of a fee, and the cart in which they are picked. */
export const [GOODS_FEE] = CLASSIC_KINDS.goodsFee
export const CART = 'storeList'

/** The name of the shop for which they were picked. */
const SHOP = 'storeListShop'
const noteShop = (name = '') => writeDraft(SHOP, name, 'waits')

/** Goods that were picked and not sent lie in the cart, perhaps for another shop; and the server may have them. */
function leftText() {
  const lost = useUnanswered(CART).value
  const shop = readStored<string>(SHOP)
  return lost
    ? `上一次提交没有收到结果，单据可能已经保存：${lost}。`
    : `购物车中还有${shop ? `为${shop}选择的` : ''}${readCart(CART).length}行未提交的冲抵商品。`
}

/** Before goods are picked on a visit: those that were left go on or go, as the user says. False: he went back. */
export async function mayPickGoods(): Promise<boolean> {
  const isKept =
    readCart(CART).length > 0 &&
    (await confirm({
      title: '提示',
      text: `${leftText()}是否继续使用这些商品？`,
      confirmText: '继续使用',
      cancelText: '重新选择',
      closeOnOverlay: false,
    }))
  if (isKept === undefined) return false
  const { customerName } = readVisit()
  if (!isKept) removeCart(CART)
  noteShop(customerName)
  return true
}

/** Fills the cart with the goods of a saved fee, unless the user would rather keep what lies there. */
export async function copyGoods(
  lines: readonly ClassicLine[],
  customerName?: string,
  first?: BeforeCopy,
): Promise<boolean> {
  const text = `${leftText()}复制后将被替换，是否继续？`
  if (readCart(CART).length && !(await confirm({ title: '提示', text, confirmText: '继续' }))) return false
  await first?.()
  removeCart(CART)
  writeCart(CART, { list: lines })
  noteShop(customerName)
  return true
}
