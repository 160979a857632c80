import { computed } from 'vue'
import {
  billAmounts,
  countedLines,
  emptied,
  isEmptyCart,
  linesOf,
  PARTS,
  withoutMaterials,
  type CompositeCart,
  type Part,
} from '@/domain/bill/compositeCart'
import { withKeys, type BillLine } from '@/domain/bill/line'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { readPower } from '@/store/session'
import { clearCartData, dataInfo, getCartData, setCartData } from '@/store/carts'

/** The menu of a bill that is written during a visit; its customer is the visit's. */
export const VISIT = 83
type Drafts = Record<string, CompositeCart>

/** Where the unfinished bill of a menu lies, and the drafts of its customers. */
export const compositeKeys = (menuID: number) =>
  menuID === VISIT
    ? { record: 'inStoreEntry', drafts: 'inStoreBillInfo' }
    : { record: 'entryInfo', drafts: 'outStoreBillInfo' }

/** The bill that is open; several pages may work on it. */
let open: { menuID: number } | undefined

/**
 * The unfinished composite bill. It is stored at every change, so that neither a closed page nor a killed app
 * loses a line; each customer's bill is kept as his draft besides.
 */
export function useCompositeCart(menuID: number) {
  const keys = compositeKeys(menuID)
  const cart = computed(() => dataInfo.value as CompositeCart)

  const readDrafts = () => readStored<Drafts>(keys.drafts) ?? {}

  let mine = open?.menuID === menuID ? open : undefined
  /** Once the bill is closed or saved, what answers late belongs to none: another one may be open by then. */
  const isOpen = () => !!mine && mine === open
  function close() {
    clearCartData()
    open = undefined
  }

  function store(next: CompositeCart) {
    if (!isOpen()) return
    setCartData({ desc: keys.record, data: { ...next, ...billAmounts(next) }, isSet: true })
  }
  const change = (fields: Partial<CompositeCart>) => store({ ...cart.value, ...fields })

  /** Takes the stored bill as it is, with keys for lines that came without. */
  function load() {
    if (!isOpen()) mine = open = { menuID }
    getCartData({ desc: keys.record })
    const now = Date.now()
    const lists = PARTS.map((part) => [part.list, withKeys(linesOf(cart.value, part), now)])
    const stored = readPower().isMaterialManage === 'Y' ? cart.value : withoutMaterials(cart.value)
    const next: CompositeCart = { billType: 'XSD', ...stored, ...Object.fromEntries(lists) }
    store({ ...next, ...Object.fromEntries(PARTS.map((part) => [part.list, countedLines(next, part)])) })
  }

  function setLines(part: Part, lines: readonly BillLine[]) {
    const next = { ...cart.value, [part.list]: withKeys(lines, Date.now()) }
    // With its first line another bill begins.
    if (isEmptyCart(cart.value)) next.unanswered = undefined
    store({ ...next, [part.list]: countedLines(next, part) })
  }

  /** The user emptied the bill of this customer: an older draft must not come back. */
  function forgetDraft() {
    const { [cart.value.customerID ?? '']: _, ...others } = readDrafts()
    writeStored(keys.drafts, others)
  }

  return {
    cart,
    change,
    load,
    setLines,

    /** In words, what was sent of this bill and had no answer: it may have been saved. */
    unanswered: computed({
      get: () => cart.value.unanswered,
      set: (unanswered) => change({ unanswered }),
    }),

    removeLine(part: Part, keyValue?: string) {
      setLines(
        part,
        linesOf(cart.value, part).filter((line) => line.keyValue !== keyValue),
      )
      if (isEmptyCart(cart.value)) forgetDraft()
    },

    clear() {
      if (!isOpen()) return
      store({ ...emptied(cart.value), unanswered: undefined })
      forgetDraft()
    },

    /** Makes the customer's draft the current bill, if there is one. */
    restoreDraft(customerID: string): boolean {
      const draft = readDrafts()[customerID]
      if (!draft) return false
      writeStored(keys.record, draft)
      load()
      return true
    },

    /** On closing: a bill with lines becomes its customer's draft; an empty one leaves the draft alone. */
    keepDraft() {
      if (!isOpen()) return
      const { billNo: _, id: __, ...record } = cart.value
      writeStored(keys.record, record)
      if (record.customerID && !isEmptyCart(record))
        writeStored(keys.drafts, { ...readDrafts(), [record.customerID]: record })
      close()
    },

    /** The bill is saved: neither it nor its draft may be sent again. */
    finish() {
      if (!isOpen()) return
      forgetDraft()
      removeStored(keys.record)
      close()
    },
  }
}

export type CompositeBill = ReturnType<typeof useCompositeCart>
