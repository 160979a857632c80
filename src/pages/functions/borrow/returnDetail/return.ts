import { computed, ref, shallowRef } from 'vue'
import {
  checkReturn,
  fetchLendBill,
  listReturns,
  saveReturn,
  type LendBill,
  type LentLine,
  type ReturnRow,
} from '@/api/lending'
import { readLending } from '@/business/lending/begun'
import { isTooMuch, NOTHING, sizesText, sumsOf, withReturn } from '@/business/lending/returned'
import { renewing } from '@/common/request'
import type { ClassicLine } from '@/domain/classic/line'
import { pause, toast } from '@/platform/feedback'
import { usePage } from '@/runtime/page'
import { bring } from '@/runtime/waiting'
import { readVisitNumber } from '@/store/visit'
import { useBill } from '@/use/bill'
import { useReturnSource, type SourceWarehouse } from '@/use/returnSource'
import { useSubmit } from '@/use/submit'
import { useUnansweredIn } from '@/use/unanswered'

/** On a visit goods go back from the vehicle. */
function vehicle(): SourceWarehouse | undefined {
  const { warehouseID, warehouseName = '', isOverOut, isOverInv } = readLending()
  return warehouseID ? { warehouseID, warehouseName, isOverOut, isOverInv } : undefined
}

/** A lend bill, what has been given back of it, and what is being given back now. */
export function useReturn({ id, isOpen, isVisit }: { id: string; isOpen: boolean; isVisit: boolean }) {
  const { channel, close } = usePage()
  const history = shallowRef<readonly ReturnRow[]>([])
  /** What was entered, by the id of its line: the same goods may have been lent in several flavours. */
  const entered = shallowRef<Readonly<Record<string, LentLine>>>({})

  /** A return was sent and had no answer: nothing goes on before it is known what has become of the bill. */
  let isUnclear = false
  const bill = useBill<LendBill>({
    async load() {
      const found = await fetchLendBill({ id, billType: 'JHD' })
      const list = () => listReturns(found.billNo)
      const returns = await (isUnclear ? list() : renewing(list)).catch((error: unknown) => {
        if (isUnclear) throw error
        return history.value
      })
      const isSame = isUnclear && found.notReQtyStr === lent.value?.notReQtyStr
      // It was saved after all.
      if (isUnclear && !isSame) {
        unanswered.value = undefined
        isAsking.value = false
        cancel()
        channel.emit('updateBorrow')
      }
      isUnclear = false
      history.value = returns
      if (!isSame) entered.value = {}
      return found
    },
  })
  const lent = computed(() => bill.value as LendBill | undefined)

  const lines = computed((): LentLine[] =>
    (lent.value?.detailList ?? []).map(
      (line) => entered.value[line.id] ?? (isOpen ? { ...line, ...NOTHING } : line),
    ),
  )
  const sums = computed(() => sumsOf(Object.values(entered.value)))
  const hasGoods = () => !!sizesText(sums.value)
  const check = async () => {
    if (isUnclear && !(await bill.reload())) throw new Error('Nobody knows what has become of the bill')
    await checkReturn(lent.value!.billNo)
  }

  const source = useReturnSource({
    own: isVisit ? vehicle() : undefined,
    isBound: isVisit,
    hasGoods,
    question: '更换还货仓库会清空已选还货商品，是否继续操作？',
    changed: () => (entered.value = {}),
    check,
  })

  /** Answers whether the line takes it. */
  function take(line: LentLine, goods: ClassicLine) {
    if (isTooMuch(line, goods)) {
      toast('还货数量超过待还数量')
      return false
    }
    entered.value = { ...entered.value, [line.id]: withReturn(line, goods) }
    return true
  }

  const isAsking = ref(false)
  const remark = ref('')
  /** What is missing is not asked for any more. */
  const isSettled = ref(false)
  function cancel() {
    isSettled.value = false
    remark.value = ''
  }
  const unanswered = useUnansweredIn('unansweredReturns', () => lent.value?.billNo ?? '')

  const submission = useSubmit<unknown>({
    check: () => (source.warehouse ? undefined : '请选择还货仓库'),
    // The sheet has asked.
    ask: async () => true,
    describe: () => `${lent.value!.customerName} 还货 ${sizesText(sums.value)}`,
    listedIn: '“还货历史”',
    unanswered,
    send() {
      const { billNo: lendBillNo, customerID, customerName } = lent.value!
      const { warehouseID, warehouseName } = source.warehouse!
      const shopSalesBillNo = readVisitNumber(customerID)
      return saveReturn({
        stillType: source.way,
        isPayOff: isSettled.value ? 'UN_SETTLED' : 'N',
        remark: remark.value,
        ...{ warehouseID, warehouseName, ...sums.value, stillStatus: 'SAME_ITEM' },
        ...{ lendBillNo, customerID, customerName, detailList: lines.value },
        ...(shopSalesBillNo && { shopSalesBillNo }),
      })
    },
    lost() {
      isUnclear = true
      void bill.reload()
    },
    saved() {
      unanswered.value = undefined
      isAsking.value = false
      entered.value = {}
      channel.emit('updateBorrow')
    },
    async leave() {
      await pause()
      await close()
    },
  })

  return {
    bill,
    lent,
    lines,
    sums,
    history,
    source,
    check,
    take,
    submission,
    sheet: { isAsking, remark, isSettled },
    async ask() {
      if (!(await bring(check().then(() => true)))) return
      if (hasGoods()) isAsking.value = true
      else toast('请选择还货商品')
    },
    async save() {
      // After a lost answer the bill is read first; what was saved after all closes the sheet.
      if (isUnclear && !(await bill.reload())) return
      if (isAsking.value) await submission.submit()
    },
    cancel,
  }
}
