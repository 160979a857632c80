import { computed, reactive, ref, shallowRef } from 'vue'
import { usePage } from '@/runtime/page'
import { pickers, type PickerName } from './picker'

/** A row that can be chosen. */
export interface ChoiceRow {
  value?: string | number
  text: string
}

/** What the opener sends: its earlier choice, how to choose, and what some choosers take besides. */
export interface Opening<R = ChoiceRow> {
  list?: R[]
  isSingle?: boolean
  params?: Record<string, unknown>
  [extra: string]: unknown
}

export interface ChoiceRules<R> {
  /** Names the events between the page and its opener. */
  name: PickerName
  /** Where it isn't for the opener to say how many; several is the rule. */
  only?: 'one' | 'several'
  /** In single choice the tap answers, and not the button. */
  answersAtOnce?: boolean
  /** Rows with the same key are the same choice. */
  keyOf?: (row: R) => string
  /** What the opener gets of a chosen row. */
  toAnswer?: (row: R) => object
}

const byValue = ({ value }: ChoiceRow) => String(value)
const toRecord = ({ value, text }: ChoiceRow): object => ({ value, text })

/** One tap on a row: in single choice it is the choice; else it joins at the end, or leaves. */
export function tapRow<R extends ChoiceRow>(
  list: readonly R[],
  row: R,
  { isSingle = false, keyOf = byValue as (row: R) => string } = {},
): R[] {
  if (isSingle) return [row]
  const others = list.filter((chosen) => keyOf(chosen) !== keyOf(row))
  return others.length < list.length ? others : [...others, row]
}

/**
 * What is chosen on a chooser page: at first what the opener held, in the order of choosing.
 * `rules` may change while the page is open.
 */
export function useChoosing<R extends ChoiceRow>(
  rules: ChoiceRules<R>,
  opened?: (opening: Opening<R>) => void,
) {
  const page = usePage()
  const [, openingEvent, answerEvent] = pickers[rules.name]
  const list = shallowRef<readonly R[]>([])
  const isSingleAsked = ref(false)
  const isSingle = computed(() => rules.only === 'one' || (isSingleAsked.value && !rules.only))
  const keyOf = (row: R) => (rules.keyOf ?? byValue)(row)
  const keys = computed(() => new Set(list.value.map(keyOf)))

  page.channel.on(openingEvent, (opening: Opening<R>) => {
    if (opening.list) list.value = opening.list
    isSingleAsked.value = !!opening.isSingle
    opened?.(opening)
  })

  function answer() {
    page.channel.emit(answerEvent, { data: list.value.map(rules.toAnswer ?? toRecord) })
    void page.close()
  }

  return reactive({
    list,
    /** Whether the choice waits for a button. */
    isConfirmed: computed(() => !(isSingle.value && rules.answersAtOnce)),
    has: (row: R) => keys.value.has(keyOf(row)),
    tap(row: R) {
      list.value = tapRow(list.value, row, { isSingle: isSingle.value, keyOf })
      if (isSingle.value && rules.answersAtOnce) answer()
    },
    answer,
  })
}
