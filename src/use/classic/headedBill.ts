import type { CartEntry } from '@/domain/classic/cart'
import { isSameId } from '@/domain/values'
import { readStored, removeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import type { BeforeCopy } from '../bill'
import { emptyCart, isUnanswered, keepWithCart, readCart, writeCart } from './cart'

interface Head {
  /** 2: the lines come from a saved bill. */
  type?: number
}

/**
 * An older bill whose head is chosen on a page of its own before there are any lines. Lines and head wait for their
 * user until the bill goes on; the carts that share a head never hold lines at the same time.
 */
export function headedBill<H extends Head>(
  key: string,
  carts: readonly string[],
  /** With another one of these it is another bill. */
  identity: readonly (keyof H)[],
) {
  const begunCarts = () => carts.filter((cart) => readCart(cart).length)
  const empty = () => carts.forEach(emptyCart)
  const find = () => readStored<H>(key)
  const keep = (head: H) => keepWithCart(carts[0]!, key, head)

  /** Lines belong to what they were chosen for. */
  async function mayChange() {
    if (!begunCarts().length) return true
    const question = { title: '清空', text: '如需切换仓库，请先清空购物车。', isDangerous: true }
    if (!(await confirm(question))) return false
    empty()
    return true
  }

  return {
    /** How the bill in the cart began. */
    read: () => find() ?? ({} as H),
    mayChange,

    /** The bill that waits to go on. Nothing leads back to what is left of a saved one that was taken up here. */
    takeUp(): H | undefined {
      const head = find()
      if (head?.type === 2) {
        removeStored(key)
        empty()
      }
      return begunCarts().length ? head : undefined
    },

    /** Notes how the bill begins, or goes on. Answers whether it can: lines of another one go only with consent. */
    async begin(head: H) {
      const former = find()
      const isSame = !!former && identity.every((field) => isSameId(former[field], head[field]))
      if (!isSame && !(await mayChange())) return false
      keep(head)
      return true
    },

    /** Puts the lines of a saved bill into a cart, in place of an unfinished one only with consent. */
    async place(head: H, cart: string, list: readonly CartEntry[], first?: BeforeCopy) {
      const isLeftOver = find()?.type === 2
      const isMissed = begunCarts().some((each) => !isLeftOver || isUnanswered(each))
      const text = '购物车中有未提交的单据，继续将清空购物车。'
      if (isMissed && !(await confirm({ title: '清空', text, confirmText: '继续' }))) return false
      await first?.()
      empty()
      keep(head)
      writeCart(cart, { list })
      return true
    },
  }
}
