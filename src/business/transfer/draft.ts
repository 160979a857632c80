import { endPicks } from '@/components/bill/catalogue/keptPicks'
import { withKeys } from '@/domain/bill/line'
import { num, UNITS } from '@/domain/bill/units'
import { sumOf } from '@/domain/settlement/amounts'
import { readStored, removeStored } from '@/platform/storage'
import { onShow } from '@/runtime/page'
import { writeDraft } from '@/store/drafts'
import { useKeptBill } from '@/use/keptBill'
import type { TransferLine } from './line'

/** Which saved transfer the unfinished one came from: an edited one has its number, a copy only its id. */
interface Source {
  id?: string
  billNo?: string
  type?: number
  isEdit?: boolean
}

/** The unfinished transfer; each phone has one. */
export interface Transfer extends Source {
  outWarehouseID?: string
  outWarehouseName?: string
  /** More may leave the warehouse than lies there. */
  outIsOverOut?: string
  inWarehouseID?: string
  inWarehouseName?: string
  inIsOverOut?: string
  itemList?: readonly TransferLine[]
  /** "Y": the lines have no production dates. */
  isSplitProductDate?: string
  remark?: string
  totalAmt?: number
  billSalQty?: number
  billMedQty?: number
  billInvQty?: number
  /** A save that had no answer, in words; never sent. */
  unanswered?: string
}

const KEY = 'allocateInfo'

export const readTransfer = () => readStored<Transfer>(KEY) ?? {}
export const keepTransfer = (transfer: Transfer) => writeDraft(KEY, transfer, 'untilLogout')
export function removeTransfer() {
  endPicks()
  removeStored(KEY)
}

/** The lines in their order, and what they come to; units aren't converted. */
function counted(transfer: Transfer): Transfer {
  const itemList = withKeys(transfer.itemList ?? [], Date.now()).map((line, at) => {
    const [lineNum, amt] = [at + 1, num(line.totalAmt)]
    // One that stays as it is need not be drawn again.
    return line.lineNum === lineNum && line.amt === amt ? line : { ...line, lineNum, amt }
  })
  const [billSalQty, billMedQty, billInvQty] = UNITS.map(({ qty }) => sumOf(itemList, (line) => line[qty]))
  return {
    ...transfer,
    itemList,
    totalAmt: sumOf(itemList, ({ amt }) => amt),
    billSalQty,
    billMedQty,
    billInvQty,
  }
}

/** What comes next is a new one, in the same warehouses. */
const next = ({
  id: _,
  billNo: __,
  type: ___,
  isEdit: ____,
  remark: _____,
  ...transfer
}: Transfer): Transfer => transfer

/** Without its lines, a saved transfer is no longer being edited. */
const emptied = (transfer: Transfer): Transfer => ({
  ...next(transfer),
  ...(!transfer.id && { remark: transfer.remark }),
  itemList: [],
})

/** The transfer on screen; every change is kept. */
export function useTransfer() {
  const { bill: transfer, ...kept } = useKeptBill<Transfer>({
    ...{ record: KEY, read: () => readStored(KEY), keep: keepTransfer, list: 'itemList', blank: {} },
    ...{ counted, next },
  })
  const found = readTransfer()
  if (found.itemList) kept.change({}, found.itemList.length ? found : emptied(found))

  // The goods list may have changed it, or a page above that has saved another one.
  onShow(kept.reread)

  return {
    ...kept,
    transfer,
    finish() {
      endPicks()
      kept.finish()
    },
    clear() {
      endPicks()
      kept.change({ itemList: [] })
    },
    /** The user leaves and doesn't want to go on with it. */
    drop() {
      endPicks()
      kept.change({}, emptied(transfer.value))
    },
  }
}

export type TransferState = ReturnType<typeof useTransfer>
