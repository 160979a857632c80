import { computed, reactive, ref, shallowRef, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { confirm } from '@/runtime/modal'
import { bring } from '@/runtime/waiting'
import { pick } from '@/use/picker'

/** Goods for a customer leave a warehouse at once, or are ordered and brought later. */
export const RETURN_WAYS = [
  { value: 'IMMEDIATELY', text: '直接还货' },
  { value: 'ORDER', text: '订单还货' },
] as const
export type ReturnWay = (typeof RETURN_WAYS)[number]['value']

export interface SourceWarehouse {
  warehouseID: string
  warehouseName: string
  /** "Y": its stock may fall below zero when goods leave it, or when they are ordered. */
  isOverOut?: string
  isOverInv?: string
}

interface Options {
  /** The user's own warehouse: what goes at once leaves it, and on a visit no other. It may still be on its way. */
  own?: MaybeRefOrGetter<SourceWarehouse | undefined>
  isBound: boolean
  /**
   * Whether goods were entered that may not go without a question: they were checked against the stock of one warehouse.
   * `next` is the way that the user turns to.
   */
  hasGoods(next?: ReturnWay): boolean
  /** Asked before they are dropped. */
  question: string
  /** Another warehouse is in force. */
  changed(): void
  /** Before a warehouse is chosen: fails when nothing can leave now. */
  check(): Promise<unknown>
}

/** In which way goods go back to a customer, and from where. */
export function useReturnSource({ own, isBound, hasGoods, question, changed, check }: Options) {
  const way = ref<ReturnWay>('IMMEDIATELY')
  const warehouse = shallowRef(toValue(own))
  watch(
    () => toValue(own),
    (found) => {
      if (way.value !== 'IMMEDIATELY' || warehouse.value) return
      warehouse.value = found
      changed()
    },
  )

  async function take(next?: SourceWarehouse, nextWay?: ReturnWay) {
    if (hasGoods(nextWay) && !(await confirm({ title: '提示', text: question }))) return false
    warehouse.value = next
    changed()
    return true
  }

  const isFixed = computed(() => isBound && way.value === 'IMMEDIATELY')
  return reactive({
    way,
    warehouse,
    isFixed,
    wayText: computed(() => RETURN_WAYS.find(({ value }) => value === way.value)!.text),
    /** Whether more may leave than there is. */
    mayExceedStock: computed(
      () => warehouse.value?.[way.value === 'ORDER' ? 'isOverInv' : 'isOverOut'] === 'Y',
    ),

    async turnTo(next: ReturnWay) {
      const source = next === 'IMMEDIATELY' ? toValue(own) : undefined
      if (next !== way.value && (await take(source, next))) way.value = next
    },

    async choose() {
      if (isFixed.value || !(await bring(check().then(() => true)))) return
      const { warehouseID: value = '', warehouseName: text = '' } = warehouse.value ?? {}
      const list = value ? [{ value, text }] : []
      const [chosen] = (await pick('warehouse', { isSingle: true, type: 2, ...(value && { list }) })) ?? []
      if (!chosen || String(chosen.value) === String(value)) return
      const { isOverOut, isOverInv } = chosen as Partial<SourceWarehouse>
      await take({ warehouseID: String(chosen.value), warehouseName: chosen.text, isOverOut, isOverInv })
    },
  })
}

export type ReturnSource = ReturnType<typeof useReturnSource>
