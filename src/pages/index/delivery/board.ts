import { computed, reactive, ref } from 'vue'
import { listFreightOffers, listPublished, measureRoute, publishOrder, type FreightRow } from '@/api/freight'
import { NO_FILTER, offerQuery, type OfferFilter } from '@/business/freight/offers'
import { isRefusal } from '@/common/request'
import {
  blankOrder,
  hasBothEnds,
  type FreightOrder,
  type FreightType,
  type RoutePoint,
} from '@/domain/freight'
import { showLoading, toast } from '@/platform/feedback'
import { askPage } from '@/use/askPage'
import { usePagedList } from '@/use/pagedList'
import { useSend } from '@/use/send'
import { mayGoAgain, sendNoted, useUnansweredIn } from '@/use/unanswered'

interface Board {
  text: string
  /** What the user publishes here, and what he finds. */
  writes?: FreightType
  finds?: FreightType
}
export const BOARDS: readonly Board[] = [
  { text: '货找车', writes: 1, finds: 2 },
  { text: '车找货', writes: 2, finds: 1 },
  { text: '已发布' },
]
const PUBLISHED = 2

/** How long a user may read that his order is out before the list moves. */
const PAUSE = 1500

export function useBoard() {
  const at = ref(0)
  const board = computed(() => BOARDS[at.value]!)

  // --- The list
  const cityName = ref('')
  const filter = ref(NO_FILTER)
  const list = usePagedList<FreightRow>(
    (paging) => {
      const { finds } = board.value
      const query = offerQuery(filter.value, cityName.value)
      return finds ? listFreightOffers(finds, query, paging) : listPublished(query, paging)
    },
    { size: 20, start: 'manual' },
  )
  function choose(index: number) {
    at.value = index
    const { writes } = board.value
    if (writes && !orders[writes].expectedKilometers) void measure(writes)
    narrow({ models: [] })
  }
  function narrow(fields: Partial<OfferFilter>) {
    filter.value = { ...filter.value, ...fields }
    void list.reload()
  }
  function goTo(city: string) {
    cityName.value = city
    void list.reload()
  }

  // --- The orders that are being written, one of each kind
  const orders = reactive<Record<FreightType, FreightOrder>>({ 1: blankOrder(1), 2: blankOrder(2) })
  const order = computed(() => board.value.writes && orders[board.value.writes])

  /** An answer that comes late belongs to the route that it was asked for. */
  async function measure(type: FreightType) {
    const { locationList } = orders[type]
    if (!hasBothEnds(locationList)) return
    // The user goes on meanwhile.
    const closeLoading = showLoading(undefined, { isBlocking: false })
    const kilometers = await measureRoute(locationList)
      .catch(() => 0)
      .finally(closeLoading)
    if (orders[type].locationList === locationList) orders[type].expectedKilometers = kilometers
  }
  function setRoute(locationList: RoutePoint[]) {
    const type = board.value.writes!
    Object.assign(orders[type], { locationList, expectedKilometers: 0 })
    void measure(type)
  }

  async function fillIn() {
    const type = board.value.writes!
    const route = `/pages/common/${type === 1 ? 'goodsInfo' : 'vehicleInfo'}`
    const readAnswer = ({ data }: { data: FreightOrder }) => data
    const filled = await askPage(route, undefined, { goodsInfoHandle: readAnswer }, [
      'goodsInfo',
      orders[type],
    ])
    if (!filled) return
    // The way stays here; its length may have come meanwhile.
    const { locationList, expectedKilometers } = orders[type]
    orders[type] = { ...filled, locationList, expectedKilometers }
  }

  /** Sent without an answer: it may be out already. */
  const unansweredOf = (type: FreightType) => useUnansweredIn('unansweredFreight', () => String(type))
  const unanswered = { 1: unansweredOf(1), 2: unansweredOf(2) }
  /** He finds it there, whatever he has looked for before. */
  function lookForIt() {
    cityName.value = ''
    filter.value = NO_FILTER
    choose(PUBLISHED)
  }
  const { isBusy, send } = useSend({ success: '发布成功', back: 0 })
  async function publish() {
    const type = board.value.writes!
    const lost = unanswered[type].value
    if (lost) {
      const answer = await mayGoAgain(lost, `“${BOARDS[PUBLISHED]!.text}”`)
      if (answer === false) lookForIt()
      if (!answer) return
    }
    await send(async () => {
      try {
        await sendNoted(unanswered[type], '发布的需求', () => publishOrder(type, orders[type]))
      } catch (error) {
        if (!isRefusal(error)) {
          // In place of the request client's short word.
          toast('没有收到结果，请先核对是否已发布')
          lookForIt()
        }
        throw error
      }
      unanswered[type].value = undefined
      orders[type] = blankOrder(type)
      setTimeout(() => list.reload(), PAUSE)
    })
  }

  return reactive({
    at,
    board,
    choose,
    list,
    cityName,
    goTo,
    filter,
    narrow,
    order,
    setRoute,
    fillIn,
    publish,
    isBusy,
  })
}
