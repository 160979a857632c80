import { computed, shallowRef, type ShallowRef } from 'vue'
import type { LineContext } from '@/api/saleEntry'
import { numbered, withKeys, type Goods } from '@/domain/bill/line'
import type { LineKind } from '@/domain/bill/lineKind'
import { countedLines, linesOf, type BillPart } from '@/domain/bill/parts'
import type { Plan } from '@/domain/bill/plans'
import { isSameId } from '@/domain/values'
import { flushStorage, readStored, removeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { writeDraft, writeDraftIn } from '@/store/drafts'
import type { BeforeCopy } from '@/use/bill'
import type { ChosenWarehouse } from './WarehouseRow.vue'

/** What every unfinished bill of a customer holds; its lists of lines lie beside. */
export interface CustomerCart {
  customerID?: string | number
  customerName?: string
  /** A saved bill that is being edited has its number, */
  billNo?: string
  /** and gives back what lay in its place before. Never sent. */
  former?: CustomerCart
  /** A copy whose goods have yet to be read again: it can't be settled, and is never sent. */
  isStale?: boolean
  /** A save that had no answer, in words; never sent. */
  unanswered?: string
  [field: string]: unknown
}

/** Where the unfinished bills of a kind lie. */
export interface BillPlace {
  /** The one that is open. Without a place of its own it lies among the drafts. */
  record?: string
  /** One for each customer. */
  drafts: string
  parts: readonly Pick<BillPart, 'list'>[]
  /** Its lists that hold no goods. */
  extras?: readonly Pick<BillPart, 'list'>[]
}

/** A warehouse of a bill. */
export interface House {
  label: string
  /** What the user reads when he wants to add goods without it. */
  missing: string
  /** Only warehouses for such bills are offered. */
  billType: string
  /** Where the bill keeps it. */
  fields: Record<keyof ChosenWarehouse, string>
}

/** A tab for a list without goods. */
export interface ExtraPart extends BillPart {
  /** What it holds. */
  noun: string
  house: House
}

/** All that tells one kind of customer's bill from another while it is written. */
export interface BillRules<C extends CustomerCart, P extends BillPart> extends BillPlace {
  parts: readonly P[]
  /** What a new one begins with. */
  blank: C
  kindOf(part: P): LineKind
  /** The warehouses of a part, first the one whose stock it draws on. */
  housesOf(part: P): readonly House[]
  isStockChecked(cart: C, part: P): boolean
  /** What follows from its lines. */
  amountsOf(cart: C): Partial<C>
  /** What else there is to do when the stored bill is taken up, and when it loses its lines. */
  opened?(cart: C): C
  emptied?(cart: C): C
  /** What is left of it for another day. */
  kept?(cart: C): C
  /** Goods and promotions as they stand now; promotions that can't be asked for stay as they are. */
  reread: {
    goods(ids: readonly string[], context: LineContext): Promise<readonly Goods[]>
    plans?(
      ids: readonly string[],
      context: LineContext,
    ): Promise<readonly Pick<Plan, 'planID' | 'itemList'>[]>
  }
}

type Drafts = Record<string, CustomerCart>
const readDrafts = ({ drafts }: BillPlace) => readStored<Drafts>(drafts) ?? {}

const setDraft = ({ drafts }: BillPlace, customerID: unknown, draft?: CustomerCart) =>
  writeDraftIn(drafts, String(customerID), draft, 'waits')

const isEmptyIn = ({ parts, extras = [] }: BillPlace, cart: CustomerCart = {}) =>
  [...parts, ...extras].every((part) => !linesOf(cart, part).length)

const recordOf = (place: BillPlace, customerID: unknown) =>
  place.record ? readStored<CustomerCart>(place.record) : readDrafts(place)[String(customerID)]

function setRecord(place: BillPlace, customerID: unknown, cart?: CustomerCart) {
  if (!place.record) setDraft(place, customerID, cart)
  else if (cart) writeDraft(place.record, cart, { goesTo: place.drafts })
  else removeStored(place.record)
}

/** The bill that was begun, under the edit that may lie over it. */
export const begunBill = <C extends CustomerCart>(cart?: C) => (cart?.billNo ? (cart.former as C) : cart)

/** The open bill of a kind; several pages may work on it. */
interface Desk {
  cart: ShallowRef<CustomerCart>
  /** Another one for each bill that is opened. */
  opening?: object
}
const desks = new Map<string, Desk>()
function deskOf({ drafts }: BillPlace): Desk {
  const desk = desks.get(drafts) ?? { cart: shallowRef({}) }
  desks.set(drafts, desk)
  return desk
}

/** Whether another bill would take the place of something that the customer's next one begins with. */
function hasBegunBill(place: BillPlace, customerID: unknown): boolean {
  const record = begunBill(recordOf(place, customerID))
  const isHis = String(record?.customerID) === String(customerID)
  return !isEmptyIn(place, readDrafts(place)[String(customerID)]) || (isHis && !isEmptyIn(place, record))
}

/** Puts a saved bill, or a copy of it, where its entry page will find it. */
export function placeBill(place: BillPlace, bill: CustomerCart) {
  const { customerID } = bill
  const former = begunBill(recordOf(place, customerID))
  // A bill that is open below, or was when the app was killed, may not be among the drafts yet.
  if (!bill.billNo && former?.customerID && !isEmptyIn(place, former))
    setDraft(place, former.customerID, former)
  setRecord(place, customerID, bill.billNo ? { ...bill, former } : bill)
  // What is still answered to the page below belongs to the bill that was there.
  deskOf(place).opening = undefined
}

/** Asks the user before another bill takes the place of what its customer has begun. */
export async function mayReplace(
  place: BillPlace,
  { customerID, customerName = '' }: CustomerCart,
  deed: '复制' | '切换',
) {
  const text = `${customerName}有未提交的单据，${deed}后将被替换，是否继续？`
  return !hasBegunBill(place, customerID) || !!(await confirm({ title: '提示', text, confirmText: '继续' }))
}

/** Puts a copy of a saved bill there, unless the user would rather keep what it would replace. */
export async function placeCopy(place: BillPlace, copy: CustomerCart, first?: BeforeCopy): Promise<boolean> {
  if (!(await mayReplace(place, copy, '复制'))) return false
  await first?.()
  placeBill(place, { ...copy, isStale: true })
  return true
}

/**
 * The unfinished bill of a customer. It is stored at every change, so that neither a closed page nor a killed app
 * loses a line; each customer's bill is kept as his draft besides. A saved bill that is edited leaves the drafts alone.
 */
export function useCustomerBill<C extends CustomerCart, P extends BillPart>(rules: BillRules<C, P>) {
  const { parts, extras = [], blank } = rules
  const desk = deskOf(rules)
  const cart = computed(() => desk.cart.value as C)
  const isEmpty = (bill = cart.value) => isEmptyIn(rules, bill)

  let mine = desk.opening
  /** Once the bill is closed or saved, what answers late belongs to none: another one may be open by then. */
  const isOpen = () => !!mine && mine === desk.opening
  /** Whose bill the page shows again when one above it has closed. */
  let customerID: unknown
  /** This page has taken up what was stored. */
  let isTaken = false
  function leave() {
    desk.cart.value = {}
    desk.opening = undefined
  }

  /**
   * The open bill, as another window of the browser may have left it. One for somebody else in its place changes nothing
   * here; one that was sent there is gone.
   */
  function stored(ofCustomer: unknown): C | undefined {
    const there = recordOf(rules, ofCustomer)
    const { billNo } = cart.value
    const isSame = isSameId(there?.customerID, ofCustomer) && isSameId(there?.billNo, billNo)
    if (!rules.record || isSame) return there as C | undefined
    return billNo || there?.customerID || readDrafts(rules)[String(ofCustomer)] ? cart.value : undefined
  }
  /** Another window's bill gives way, and waits among the drafts. */
  function makeRoom(ofCustomer: unknown) {
    const there = rules.record ? readStored<CustomerCart>(rules.record) : undefined
    const isOurs = [ofCustomer, cart.value.customerID].some((id) => isSameId(id, there?.customerID))
    const begun = begunBill(there)
    if (isOurs || !begun?.customerID || isEmptyIn(rules, begun)) return
    setDraft(rules, begun.customerID, begun)
    // At once: it may be on its way there, and is no draft any more as soon as it has arrived.
    void flushStorage()
  }
  /** A bill that ends leaves its place to what lay there before. */
  function giveBack({ customerID, former } = cart.value) {
    if (isSameId(recordOf(rules, customerID)?.customerID, customerID)) setRecord(rules, customerID, former)
  }

  function store(next: C) {
    if (!isOpen()) return
    makeRoom(next.customerID)
    const lists = parts.map((part) => [
      part.list,
      countedLines(linesOf(next, part), rules.isStockChecked(next, part), rules.kindOf(part)),
    ])
    const others = extras.map((part) => [part.list, numbered(linesOf(next, part))])
    const counted: C = { ...next, ...Object.fromEntries([...lists, ...others]) }
    desk.cart.value = { ...counted, ...rules.amountsOf(counted) }
    customerID = next.customerID
    if (rules.record || customerID) setRecord(rules, customerID, desk.cart.value)
  }
  /** What was sent without an answer waits for its customer: whoever sends it again has to be asked. */
  function keepUnanswered(next: Partial<C>) {
    const { customerID: former, unanswered, billNo } = cart.value
    const isOther = 'customerID' in next && !isSameId(next.customerID, former)
    if (isOther && unanswered && !billNo && !isEmpty()) setDraft(rules, former, cart.value)
  }
  function change(fields: Partial<C>, from = cart.value) {
    if (isOpen()) keepUnanswered(fields)
    store({ ...from, ...fields })
  }
  const keyed = (bill: C): C => {
    const now = Date.now()
    const lists = [...parts, ...extras].map((part) => [part.list, withKeys(linesOf(bill, part), now)])
    return { ...bill, ...Object.fromEntries(lists) }
  }

  /** Takes the stored bill as it is, with keys for lines that came without. */
  function load(ofCustomer = customerID) {
    // What has no customer yet may lie nowhere else.
    if (isOpen() && !rules.record && !ofCustomer) return
    const next = { ...blank, ...(isTaken && isOpen() ? stored(ofCustomer) : recordOf(rules, ofCustomer)) }
    if (!isOpen()) mine = desk.opening = {}
    isTaken = true
    store(keyed(rules.opened?.(next) ?? next))
  }

  /** The user emptied the bill of this customer: an older draft must not come back. */
  function forgetDraft() {
    if (!cart.value.billNo && rules.record) setDraft(rules, cart.value.customerID)
  }

  function setLines(part: Pick<BillPart, 'list'>, lines: readonly { keyValue?: string }[]) {
    const next = { ...cart.value, [part.list]: withKeys(lines, Date.now()) }
    // With its first line another bill begins.
    if (isEmpty() && !next.billNo) next.unanswered = next.isStale = undefined
    store(next)
  }

  function emptied(): C {
    const next = { ...cart.value, ...Object.fromEntries([...parts, ...extras].map(({ list }) => [list, []])) }
    return rules.emptied?.(next) ?? next
  }

  return {
    rules,
    cart,
    change,
    load,
    setLines,
    isEmpty: () => isEmpty(),

    /** Where the lines of a part come from. */
    contextOf: (part: P): LineContext => ({
      customerID: String(cart.value.customerID ?? ''),
      warehouseID: String(cart.value[rules.housesOf(part)[0]!.fields.warehouseID] ?? ''),
      billType: part.billType,
    }),

    /** In words, what was sent of this bill and had no answer: it may have been saved. */
    unanswered: computed({
      get: () => cart.value.unanswered,
      set: (unanswered) => change({ unanswered } as Partial<C>),
    }),

    removeLine(part: Pick<BillPart, 'list'>, keyValue?: string) {
      setLines(
        part,
        linesOf(cart.value, part).filter((line) => line.keyValue !== keyValue),
      )
      if (isEmpty()) forgetDraft()
    },

    /** The same bill without lines, and with what is given. */
    changeEmptied: (fields: Partial<C>) => change(fields, emptied()),

    clear(fields: Partial<C> = {}) {
      if (!isOpen()) return
      store({ ...emptied(), unanswered: undefined, ...fields })
      forgetDraft()
    },

    /** Makes the customer's draft the current bill, if there is one. */
    restoreDraft(ofCustomer: string): boolean {
      const draft = readDrafts(rules)[ofCustomer]
      if (!draft) return false
      makeRoom(ofCustomer)
      setRecord(rules, ofCustomer, draft)
      load(ofCustomer)
      return true
    },

    /** On closing: a bill with lines becomes its customer's draft; an empty one leaves the draft alone. */
    keepDraft() {
      if (!isOpen()) return
      const { billNo, customerID } = cart.value
      const isKept = customerID && (!rules.record || !isEmpty())
      // An edit that isn't saved never was.
      if (billNo) giveBack()
      else if (isKept) setDraft(rules, customerID, rules.kept?.(cart.value) ?? cart.value)
      leave()
    },

    /** The bill is saved: neither it nor its draft may be sent again. */
    finish() {
      if (!isOpen()) return
      forgetDraft()
      giveBack()
      customerID = undefined
      leave()
    },
  }
}

export type CustomerBill<C extends CustomerCart = any, P extends BillPart = any> = ReturnType<
  typeof useCustomerBill<C, P>
>
