/*
 * Turns the numbers on a shop's record into labelled figures and binds to each the step that opens
 * the records behind it. figuresOf formats strings and hands over functions, so nothing is
 * navigated until `open` is called with the shop. The openers wait for navigateTo and then emit a
 * filter to the page it gave back, or put the filter into the query. The task grid calls
 * openHistory and openStatement too, so a change to them shows in both places.
 */
import type { Power } from '@/api/enterprise'
import type { VisitedShop } from '@/api/visits'
import { getAddDate, getNowFormatDate } from '@/domain/dates'
import { toast } from '@/platform/feedback'
import { navigateTo } from '@/runtime/navigation'
import { bring } from '@/runtime/waiting'
import { readPower, readUser } from '@/store/session'
import { noteMenu } from '@/use/rights'
import { maySeeSales } from '@/use/salesStatistics'

type Shop = Pick<VisitedShop, 'id' | 'customerName'>

/** The bills that the user has written for a shop. */
export async function openHistory(
  { id: customerID, customerName }: Shop,
  kind: { billType: string; current: number; billStatus?: string[] },
) {
  const page = await navigateTo('/pages/report/visitBillDetail', { type: 2 })
  const salesmanID = readUser()?.id
  // `kind` is spread as it comes: a caller that gives no billStatus sends no such key.
  page.emit('billDetail', { billNo: '', title: '历史单据', salesmanID, customerID, customerName, ...kind })
}

/** What a shop owes (0), or has paid in advance (1), bill by bill. */
export async function openStatement({ id: customerID, customerName }: Shop, current: 0 | 1) {
  const page = await navigateTo('/pages/report/customerBillDetail', { customerName, customerID })
  const range = { submitName: 'range', selected: ['', ''], submitText: '日期' }
  page.emit('defaultParams', { range, current })
}

async function openVisits({ id: customerID }: Shop) {
  const page = await navigateTo('/pages/report/visitDetail')
  page.emit('defaultParams', { salesmanID: readUser()?.id, customerID, isQX: '1' })
}

async function openSales({ id: customerID, customerName }: Shop) {
  const isAllowed = await bring(maySeeSales())
  // Just a plain `false` earns the toast; another falsy answer, such as undefined, ends the tap
  // silently.
  if (!isAllowed) return isAllowed === false && toast('没有销售统计报表权限')
  const today = new Date()
  // Today counts as one of the 60 days, hence -59: on 1 March 2024 the range begins on 2 January.
  // Both ends come from one `today`, so midnight can't fall between them.
  const days = { startDate: getAddDate(-59, today), endDate: getNowFormatDate(today) }
  await navigateTo('/pages/web/korviSaleReport', { ...days, customerID, customerName })
}

async function openLastRating({ id: customerID, customerName, lastVisitRatingID: id }: VisitedShop) {
  if (!id) return toast('暂无评分记录')
  const page = await navigateTo('/pages/functions/visitRating')
  page.emit('params', { customerID, customerName, id })
}

const isVisitSale = ({ isOpenPromotionSale }: Power) => isOpenPromotionSale === 'Y'

function openDeliveries(shop: Shop) {
  noteMenu(29)
  // The setting is read at the tap and picks bill type, tab and status together; these three
  // belong to one another.
  return openHistory(
    shop,
    isVisitSale(readPower())
      ? { billType: 'FX', current: 0, billStatus: ['D'] }
      : { billType: 'XSY', current: 6, billStatus: ['B'] },
  )
}

function openMeetingOrders(shop: Shop) {
  noteMenu(29)
  return openHistory(shop, { billType: 'DHD', current: 3 })
}

/**
 * Zero is a real score and must not fall to the dashes: 0 gives "0分", while null, an empty value,
 * -1 and text that is no number give "---".
 */
const scoreOf = ({ lastVisitRatingScore: score }: VisitedShop) =>
  (score || score === 0) && Number(score) > -1 ? `${score}分` : '---'

interface Figure {
  label: string
  value: string
  open(shop: VisitedShop): unknown
}

/** What a shop has bought, owes and was told; each figure leads to its records. */
export const figuresOf = (shop: VisitedShop, power: Power): Figure[] => [
  { label: '上次拜访', value: shop.lastVisit || '未拜访', open: openVisits },
  { label: '欠款', value: `￥${shop.arrearAmt || 0}`, open: () => openStatement(shop, 0) },
  {
    label: `${isVisitSale(power) ? '访销' : '订单'}(配送中)`,
    value: `${shop.orderCount || 0}笔`,
    open: openDeliveries,
  },
  {
    label: '物料',
    value: `${shop.materialCount ?? ''}类`,
    open: ({ id: customerID }) => navigateTo('/pages/common/recoveryMaterial', { customerID }),
  },
  { label: '近60天铺货', value: `${shop.salCount || 0}笔`, open: openSales },
  { label: '预收', value: `￥${shop.prePayAmt || 0}`, open: () => openStatement(shop, 1) },
  { label: '订货', value: `${shop.orderMeetCount || 0}次`, open: openMeetingOrders },
  ...(power.isOpenVisitRating === 'Y'
    ? [{ label: '上次评分', value: scoreOf(shop), open: openLastRating }]
    : []),
]
