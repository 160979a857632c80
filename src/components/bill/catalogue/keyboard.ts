import { ref, shallowRef } from 'vue'
import { PRICE_DECIMALS, pressKey, QTY_DECIMALS, type Key } from '@/domain/bill/typedNumber'
import type { ActiveField, EntryField } from '../entryField'

/** The quantity keyboard and the field it writes into; typing always starts from an empty text. */
export function useKeyboard<Row>(
  listed: () => readonly Row[],
  apply: (row: Row, field: EntryField, value: number) => void,
) {
  const isShown = ref(false)
  const active = shallowRef<{ row: Row; field: ActiveField }>()

  return {
    isShown,
    activeIn: (row: Row) => (active.value?.row === row ? active.value.field : undefined),

    start(row: Row, field: EntryField) {
      active.value = { row, field: { ...field, text: '' } }
      isShown.value = true
    },
    press(key: Key) {
      // After a search or another category the field may be gone, and nobody would see what is written.
      if (!active.value || !listed().includes(active.value.row)) return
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

export type Keyboard<Row> = ReturnType<typeof useKeyboard<Row>>
