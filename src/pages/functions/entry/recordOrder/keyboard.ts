import { ref } from 'vue'
import type { ActiveField, EntryField } from '@/components/entryCommon/entryField'
import type { Goods } from '@/domain/bill/line'
import type { Plan } from '@/domain/bill/plans'
import { PRICE_DECIMALS, pressKey, QTY_DECIMALS, type Key } from '@/domain/bill/typedNumber'

/** The quantity keyboard and the field it writes into; typing always starts from an empty text. */
type Row = Goods | Plan

export function useKeyboard(apply: (row: Row, field: EntryField, value: number) => void) {
  const isShown = ref(false)
  const active = ref<{ row: Row; field: ActiveField }>()

  return {
    isShown,
    activeIn: (row: Row) => (active.value?.row === row ? active.value.field : undefined),

    start(row: Row, field: EntryField) {
      active.value = { row, field: { ...field, text: '' } }
      isShown.value = true
    },
    press(key: Key) {
      if (!active.value) return
      const { row, field } = active.value
      const text = pressKey(field.text, key, field.field.endsWith('Price') ? PRICE_DECIMALS : QTY_DECIMALS)
      active.value = { row, field: { ...field, text } }
      apply(row, field, Number(text))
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
