/*
 * Finds lines of a stocktaking sheet by name or code and passes the first hit to `show`. Typing
 * changes nothing until `search` copies the trimmed text; from then on the hits follow the lines.
 */
import { computed, ref } from 'vue'
import type { CountLine } from '@/domain/stocktaking'
import { toast } from '@/platform/feedback'

const CODES = ['midBarCode', 'salBarCode', 'invBarCode', 'helpCode', 'itemCode'] as const

/**
 * Upper and lower case count as equal, codes that are neither text nor number are passed over, and
 * a line without a name never matches.
 */
function holds(line: CountLine, text: string) {
  const word = text.toLowerCase()
  const isIn = (value: unknown) =>
    (typeof value === 'string' || typeof value === 'number') && String(value).toLowerCase().includes(word)
  return !!line.itemName && [line.itemName, ...CODES.map((code) => line[code])].some(isIn)
}

/** Looks for goods on the sheet, and tells in which lines they are, also after the lines have changed. */
export function useLineSearch(lines: () => readonly CountLine[], show: (number: number) => void) {
  const text = ref('')
  const searched = ref('')
  // Numbers run from 1: hits at indexes 0 and 2 give [1, 3].
  const found = computed(() =>
    searched.value ? lines().flatMap((line, at) => (holds(line, searched.value) ? at + 1 : [])) : [],
  )
  return {
    text,
    found,
    search() {
      searched.value = text.value.trim()
      if (searched.value && !found.value.length) return toast('没有找到此商品')
      // An empty search calls `show` with 0, which is no line's number.
      show(found.value[0] ?? 0)
    },
  }
}
