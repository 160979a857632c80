/*
 * Pays a period of an agreement in goods. `source` says which warehouse they come from and whether
 * they are ordered or go at once, while `goods` holds the lines, loaded for a fixed agreement and
 * otherwise chosen on another page. Sums and quantities follow from the lines. `ask` opens the
 * sheet after its checks, and `usePayment` then sends what stands there. When the agreement is
 * read again, a watcher decides whether goods and sheet still belong to the current period.
 */
import { computed, ref, watch } from 'vue'
import { checkGoodsPeriod, listRedeemableGoods, orderPeriodGoods, payPeriodInGoods } from '@/api/agreements'
import { findVehicleWarehouse } from '@/api/menus'
import { fixedLine, hasFixedGoods } from '@/business/agreement/redeemedGoods'
import { goodsText } from '@/business/agreement/terms'
import { counted } from '@/domain/classic/cart'
import { qtySum, type ClassicLine } from '@/domain/classic/line'
import { toast } from '@/platform/feedback'
import { bring, hold } from '@/runtime/waiting'
import { askPage } from '@/use/askPage'
import { useLoaded } from '@/use/loaded'
import { useReturnSource, type SourceWarehouse } from '@/use/returnSource'
import { periodOf, usePayment, type PeriodProps } from './payment'
import { awaitedText } from './rows'

/** A period that is paid in goods: those that the agreement fixes, or what is chosen from its pool or its range. */
export function useGoodsPeriod(props: PeriodProps) {
  const isFixed = () => hasFixedGoods(props.agreement)
  const vehicle = useLoaded<SourceWarehouse | null>(async () => {
    const found = await findVehicleWarehouse()
    // An answer without a warehouse becomes null, which is kept apart from a failed read: the
    // texts below tell the two cases differently.
    return 'warehouseID' in found ? found : null
  }, null)
  const source = useReturnSource({
    own: () => vehicle.value ?? undefined,
    isBound: props.isVisit,
    // Quantities must be above 0 for a change to matter. If a next way is given, only `ORDER`
    // counts; without one, it counts if a warehouse is already set.
    hasGoods: (next) =>
      quantities.value.some((qty) => qty > 0) && (next ? next === 'ORDER' : !!source.warehouse),
    question: '更换还货仓库会清空已选兑货商品，是否继续操作？',
    changed: renew,
    check: () => checkGoodsPeriod(props.agreement.id),
  })

  /** Nobody knows whether there is one for goods that go at once. */
  const isVehicleFailed = computed(
    () => vehicle.isFailed && source.way === 'IMMEDIATELY' && !source.warehouse,
  )

  /** Nothing as long as the fixed ones haven't come: without them the period must not be paid. */
  const goods = useLoaded<readonly ClassicLine[] | undefined>(
    async () => {
      const query = { id: props.agreement.id, warehouseID: source.warehouse?.warehouseID ?? '' }
      return (await listRedeemableGoods(query, { page: 1, size: -1 })).map(fixedLine)
    },
    undefined,
    { start: 'manual' },
  )
  // Loaded and chosen lines share one state: writing here replaces `goods`, and goods that haven't
  // come read as an empty list.
  const lines = computed({
    get: () => goods.value ?? [],
    set: (changed) => (goods.value = changed),
  })
  const sums = computed(() => counted(lines.value))
  const quantities = computed(() => sums.value.qty)
  function renew() {
    // Undefined means not loaded yet, and `ask` will load it; an empty list means that the user
    // has yet to choose.
    goods.value = isFixed() ? undefined : []
    if (isFixed()) void goods.reload()
  }

  const isAsking = ref(false)
  const remark = ref('')
  const goodsNow = computed(() => {
    const [cashCountSalQty, cashCountMidQty, cashCountInvQty] = quantities.value
    return goodsText({ cashCountSalQty, cashCountMidQty, cashCountInvQty })
  })

  const payment = usePayment(
    { agreement: () => props.agreement, reload: props.reload },
    {
      // The answer was lost, and the period had been paid.
      check: () => (isAsking.value ? undefined : '上一期已兑付，请重新核对商品'),
      describe: () => `${props.agreement.customerName} ${goodsNow.value}`,
      send(period) {
        // The assertion relies on `mayBegin`, which `ask` passes before the sheet opens.
        const { warehouseID, warehouseName } = source.warehouse!
        const [billSalQty, billMidQty, billInvQty] = quantities.value
        // Both calls take the same fields; the way alone decides between them.
        const pay = source.way === 'ORDER' ? orderPeriodGoods : payPeriodInGoods
        return pay({
          ...{ remark: remark.value, warehouseID, warehouseName },
          ...{ billSalQty, billMidQty, billInvQty, totalAmt: sums.value.amt },
          ...{ itemList: lines.value, ...period },
        })
      },
    },
  )
  watch(payment.state, (now) => now === 'leaving' && (isAsking.value = false))
  watch(
    () => props.agreement,
    (now, before) => {
      // While a payment is unclear, the same period keeps goods, remark and sheet for another try.
      // A different period means the earlier one was paid, so all three are reset, and the closed
      // sheet makes `check` stop a repeated sending.
      if (before && payment.isUnclear.value) {
        if (periodOf(now) === periodOf(before)) return
        isAsking.value = false
        remark.value = ''
        // Outside that case chosen goods outlive a new agreement object, whereas fixed ones are
        // loaded again; the first run always prepares the list.
        renew()
      } else if (!before || isFixed()) renew()
    },
    { immediate: true },
  )

  /** Nothing begins that the server would refuse, or without a warehouse. */
  async function mayBegin() {
    // A refusal or failure yields no `true`, so nothing further is tried.
    if (!(await bring(checkGoodsPeriod(props.agreement.id).then(() => true)))) return false
    if (source.warehouse) return true
    const ownText = vehicle.isFailed ? '车辆仓库加载失败' : '没有绑定仓库'
    toast(source.isFixed ? ownText : '请选择还货仓库')
    return false
  }

  return {
    ...payment,
    source,
    isVehicleFailed,
    readVehicle: () => vehicle.reload(),
    goods,
    lines,
    sheet: { isAsking, remark },
    goodsNow,
    warehouseText: computed(() => {
      if (source.warehouse) return source.warehouse.warehouseName
      if (!source.isFixed) return '请选择仓库'
      return vehicle.isLoading || vehicle.isFailed ? '' : '没有绑定仓库'
    }),
    mayBegin,

    async choose() {
      if (!(await mayBegin())) return
      const { warehouseID, isOverOut } = source.warehouse!
      const detail = { ...props.agreement, cashWord: awaitedText(props.progress) }
      const chosen = await askPage(
        '/pages/functions/contract/exchangeList',
        { id: props.agreement.id, warehouseID },
        { itemInfo: ({ data }: { data: readonly ClassicLine[] }) => data },
        ['selectedItem', { list: lines.value, detail, isOverOut }],
      )
      // Coming back without a choice keeps the lines.
      if (chosen) lines.value = chosen
    },
    remove(line: ClassicLine) {
      // Compared by identity, so another line with the same item stays.
      lines.value = lines.value.filter((each) => each !== line)
      toast('删除成功')
    },
    /** Shows what is about to be handed over. */
    async ask() {
      if (!(await mayBegin())) return
      // Fixed goods that failed to load get another try here, and the sheet stays closed if that
      // fails too.
      if (!goods.value && !(await hold(goods.reload()))) return
      if (!lines.value.length) return toast('请选择商品')
      // Fixed goods are exempt from the test for empty lines. For chosen ones the index counts
      // from 0, so a hit at 1 is reported as row 2.
      const empty = isFixed() ? -1 : lines.value.findIndex((line) => !qtySum(line))
      if (empty >= 0) return toast(`第${empty + 1}行商品"${lines.value[empty]!.itemName}"还货数量不能为0`)
      isAsking.value = true
    },
  }
}
