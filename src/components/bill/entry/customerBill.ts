import { computed, shallowReactive, shallowRef } from 'vue'
import type { LineContext } from '@/api/saleEntry'
import { numbered, withKeys, type Goods } from '@/domain/bill/line'
import type { LineKind } from '@/domain/bill/lineKind'
import { countedLines, linesOf, type BillPart } from '@/domain/bill/parts'
import type { Plan } from '@/domain/bill/plans'
import { isSameId } from '@/domain/values'
import { toast } from '@/platform/feedback'
import { readStored, removeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { hold } from '@/runtime/waiting'
import { writeDraft, writeDraftIn } from '@/store/drafts'
import type { BeforeCopy } from '@/use/bill'
import { endPicks } from '../catalogue/keptPicks'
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
  housesOf(part: P): readonly [House, ...House[]]
  isStockChecked(cart: C, part: P): boolean
  /** What follows from its lines. */
  amountsOf(cart: C): Partial<C>
  /** What else there is to do when the stored bill is taken up, and when it loses its lines. */
  opened?(cart: C): C
  emptied?(cart: C): C
  /** What goes with the lines when the user clears the bill. */
  notes?: Partial<C>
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

/** Where the part isn't the one in view. */
export const missingText = ({ text }: BillPart, { label }: House) => `请选择“${text}”的${label}`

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

/** A bill that is being written: the settlement works on that of the entry page below it. */
interface Desk {
  cart: CustomerCart
}
/** Before a bill is taken up, and once it is saved. */
const NO_BILL: CustomerCart = {}
const newDesk = (): Desk => shallowReactive({ cart: NO_BILL })

let lastTime = 0
/** No two lists get their keys at the same time: by them goods are found in other drafts. */
const newTime = () => (lastTime = Math.max(lastTime + 1, Date.now()))

/** Of each kind the one that is stored as open. Those of pages below wait until they show again. */
const desks = new Map<string, Desk>()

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
  // Picks for a bill that merely goes on are still its own.
  if (bill.billNo || bill.isStale) endPicks()
  setRecord(place, customerID, bill.billNo ? { ...bill, former } : bill)
  // What is still answered to the page below belongs to the bill that was there.
  desks.delete(place.drafts)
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

/** What ties a bill to the visit on which it is written. */
const VISIT_FIELDS = ['userID', 'vehicleNo', 'shopSalesBillNo']
const visitOf = (bill: CustomerCart) =>
  Object.fromEntries(VISIT_FIELDS.filter((field) => bill[field]).map((field) => [field, bill[field]]))

/**
 * The unfinished bill of a customer. It is stored at every change, so that neither a closed page nor a killed app
 * loses a line; each customer's bill is kept as his draft besides. A saved bill that is edited leaves the drafts alone.
 */
export function useCustomerBill<C extends CustomerCart, P extends BillPart>(rules: BillRules<C, P>) {
  const { parts, extras = [], blank } = rules
  const desk = shallowRef(desks.get(rules.drafts) ?? newDesk())
  const cart = computed(() => desk.value.cart as C)
  const isEmpty = (bill = cart.value) => isEmptyIn(rules, bill)

  /** Once the bill is closed or saved, or another one is written above it, what answers late belongs to none. */
  const isOpen = () => desks.get(rules.drafts) === desk.value
  /** An entry page has a desk of its own. */
  let isTaken = false
  function leave() {
    desk.value.cart = NO_BILL
    desks.delete(rules.drafts)
  }
  /** A bill that ends leaves its place to what lay there before. A logout has cleared it already. */
  function giveBack() {
    endPicks()
    const { customerID, former } = cart.value
    if (recordOf(rules, customerID)) setRecord(rules, customerID, former)
  }

  function store(next: C) {
    if (!isOpen()) return
    const lists = parts.map((part) => [
      part.list,
      countedLines(linesOf(next, part), rules.isStockChecked(next, part), rules.kindOf(part)),
    ])
    const others = extras.map((part) => [part.list, numbered(linesOf(next, part))])
    const counted: C = { ...next, ...Object.fromEntries([...lists, ...others]) }
    desk.value.cart = { ...counted, ...rules.amountsOf(counted) }
    if (rules.record || next.customerID) setRecord(rules, next.customerID, cart.value)
  }
  /** What was sent without an answer waits for its customer: whoever sends it again has to be asked. */
  function keepUnanswered(next: Partial<C>) {
    const { customerID: former, unanswered, billNo } = cart.value
    const isOther = 'customerID' in next && !isSameId(next.customerID, former)
    if (isOpen() && isOther && unanswered && !billNo && !isEmpty()) setDraft(rules, former, cart.value)
  }
  function change(fields: Partial<C>, from = cart.value) {
    keepUnanswered(fields)
    store({ ...from, ...fields })
  }

  /** Makes a stored bill the current one, with keys for lines that came without. */
  function take(stored?: CustomerCart) {
    const bill: C = { ...blank, ...stored }
    const next = rules.opened?.(bill) ?? bill
    const lists = [...parts, ...extras].map((part) => [part.list, withKeys(linesOf(next, part), newTime())])
    store({ ...next, ...Object.fromEntries(lists) })
  }

  function emptied(bill: C): C {
    const next = { ...bill, ...Object.fromEntries([...parts, ...extras].map(({ list }) => [list, []])) }
    return rules.emptied?.(next) ?? next
  }
  const cleared = (bill: C): C => ({
    ...emptied(bill),
    unanswered: undefined,
    isStale: undefined,
    ...rules.notes,
  })

  /** What the page goes on with after others above it have written such bills: that of its own customer. */
  function resumed(left: C): CustomerCart {
    const { customerID, billNo } = left
    const there = begunBill(recordOf(rules, customerID))
    // An edit lies in no draft.
    if (billNo) return { ...left, former: there }
    const own = isSameId(there?.customerID, customerID) ? there : readDrafts(rules)[String(customerID)]
    return own ? { ...own, ...visitOf(left) } : cleared(left)
  }

  /**
   * Takes up the bill that lies there, at first that of the given customer. Answers false when the page has it already.
   */
  function load(ofCustomer?: unknown): boolean {
    if (isTaken && isOpen()) return false
    const left = isTaken ? cart.value : NO_BILL
    const next = left === NO_BILL ? recordOf(rules, ofCustomer) : resumed(left as C)
    isTaken = true
    desk.value = newDesk()
    desks.set(rules.drafts, desk.value)
    take(next)
    return true
  }

  /** The user emptied the bill of this customer: an older draft must not come back. */
  function forgetDraft() {
    if (!cart.value.billNo && rules.record) setDraft(rules, cart.value.customerID)
  }

  function setLines(part: Pick<BillPart, 'list'>, lines: readonly { keyValue?: string }[]) {
    const next = { ...cart.value, [part.list]: withKeys(lines, newTime()) }
    // With its first line another bill begins.
    if (isEmpty() && !next.billNo) next.unanswered = next.isStale = undefined
    store(next)
  }

  /** What was given to another customer lies no longer with the former one. `before`: the bill as he had it. */
  function leaveFormer(before: CustomerCart) {
    if (!rules.record || cart.value.billNo) return
    const lists = [...parts, ...extras]
    const keysOf = (bill: CustomerCart) =>
      lists.flatMap((part) => linesOf(bill, part).map(({ keyValue }) => keyValue))
    const given = new Set(keysOf(cart.value))
    for (const [id, draft] of Object.entries(readDrafts(rules))) {
      // What was sent without an answer waits for its customer.
      if (isSameId(id, cart.value.customerID) || draft.unanswered) continue
      if (!keysOf(draft).some((key) => given.has(key))) continue
      const last = isSameId(id, before.customerID) ? before : draft
      const left = lists.map((part) => [
        part.list,
        linesOf(last, part).filter(({ keyValue }) => !given.has(keyValue)),
      ])
      // What was to be let off was for the whole bill.
      const rest: CustomerCart = { ...last, ...Object.fromEntries(left), discountAmt: undefined }
      setDraft(rules, id, isEmptyIn(rules, rest) ? undefined : rest)
    }
  }

  const isMissing = ({ fields }: House) => !cart.value[fields.warehouseID]

  /** What has been asked for, and will change the bill. */
  const awaited = new Set<Promise<unknown>>()
  /** Holds the page as long as something is lacking that may come in. Answers false when the user would not wait. */
  async function isAnswered(isLacking: () => unknown): Promise<boolean> {
    while (awaited.size && isLacking()) if (!(await hold(Promise.allSettled(awaited)))) return false
    return true
  }

  /** What a part with lines lacks, in words. */
  function houseMissing(): string | undefined {
    for (const part of parts.filter((each) => linesOf(cart.value, each).length)) {
      const missing = rules.housesOf(part).find(isMissing)
      if (missing) return missingText(part, missing)
    }
    return undefined
  }

  return {
    rules,
    cart,
    change,
    load,
    setLines,
    leaveFormer,
    isEmpty: () => isEmpty(),
    isMissing,
    isAnswered,

    /** Notes work that will change the bill. */
    expect<T>(work: Promise<T>): Promise<T> {
      const end = () => void awaited.delete(work)
      awaited.add(work)
      work.then(end, end)
      return work
    },

    /** Before the bill goes: whether all is there that its lines need. If not, the user has been told. */
    async isComplete(): Promise<boolean> {
      const isLacking = () => cart.value.isStale || houseMissing()
      if (!(await isAnswered(isLacking))) return false
      const missing = houseMissing()
      if (missing) toast(missing)
      return !isLacking()
    },

    /** Where the lines of a part come from. */
    contextOf: (part: P): LineContext => ({
      customerID: String(cart.value.customerID ?? ''),
      warehouseID: String(cart.value[rules.housesOf(part)[0].fields.warehouseID] ?? ''),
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
    changeEmptied: (fields: Partial<C>) => change(fields, emptied(cart.value)),

    clear() {
      if (!isOpen()) return
      endPicks()
      store(cleared(cart.value))
      forgetDraft()
    },

    /** Makes the customer's draft the current bill, if there is one. */
    restoreDraft(customerID: string): boolean {
      const draft = readDrafts(rules)[customerID]
      if (!draft) return false
      keepUnanswered({ customerID } as Partial<C>)
      take(draft)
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
      leave()
    },
  }
}

export type CustomerBill<C extends CustomerCart = any, P extends BillPart = any> = ReturnType<
  typeof useCustomerBill<C, P>
>
