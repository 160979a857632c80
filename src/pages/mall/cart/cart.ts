import { computed, reactive } from 'vue'
import type { CartLine } from '@/api/mall'
import { shop } from '@/business/mall/shop'
import { toFixedRe } from '@/domain/rounding'
import { orderProblem, standsAlone, totalOf } from '@/domain/mall/cart'
import { toast } from '@/platform/feedback'
import { leaveField } from '@/platform/keyboard'
import { confirm } from '@/runtime/modal'
import { useLoaded } from '@/use/loaded'
import { useTicks } from '@/use/ticks'

/** The user's cart as the shop holds it, and what he ticks in it. Every reading takes the ticks away. */
export function useCart() {
  const loaded = useLoaded<CartLine[] | undefined>(shop.listCart, undefined, { start: 'manual' })
  const lines = computed(() => loaded.value ?? [])
  const ticks = useTicks(
    () => lines.value,
    ({ id }) => String(id),
  )
  const chosen = computed(() => lines.value.filter(ticks.isTicked))
  /** What has been typed and is not yet stored, by line. */
  const typed = reactive(new Map<number, number>())
  const quantityOf = (line: CartLine) => typed.get(line.id) ?? line.quantity
  const asTyped = (line: CartLine) => ({ ...line, quantity: quantityOf(line) })

  async function read() {
    const isRead = await loaded.reload()
    if (isRead) ticks.tick([])
    return isRead
  }

  /** Tells whether the shop took it. */
  const settles = (call: Promise<unknown>) =>
    call.then(
      () => true,
      () => false,
    )
  async function remove(ids: readonly number[]) {
    if (!ids.length || !(await settles(shop.removeFromCart(ids)))) return
    ids.forEach((id) => typed.delete(id))
    void read()
  }

  async function askRemoval(line: CartLine) {
    const text = '是否确认从购物车中删除此商品?'
    if (await confirm({ title: '删除提示', text })) await remove([line.id])
    typed.delete(line.id)
  }

  /** What is on its way to the shop, by line. */
  const sent = new Map<number, number>()
  async function store(line: CartLine, quantity: number) {
    sent.set(line.id, quantity)
    const isTaken = await settles(shop.changeQuantity(line.id, quantity))
    if (sent.get(line.id) === quantity) sent.delete(line.id)
    if (isTaken)
      loaded.value = lines.value.map((each) => (each.id === line.id ? { ...each, quantity } : each))
    // The user may be typing again, here or in another line.
    if (typed.get(line.id) === quantity) typed.delete(line.id)
    return (await read()) && isTaken
  }

  /** Whether all that was typed is stored, while that is being found out. */
  let change: Promise<boolean> | undefined
  function fieldLeft(line: CartLine) {
    const quantity = quantityOf(line)
    if (quantity === (sent.get(line.id) ?? line.quantity)) {
      // From now on the shop says how many there are.
      if (!sent.has(line.id)) typed.delete(line.id)
      return
    }
    if (!(quantity > 0)) return void askRemoval(line)
    const mine = Promise.all([change, store(line, quantity)]).then((answers) => !answers.includes(false))
    change = mine
    void mine.finally(() => {
      if (change === mine) change = undefined
    })
  }

  return {
    loaded,
    lines,
    ...{ read, remove, chosen, quantityOf, fieldLeft },
    ...{ isTicked: ticks.isTicked, toggle: ticks.toggle, toggleAll: ticks.toggleAll, isAll: ticks.isAll },
    total: computed(() => toFixedRe(totalOf(chosen.value.map(asTyped)))),
    /** Why a line can't be ordered with the others that are ticked. */
    obstacle({ cart_type }: CartLine) {
      if (cart_type === 'invalid') return '已失效'
      return cart_type === 'activity' && !standsAlone(chosen.value) ? '活动商品,仅支持单独购买' : ''
    },
    type: (line: CartLine, quantity: number) => void typed.set(line.id, quantity),

    /** The ticked lines, once what was typed is stored; nothing when they can't be ordered. */
    async toOrder(): Promise<number[] | undefined> {
      const ids = chosen.value.map(({ id }) => id)
      leaveField()
      // Whether a line goes is for the user to say: nobody waits for that.
      if ([...typed.values()].some((quantity) => !(quantity > 0))) return undefined
      if (change && !(await change)) return undefined
      const problem = orderProblem(lines.value.filter(({ id }) => ids.includes(id)))
      if (problem) return void toast(problem)
      return ids
    },
  }
}
