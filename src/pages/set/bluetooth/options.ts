import { computed, ref, shallowRef } from 'vue'
import type { Language } from '@/domain/print/printer'
import {
  PRINT_ITEMS,
  printFlags,
  withItems,
  type PrintFlags,
  type PrintSettings,
} from '@/domain/print/receipt'
import { readStored, writeStored } from '@/platform/storage'
import { toggled } from './items'

const keyOf = (billType?: string) => (billType ? `printCustomPower_${billType}` : 'printCustomPower')

/** How the user wants his receipts. Each bill type keeps its own ticks; at first it takes those for all. */
export function usePrintOptions() {
  const language = ref<Language>(readStored('instruct') || 'ESC')
  /** In millimetres. */
  const paper = ref(readStored<string>('printspecs') || '58')

  const billType = ref('')
  const items = shallowRef<readonly string[]>([])
  /** The user's own tick beats what the server said before. */
  const isChanged = ref(false)
  const selection = shallowRef<readonly string[]>([])
  const settings = shallowRef<PrintSettings>({})
  /** The server's flags for each bill type. */
  const typeFlags = shallowRef<Record<string, PrintFlags>>({})

  function flagsOf(type: string) {
    const first = printFlags({
      selection: selection.value,
      items: items.value,
      settings: settings.value,
      billType: typeFlags.value[type] ?? {},
    })
    return isChanged.value ? withItems(first, items.value) : first
  }
  const flags = computed(() => flagsOf(billType.value))
  const ticked = computed(() => PRINT_ITEMS.filter((item) => flags.value[item] === 'Y'))

  function keep(list: readonly string[]) {
    items.value = list
    writeStored(keyOf(billType.value), list)
  }

  /** Without a type for a batch, or when there is no bill. */
  function start(type = '', selected: unknown = []) {
    billType.value = type
    selection.value = Array.isArray(selected) ? selected : []
    const own = readStored<string[]>(keyOf(type))
    keep(own?.length ? own : (readStored<string[]>(keyOf()) ?? []))
  }
  start()

  return {
    language,
    paper,
    settings,
    typeFlags,
    flagsOf,
    flags,
    ticked,
    start,
    toggle(item: string) {
      keep(toggled(ticked.value, item))
      isChanged.value = true
    },
    setLanguage(value: Language) {
      language.value = value
      writeStored('instruct', value)
    },
    setPaper(value: string) {
      paper.value = value
      writeStored('printspecs', value)
    },
    /** The enterprise's width holds until the user has chosen one. */
    setSettings(given: PrintSettings) {
      if (!readStored('printspecs') && given.printspecs) this.setPaper(String(given.printspecs))
      settings.value = given
    },
  }
}

export type PrintOptions = ReturnType<typeof usePrintOptions>
