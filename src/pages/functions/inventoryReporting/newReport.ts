/*
 * Keeps a stock report while it is counted, sends it and makes the form ready for the next one. A
 * draft is taken up first, since it may bring the shop for which today's report is then looked up.
 * Goods come from the catalogue or from counting a single row, and each change replaces the whole
 * list, as the refs are shallow. After a successful send the shop stays, while goods and remark
 * are emptied.
 */
import { computed, ref, shallowRef } from 'vue'
import { hasReportedToday, sendStockReport, type StockReport } from '@/api/shopStock'
import { countGoods } from '@/business/shopStock/countGoods'
import { detailsOf, withGoods, type CountedGoods } from '@/business/shopStock/report'
import { isRefusal } from '@/common/request'
import { toast } from '@/platform/feedback'
import { navigateTo } from '@/runtime/navigation'
import { onShow, usePage } from '@/runtime/page'
import { useLoaded } from '@/use/loaded'
import { useNewRecord } from '@/use/newRecord'
import { useSend } from '@/use/send'

interface Shop {
  id: string
  name: string
}
const PAGE = '/pages/functions/inventoryReporting'
const GOODS = '/pages/functions/order/orderExhibitionByinvReport'

/** A report that is being counted. On a visit the shop is given; a killed app loses nothing of it. */
export function useNewReport() {
  const page = usePage()
  const { id = '', name = '' } = page.query
  const isVisit = !!id

  const customer = shallowRef<Shop | undefined>(isVisit ? { id, name } : undefined)
  const goods = shallowRef<readonly CountedGoods[]>([])
  /** The same while the user counts in the catalogue, which may still drop it. */
  const counted = shallowRef<readonly CountedGoods[]>()
  const remark = ref('')
  /** The dialog before it is sent. */
  const isAsking = ref(false)

  // The running count of the catalogue goes before the accepted one, so a draft taken meanwhile
  // holds the latest numbers.
  const typed = () => ({
    customer: customer.value,
    goods: counted.value ?? goods.value,
    remark: remark.value,
  })
  const record = useNewRecord({
    key: 'stockReportDraft',
    name: '库存上报',
    about: () => customer.value?.id,
    typed,
    look: openHistory,
    listedIn: '“历史查看”',
  })
  function begin() {
    const found = record.begin(id)
    if (!found) return
    customer.value = found.customer
    goods.value = found.goods
    remark.value = found.remark
    if (found.goods.length) toast('这是上次留下的清点')
  }
  // Must run before the first `ask`, which does nothing while no shop is known.
  begin()

  /** The answer names the shop: it may come when another one is chosen. */
  const reported = useLoaded(
    async () => {
      const { id } = customer.value!
      return { id, isToday: await hasReportedToday(id) }
    },
    { id: '', isToday: false },
    { start: 'manual' },
  )
  const ask = () => customer.value && void reported.reload()
  // The page is there already when a new report begins.
  ask()
  onShow(() => {
    // Back on this page the catalogue's running count is over: what was accepted has its place in
    // `goods`, and the rest is dropped.
    counted.value = undefined
    ask()
  })
  // An answer for shop A says nothing once shop B is chosen, hence the comparison of ids.
  const isReportedToday = computed(() => reported.value.isToday && reported.value.id === customer.value?.id)

  const chooseCustomer = () =>
    isVisit ||
    navigateTo(
      '/pages/functions/signList?order=11',
      {},
      { customerInfo: ({ data }: { data: Shop }) => (customer.value = data) },
    )

  async function openHistory() {
    const history = await navigateTo('/pages/report/invExportQuery')
    history.emit('defaultParams', { customersIds: [customer.value!.id] })
  }

  async function chooseGoods() {
    if (!customer.value) return toast('请先选择客户')
    const catalogue = await navigateTo(
      GOODS,
      {},
      {
        // `upload` brings the accepted goods, whereas `counted` only reports how far the user has
        // come.
        upload: (chosen: CountedGoods[]) => (goods.value = chosen),
        counted: (chosen: CountedGoods[]) => (counted.value = chosen),
      },
    )
    const { id: customerID } = customer.value
    catalogue.emit('defaultParams', { customerID, billType: 'UPS', type: 2, selectList: goods.value })
  }

  async function count(row: CountedGoods, part?: number) {
    const counted = await countGoods(row, part, { customerID: customer.value?.id, billType: 'XSY' })
    // Without a result the list stays as it is.
    if (counted) goods.value = withGoods(goods.value, counted)
  }
  const remove = ({ itemID }: CountedGoods) =>
    (goods.value = goods.value.filter((row) => row.itemID !== itemID))

  const { isBusy, send } = useSend({ success: '提交成功', back: 0 })
  async function submit() {
    // `send` only tells whether it worked, so the answer with the new id is carried out of the
    // callback here.
    let saved: Pick<StockReport, 'id'> | undefined
    // Taken before sending, so that report and follow-up name the same shop even if another is
    // chosen meanwhile.
    const { id: customerId } = customer.value!
    const isSent = await send(() =>
      record.save(async () => {
        const report = { customerId, remark: remark.value, details: detailsOf(goods.value) }
        saved = await sendStockReport(report).catch((error: unknown) => {
          // A refusal closes the dialog, while after another error it stays open. Either way the
          // error is thrown on, so that `record.save` and `send` see the failure.
          if (isRefusal(error)) isAsking.value = false
          throw error
        })
      }),
    )
    if (!isSent) return
    isAsking.value = false
    remark.value = ''
    goods.value = []
    // Set by hand, which marks the shop as reported without another request.
    reported.value = { id: customerId, isToday: true }
    // Starts the next record, after the fields of the sent one have been emptied.
    begin()
    setTimeout(async () => {
      // If the user has gone to another page within that second, the history is not pushed over
      // it.
      if (page.isOnTop) (await navigateTo(PAGE)).emit('defaultParams', saved)
    }, 1000)
  }

  return {
    ...{ customer, isVisit, goods, remark, isAsking, isReportedToday, isBusy },
    ...{ chooseCustomer, openHistory, chooseGoods, count, remove, submit },
  }
}
