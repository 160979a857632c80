import type { BillLine } from '@/domain/bill/line'
import { pricedLine } from '@/domain/bill/line'
import type { LineKind } from '@/domain/bill/lineKind'
import { isPlanLine, withPlanMaterials } from '@/domain/bill/plans'
import type { Unit } from '@/domain/bill/units'
import { debounce } from '@/domain/debounce'
import { recounted, textOfAll, withoutRecyclings } from '@/domain/lineMaterials'
import { toast } from '@/platform/feedback'
import { readPower } from '@/store/session'
import { openHistory } from '@/use/goodsHistory'
import { editLine } from '@/use/lineEditor'
import { editMaterials, editRecycling, type RecyclingPlace } from '@/use/lineMaterials'
import { askRemark } from '@/use/remark'

/** The list of a bill that is on screen. */
export interface EditedList {
  kind: LineKind
  lines: readonly BillLine[]
  /** The customer or the supplier. */
  customerID: string
  warehouseID: string
  isStockChecked: boolean
  set(lines: readonly BillLine[]): void
  /** Where what comes back together with a line is written down. */
  recyclingPlace?: RecyclingPlace
  /** Where removing the last line means more than an empty list. */
  remove?(line: BillLine): void
}

/** A changed line with what its goods bring now; what was set by hand stays until there are more or fewer of them. */
function withItsMaterials(line: BillLine, former: BillLine): BillLine {
  if (!isPlanLine(line)) return recounted(line, former, 'bill')
  return line.qty === former.qty ? line : withPlanMaterials(line)
}

/** What can be done with the goods lines of a bill; `list` tells of the one in view. */
export function useLines(list: () => EditedList) {
  const { diffReferencePrice } = readPower()
  const isLine = (line: BillLine) => (each: BillLine) => each.keyValue === line.keyValue

  function change(line: BillLine) {
    const { kind, lines, set } = list()
    const changed = pricedLine(line, diffReferencePrice)
    const withMaterials = (former: BillLine) =>
      kind.hasMaterials ? withItsMaterials(changed, former) : changed
    set(lines.map((each) => (isLine(line)(each) ? withMaterials(each) : each)))
  }

  return {
    change,

    copy: debounce((line: BillLine) => {
      const { lines, set } = list()
      const at = lines.findIndex(isLine(line))
      const copy = { ...withoutRecyclings(line), keyValue: `${at + 1}${Date.now()}` }
      set([...lines.slice(0, at), copy, ...lines.slice(at)])
      toast('复制成功')
    }, 300),

    remove(line: BillLine) {
      const { lines, set, remove } = list()
      if (remove) remove(line)
      else set(lines.filter((each) => !isLine(line)(each)))
      toast('删除成功')
    },

    async editInFull(line: BillLine, unit: Unit) {
      const { kind, lines, customerID, warehouseID, isStockChecked } = list()
      const { isLargess, causeID } = line
      const changed = await editLine(line, kind, {
        customerID,
        warehouseID,
        isStockChecked,
        at: { isLargess, causeID, unit },
        others: lines.filter((each) => !isLine(line)(each)),
      })
      if (changed) change(changed)
    },

    /** What comes along with a line. */
    async place(line: BillLine) {
      const changed = await editMaterials(isPlanLine(line) ? line.itemList : line)
      if (!changed) return
      const itemList = changed as BillLine[]
      if (isPlanLine(line)) change({ ...line, itemList, materialPlacementContent: textOfAll(itemList) })
      else change(itemList[0]!)
    },
    /** What comes back together with it. */
    async recycle(line: BillLine, number?: number) {
      const changed = await editRecycling(line, list().recyclingPlace ?? {}, number)
      if (changed) change(changed)
    },

    async remark(line: BillLine) {
      const remark = await askRemark(line.remark)
      // Its stock may have been read anew meanwhile.
      const now = list().lines.find(isLine(line))
      if (now && remark !== undefined) change({ ...now, remark })
    },

    showHistory(line: BillLine) {
      const { kind, customerID } = list()
      return openHistory(line, customerID, kind)
    },
  }
}

export type Lines = ReturnType<typeof useLines>
