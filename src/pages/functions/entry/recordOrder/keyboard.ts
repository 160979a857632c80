import { ref } from 'vue'
import type { ActiveField, EntryField } from '@/components/entryCommon/entryField'
import type { Goods } from '@/domain/bill/line'
import { PRICE_DECIMALS, pressKey, QTY_DECIMALS, type Key } from '@/domain/bill/typedNumber'

/** The quantity keyboard and the field it writes into; typing always starts from an empty text. */
export function useKeyboard(apply: (goods: Goods, field: EntryField, value: number) => void) {
  const isShown = ref(false)
  const active = ref<{ goods: Goods; field: ActiveField }>()

  return {
    isShown,
    activeIn: (goods: Goods) => (active.value?.goods === goods ? active.value.field : undefined),

    start(goods: Goods, field: EntryField) {
      active.value = { goods, field: { ...field, text: '' } }
      isShown.value = true
    },
    press(key: Key) {
      if (!active.value) return
      const { goods, field } = active.value
      const text = pressKey(field.text, key, field.field.endsWith('Price') ? PRICE_DECIMALS : QTY_DECIMALS)
      active.value = { goods, field: { ...field, text } }
      apply(goods, field, Number(text))
    },
    /** A tap beside the fields: the keyboard stays, and its keys do nothing until a field is tapped. */
    rest: () => void (active.value = undefined),
    hide() {
      active.value = undefined
      isShown.value = false
    },
    toggle() {
      active.value = undefined
      isShown.value = !isShown.value
    },
  }
}
