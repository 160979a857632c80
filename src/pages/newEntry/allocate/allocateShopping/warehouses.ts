/*
 * Changes the warehouses of a transfer and keeps its lines in step with them. `choose` sets one
 * side; `swap` first asks the server whether the goods can go the other way. Both reach `move`,
 * which asks whether to read the stock again or clear the lines. A refused swap leaves the
 * transfer alone and puts the reason into `tips`.
 */
import { ref } from 'vue'
import { judgeSwap, rereadTransferGoods } from '@/api/transfers'
import type { Transfer, TransferState } from '@/business/transfer/draft'
import { renewedLines } from '@/business/transfer/line'
import { isSuccess } from '@/common/request'
import type { ChosenWarehouse } from '@/components/bill/entry/WarehouseRow.vue'
import ChoiceSheet from '@/components/ChoiceSheet.vue'
import { toast } from '@/platform/feedback'
import { openOverlay } from '@/runtime/overlay'
import { bring } from '@/runtime/waiting'
import { readPower } from '@/store/session'

export type Side = 'out' | 'in'

const REFRESH = '切换库房，刷新库存'
const CLEAR = '切换库房，清空商品'

/** The warehouse that gives the goods and the one that gets them, and what becomes of the lines when one changes. */
export function useWarehouses({ transfer, change }: TransferState, filterInvItem: () => string) {
  /** Why the goods can't go the other way, under the warehouse that is the reason. */
  const tips = ref<Partial<Record<Side, string>>>({})

  // With both missing, the giving warehouse is asked for first.
  function hasBoth() {
    const { outWarehouseID, inWarehouseID } = transfer.value
    if (outWarehouseID && inWarehouseID) return true
    toast(outWarehouseID ? '请选择调入仓库' : '请选择调出仓库')
    return false
  }

  /** Lines belong to the warehouses in which their stock was read. */
  async function move(houses: Partial<Transfer>) {
    const { itemList = [], isSplitProductDate } = transfer.value
    // Without lines there is no stock to renew, so the change goes through without a question.
    if (!itemList.length) return change(houses)
    const chosen = await openOverlay<string>(ChoiceSheet, { title: '请选择', choices: [REFRESH, CLEAR] })
    if (chosen === CLEAR) return change({ ...houses, itemList: [] })
    // Closing the sheet keeps the old warehouses too, since `houses` has not been applied yet.
    if (chosen !== REFRESH) return
    // The pair as it will be after the change: `houses` lies over the present values, so a side
    // that isn't changing keeps its id.
    const { outWarehouseID, inWarehouseID } = { ...transfer.value, ...houses }
    const reread = rereadTransferGoods({
      invMoveItemIDList: itemList.map(({ itemID }) => itemID),
      inWarehouseID,
      outWarehouseID,
      filterInvItem: filterInvItem(),
    })
    const goods = await bring(reread)
    // If nothing comes back, the change of warehouse is dropped as well, so the lines never stand
    // beside warehouses they weren't read for.
    if (!goods?.length) return
    const { enterpriseVersion } = readPower()
    // Warehouses and lines go in with one change, so nobody sees the new pair with the old stock.
    change({
      ...houses,
      itemList: renewedLines(
        transfer.value.itemList ?? [],
        goods,
        enterpriseVersion,
        isSplitProductDate === 'Y',
      ),
    })
  }

  return {
    tips,
    hasBoth,

    choose(side: Side, { warehouseID, warehouseName, isOverOut }: ChosenWarehouse, isOther: boolean) {
      const house: Partial<Transfer> =
        side === 'out'
          ? { outWarehouseID: warehouseID, outWarehouseName: warehouseName, outIsOverOut: isOverOut }
          : { inWarehouseID: warehouseID, inWarehouseName: warehouseName, inIsOverOut: isOverOut }
      // When `isOther` is false, the warehouse is written without touching the lines.
      return isOther ? move(house) : change(house)
    },

    async swap() {
      if (!hasBoth()) return
      // `into` gathers the rest of the transfer, but just its fields for the receiving side are
      // read.
      const { outWarehouseID, outWarehouseName, outIsOverOut, ...into } = transfer.value
      // Reasons from an earlier attempt must not stand beside a new answer.
      tips.value = {}
      const swapped = {
        outWarehouseID: into.inWarehouseID,
        outWarehouseName: into.inWarehouseName,
        inWarehouseID: outWarehouseID,
        inWarehouseName: outWarehouseName,
      }
      const answer = await bring(judgeSwap(swapped))
      if (!answer) return
      if (isSuccess(answer))
        return move({ ...swapped, outIsOverOut: into.inIsOverOut, inIsOverOut: outIsOverOut })
      // Code 400 puts the message under the receiving warehouse, any other failure under the
      // giving one. The code is compared as a string, so 400 and '400' do the same.
      tips.value = { [String(answer.code) === '400' ? 'in' : 'out']: answer.message }
    },
  }
}
