import { endPicks } from '@/components/bill/catalogue/keptPicks'
import { numbered, settledLine, withKeys, type BillLine } from '@/domain/bill/line'
import { num, UNITS } from '@/domain/bill/units'
import { sumOf } from '@/domain/settlement/amounts'
import { readStored, writeEntry } from '@/platform/storage'
import { useKeptBill } from '@/use/keptBill'
import type { PurchaseKind } from './kinds'

/** An unfinished bill with a supplier, who stands in the fields of a customer. */
export interface PurchaseCart {
  billType: string
  customerID?: string
  customerName?: string
  /** A bill that the server has already. */
  billNo?: string
  warehouseID?: string
  warehouseName?: string
  isOverOut?: string
  isOverInv?: string
  itemList?: BillLine[]
  orderTotalAmt?: number
  billSalQty?: number
  billMedQty?: number
  billInvQty?: number
  /** Drafts of earlier versions may hold them; emptying the bill removes them. */
  remark?: string
  accessoryList?: unknown
  discountAmt?: unknown
  /** A save that had no answer, in words; never sent. */
  unanswered?: string
}

type Drafts = Record<string, PurchaseCart>

export const readDraft = ({ drafts }: PurchaseKind, supplierID: string) =>
  readStored<Drafts>(drafts)?.[supplierID]

export function removeDraft({ drafts }: PurchaseKind, supplierID: string) {
  endPicks()
  writeEntry(drafts, supplierID, undefined)
}

/** A bill without a supplier is kept nowhere. The others outlast their user: whoever signs in next goes on with them. */
export function keepDraft({ drafts }: PurchaseKind, cart: PurchaseCart) {
  if (cart.customerID) writeEntry(drafts, cart.customerID, cart)
}

/** The lines in their order, and what they come to. */
function counted(cart: PurchaseCart): PurchaseCart {
  const itemList = numbered(cart.itemList ?? [])
  const [billSalQty, billMedQty, billInvQty] = UNITS.map(({ qty }) => sumOf(itemList, (line) => line[qty]))
  return {
    ...cart,
    itemList,
    orderTotalAmt: sumOf(itemList, (line) => line.amt),
    billSalQty,
    billMedQty,
    billInvQty,
  }
}

/** The bill as the server takes it. */
export function sentCart({ unanswered: _, itemList = [], ...cart }: PurchaseCart) {
  return {
    ...cart,
    itemList: itemList.map(({ totalAmt: __, notEnough: ___, ...line }) => ({
      ...line,
      orderSalQty: num(line.salUnitQty),
      orderMidQty: num(line.midUnitQty),
      orderInvQty: num(line.invUnitQty),
      orderTotalAmt: num(line.amt),
    })),
  }
}

/** The bill on screen. Every change is kept under its supplier; each supplier has one unfinished bill. */
export function usePurchaseCart(kind: PurchaseKind) {
  const blank: PurchaseCart = { billType: kind.line.billType }
  const inSameHouse = ({ warehouseID, warehouseName, isOverOut, isOverInv }: PurchaseCart) => ({
    ...blank,
    ...{ warehouseID, warehouseName, isOverOut, isOverInv },
  })
  const { bill, change, reread, unanswered } = useKeptBill<PurchaseCart>({
    ...{ record: kind.drafts, list: 'itemList', blank, counted },
    read: ({ customerID = '' } = blank) => readDraft(kind, customerID),
    keep: (cart) => keepDraft(kind, cart),
    next: ({ customerID, customerName, ...cart }) => ({ ...inSameHouse(cart), customerID, customerName }),
  })

  return {
    cart: bill,
    change,
    /** The settlement notes in the kept bill what it sent. */
    reread,
    unanswered,
    setLines: (lines: readonly BillLine[]) => change({ itemList: withKeys(lines, Date.now()) }),

    /** Takes up the supplier's unfinished bill; a new one begins in the warehouse that is chosen already. */
    takeSupplier(customerID: string, customerName: string) {
      const found = readDraft(kind, customerID) ?? inSameHouse(bill.value)
      // Lines that an earlier version kept lack some of what follows from their figures.
      const itemList = withKeys((found.itemList ?? []).map(settledLine), Date.now())
      change({ customerID, customerName, itemList }, found)
    },
    clear() {
      endPicks()
      const { remark: _, accessoryList: __, discountAmt: ___, ...rest } = bill.value
      change({ itemList: [] }, rest)
    },
    /** Another bill begins; what is kept stays. */
    reset: () => void (bill.value = counted(blank)),
    finish: () => removeDraft(kind, bill.value.customerID ?? ''),
  }
}
