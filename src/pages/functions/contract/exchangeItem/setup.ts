/*
 * Sets up which goods an agreement pays and over how many periods, and hands the result to the
 * page that opened this one. 'defaultParams' brings in earlier values; way then decides which of
 * three lists is shown, chosen into and removed from. ask checks the form and raises isAsking,
 * after which confirm checks quantity and fee, emits 'selectInfo' and closes. For fixed goods the
 * fee is worked out from the lines and the number of periods, so renewFee has to run after either
 * changes.
 */
import { computed, ref, shallowRef } from 'vue'
import type { PromisedGoods, Redemption } from '@/api/agreements'
import { asPromised, PROMISED_SOURCE, promisedHead } from '@/business/agreement/promisedGoods'
import { monthsLater, type RangeList } from '@/business/agreement/terms'
import { beginLine } from '@/components/classic/beginLine'
import { num, type Figure } from '@/domain/bill/units'
import type { Choice } from '@/domain/choice'
import { counted, withOneLine } from '@/domain/classic/cart'
import type { ClassicLine } from '@/domain/classic/line'
import { getNowFormatDate } from '@/domain/dates'
import { toFixedRe } from '@/domain/rounding'
import { toast } from '@/platform/feedback'
import { usePage } from '@/runtime/page'
import { hold } from '@/runtime/waiting'
import { askPage } from '@/use/askPage'
import { useComplaints, type Complaint } from '@/use/complaint'
import { pick } from '@/use/picker'

/** The goods of a period: fixed ones, so many of a pool, or so many of whatever belongs to a range. */
export const FIXED = 1
export const POOL = 2
export const RANGE = 3
export const WAYS = [
  { value: FIXED, text: '指定商品' },
  { value: POOL, text: '指定商品池' },
  { value: RANGE, text: '指定范围' },
] as const
type Way = (typeof WAYS)[number]['value']

/** What an agreement pays in goods, as its form hands it over and takes it back. */
interface GoodsSetup extends Redemption {
  /** The months of the agreement. */
  agreementDateSum?: Figure
  startCashTime?: string
  itemBrandIDList?: readonly Choice['value'][] | null
  brandIDList?: readonly Choice['value'][] | null
  itemTypeIDList?: readonly Choice['value'][] | null
  /** The names of its brands and of its large categories, joined by commas. */
  brand?: string
  category?: string
  detailList?: readonly unknown[] | null
  [field: string]: unknown
}
type PoolRow = PromisedGoods & Choice

/** What the page of a range answers. */
type RangeAnswer = Record<RangeList['type'], { ids: Choice['value'][]; selected: string; list: Choice[] }>
/**
 * Pairs each kind in a range's answer with the fields of the setup. The names don't match: ids of
 * kind 'type' go to brandIDList and those of 'brand' to itemBrandIDList. The small categories have
 * no field for names.
 */
const RANGE_FIELDS = [
  { type: 'brand', ids: 'itemBrandIDList', names: 'brand' },
  { type: 'type', ids: 'brandIDList', names: 'category' },
  { type: 'small', ids: 'itemTypeIDList' },
] as const

const CONTRACT = '/pages/functions/contract/'

/** With which goods, and over how many periods, an agreement is paid. */
export function useGoodsSetup() {
  const { channel, close } = usePage()
  const setup = ref<GoodsSetup>({ cashPeriod: '', toloMoney: 0 })
  const change = (fields: Partial<GoodsSetup>) => (setup.value = { ...setup.value, ...fields })
  const way = ref<Way>(FIXED)
  /** Each way keeps its own. */
  const goods = shallowRef<readonly ClassicLine[]>([])
  const pool = shallowRef<readonly PoolRow[]>([])
  const range = shallowRef<readonly RangeList[]>([])
  // Lets the code reach the list of the current way without branching. Switching the way empties
  // none of them, so going back finds the earlier choice.
  const lists = { [FIXED]: goods, [POOL]: pool, [RANGE]: range }
  /** Of a pool or a range: how many a period brings, in large units or in smallest ones. */
  const total = ref({ qty: 0, unit: '大' })

  channel.on('defaultParams', (given?: GoodsSetup) => {
    if (!given) return
    const { startCashTime, cashCountSalQty, cashCountInvQty, detailList } = given
    // Without a start date, one a month from today is put in; a date that was given stays.
    change({ ...given, startCashTime: startCashTime || monthsLater(getNowFormatDate(new Date()), 1) })
    // A way that is missing or unknown counts as fixed goods.
    way.value = WAYS.find(({ value }) => value === num(given.assignWay))?.value ?? FIXED
    lists[way.value].value = (detailList ?? []) as never
    // Fixed goods get their quantity from the lines, so total is of no use to them.
    if (way.value === FIXED) return
    // If both figures are given, the large units win because they are set last; if neither is,
    // total stays at 0 large units.
    if (num(cashCountInvQty)) total.value = { qty: num(cashCountInvQty), unit: '小' }
    if (num(cashCountSalQty)) total.value = { qty: num(cashCountSalQty), unit: '大' }
  })

  const sums = computed(() => counted(goods.value))
  // With 12.5 a period and 4 periods this gives 50.
  const times = (figure: number) => toFixedRe(figure * num(setup.value.cashPeriod))
  /** Only fixed goods have a price that is known. */
  const renewFee = () => change({ toloMoney: way.value === FIXED ? times(sums.value.amt) : 0 })

  async function chooseRange() {
    const answer = await askPage(`${CONTRACT}chooseRange`, {}, { info: (chosen: RangeAnswer) => chosen }, [
      'selectedItem',
      { list: range.value },
    ])
    if (!answer) return
    // The ids go into the setup, where problem looks for them and from where confirm sends them.
    for (const { type, ids, ...more } of RANGE_FIELDS) {
      const chosen = answer[type]
      change({ [ids]: chosen.ids, ...('names' in more && { [more.names]: chosen.selected }) })
    }
    // Kinds without ids are left out, so an empty range means that nothing was chosen.
    range.value = RANGE_FIELDS.flatMap(({ type }) =>
      answer[type].ids.length ? [{ type, list: answer[type].list }] : [],
    )
  }
  async function chooseGoods() {
    const answer = await askPage(
      `${CONTRACT}contractExhibition`,
      {},
      { itemInfo: ({ data }: { data: ClassicLine[] }) => data },
      ['selectedItem', { list: goods.value }],
    )
    if (!answer) return
    goods.value = answer
    renewFee()
  }
  async function choosePool() {
    const rows = await pick('item', { query: { type: 3 }, list: pool.value })
    // Leaving the picker without an answer keeps the pool.
    if (rows) pool.value = rows as PoolRow[]
  }
  const choosers = { [FIXED]: chooseGoods, [POOL]: choosePool, [RANGE]: chooseRange }

  const opened = shallowRef<ClassicLine>()

  const complain = useComplaints()
  // Tells only the first thing that is missing, and undefined when the form is complete.
  function problem(): Complaint | string | undefined {
    const { cashPeriod, startCashTime, itemBrandIDList, brandIDList, itemTypeIDList } = setup.value
    if (!cashPeriod) return ['cashPeriod', '请填写兑付周期']
    if (!startCashTime) return ['startCashTime', '请选择兑付开始日期']
    if (way.value !== RANGE) return lists[way.value].value.length ? undefined : '请选择商品'
    // For a range the ids in the setup count, not the list that is shown; one kind with an id is
    // enough.
    if (![itemBrandIDList, brandIDList, itemTypeIDList].some((ids) => ids?.length)) return '请选择范围'
  }
  /** What a period brings, by the size of the units. */
  const perPeriod = computed(() => {
    const { qty, unit } = total.value
    // The order is large, middle, small. A pool with 5 in smallest units gives 0, 0, 5; the middle
    // is used by fixed goods only.
    const [cashCountSalQty, cashCountMidQty, cashCountInvQty] =
      way.value === FIXED ? sums.value.qty : [unit === '大' ? qty : 0, 0, unit === '小' ? qty : 0]
    return { cashCountSalQty, cashCountMidQty, cashCountInvQty }
  })

  const isAsking = ref(false)
  return {
    setup,
    way,
    goods,
    pool,
    range,
    total,
    perPeriod,
    /** The goods of all periods. */
    goodsMoney: computed(() => times(sums.value.amt)),
    isAsking,
    // With an empty list the fee is left alone.
    periodLeft: () => lists[way.value].value.length && renewFee(),
    // The number of periods comes first, since the fee of chosen goods is multiplied by it.
    choose: () =>
      setup.value.cashPeriod ? choosers[way.value]() : complain(['cashPeriod', '请填写兑付周期']),

    opened,
    async open(line: ClassicLine) {
      const found = await hold(beginLine(line, promisedHead(), PROMISED_SOURCE))
      // The line is spread last, so what it already holds, such as a quantity, wins over what was
      // found.
      if (found) opened.value = { ...found, ...line }
    },
    take([line]: readonly ClassicLine[]) {
      // The lines must be replaced before the fee is renewed, because the sums are computed from
      // them.
      goods.value = withOneLine(goods.value, asPromised(line!))
      renewFee()
    },
    remove(gone: object) {
      const list = lists[way.value]
      // Rows are compared by identity, so the caller has to hand over the very object from the
      // list; an equal copy would remove nothing. The shallow refs keep the rows as plain objects,
      // which makes this work.
      list.value = list.value.filter((row) => row !== gone) as never
      toast('删除成功')
      renewFee()
    },

    ask() {
      const found = problem()
      if (found) complain(found)
      else isAsking.value = true
    },
    confirm() {
      const { cashCountSalQty = 0, cashCountMidQty = 0, cashCountInvQty = 0 } = perPeriod.value
      if (!(cashCountSalQty + cashCountMidQty + cashCountInvQty)) return toast('请填写每期兑付数量')
      if (!num(setup.value.toloMoney)) return toast('请填写费用总额')
      const { amt: totalAmt, list } = sums.value
      const isFixed = way.value === FIXED
      // Later fields win: the fresh quantities, way and list replace those that came in with the
      // setup. totalAmt is for one period and commodityMoney for all of them, so 30 a period over
      // 4 periods sends 30 and 120.
      channel.emit('selectInfo', {
        ...setup.value,
        ...perPeriod.value,
        ...(isFixed && { totalAmt, commodityMoney: times(totalAmt) }),
        assignWay: way.value,
        detailList: isFixed ? list : lists[way.value].value,
      })
      return close()
    },
  }
}
