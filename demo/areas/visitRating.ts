/*
 * Scores a shop visit item by item and keeps the result on the visit itself. The item table goes
 * to the app with its scoring rules, and the same table is used here to work the score out again,
 * so a total sent by the app is accepted only when both sides agree. A visit is rated once and can
 * then be edited; the presence of a rating on it tells the two cases apart.
 */
import dayjs from 'dayjs'
import { scoreOf, totalScoreOf } from '../../src/domain/visitRating.ts'
import { nameOf } from '../company/billTexts.ts'
import type { RatedItem, Visit } from '../company/book.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

const RATING = `${BUSINESS}mobileVisitRating/`

/**
 * The bound is a count and the maximum is in points, so for each item the weight times the bound
 * gives the maximum: 4 × 5 = 20, or 6 × 2.5 = 15.
 */
const cap = (bound: number, most: number) => ({
  maxSymbols1: '>=',
  maxComparisonValue1: bound,
  maxValue1: most,
})
const ITEMS = [
  {
    id: 1,
    secondaryTitle: '排面陈列',
    description: '每个排面得1分，普通门店最多20分，样板店最多30分',
    label: '排面数量',
    unit: '个',
    weight: 1,
    isModelstore: 'Y',
    ...cap(20, 20),
    maxSymbols2: '>=',
    maxComparisonValue2: 30,
    maxValue2: 30,
  },
  {
    id: 2,
    secondaryTitle: '堆头陈列',
    description: '每个堆头得5分，最多20分',
    label: '堆头数量',
    unit: '个',
    weight: 5,
    ...cap(4, 20),
  },
  {
    id: 3,
    secondaryTitle: '冰柜陈列',
    description: '每层得3分，最多15分',
    label: '陈列层数',
    unit: '层',
    weight: 3,
    ...cap(5, 15),
  },
  {
    id: 4,
    secondaryTitle: '价格标签',
    description: '每个有标签的商品得0.1分，少于3个不得分，最多10分',
    label: '有标签的商品',
    unit: '个',
    weight: 0.1,
    ...cap(100, 10),
    minSymbols: '<',
    minComparisonValue: 3,
  },
  {
    id: 5,
    secondaryTitle: '海报宣传',
    description: '每张海报得2分，最多10分',
    label: '海报数量',
    unit: '张',
    weight: 2,
    ...cap(5, 10),
  },
  {
    id: 6,
    secondaryTitle: '新品上架',
    description: '每个新品得2.5分，最多15分',
    label: '新品数量',
    unit: '个',
    weight: 2.5,
    ...cap(6, 15),
  },
]

/** Visits of earlier days know only their score: it stands for so many facings. */
const ratedItemsOf = ({ rating, ratedItems }: Visit): readonly RatedItem[] =>
  ratedItems ?? [{ id: 1, number: rating ?? 0, score: rating ?? 0, modelRoom: 'N', displayPhotos: '' }]

/**
 * A found result is spread last and overrides the zeros above it. Items without a result still
 * appear, with score 0.
 */
const withResults = (results: readonly RatedItem[]) =>
  ITEMS.map((item) => ({
    ...item,
    number: 0,
    score: 0,
    modelRoom: 'N',
    displayPhotos: '',
    ...results.find(({ id }) => id === item.id),
  }))

const visitOf = ({ company, user, body }: UserCall) =>
  company.openVisits.at(user, body.shopSalesBillNo, body.customerID)

function details(call: UserCall) {
  const { company, body } = call
  const visit = body.lastVisitRatingID ? company.openVisits.withNumber(body.lastVisitRatingID) : visitOf(call)
  // Covers both no visit and a visit not yet rated. A rating of 0 is a real score and passes.
  if (visit?.rating === undefined) throw new Refusal('没有找到拜访评分')
  return {
    visitRatingList: withResults(ratedItemsOf(visit)),
    entryTime: dayjs(visit.date).valueOf(),
    totalScore: visit.rating,
    salesmanName: nameOf(company, visit.userID),
  }
}

const save = (isEdit: boolean) =>
  signedIn((call) => {
    const visit = visitOf(call)
    // A first save needs a visit without a rating, an edit needs one that has it.
    if (isEdit !== (visit.rating !== undefined))
      throw new Refusal(isEdit ? '请先提交拜访评分' : '已经提交过拜访评分')
    const sent: RatedItem[] = call.body.visitRatingList ?? []
    // Goes through the table, not the sent list: unknown ids are ignored, and an item left out
    // counts as number 0.
    const results = ITEMS.map((item) => {
      const { number = 0, modelRoom, displayPhotos = '' } = sent.find(({ id }) => id === item.id) ?? {}
      const score = scoreOf(item, number, modelRoom === 'Y')
      return { id: item.id, number: Number(number) || 0, score, modelRoom: modelRoom ?? 'N', displayPhotos }
    })
    const rating = totalScoreOf(results)
    // Checked before anything is assigned, so a refused save leaves the visit as it was.
    if (rating !== Number(call.body.totalScore)) throw new Refusal('评分规则已更新，请重新评分')
    Object.assign(visit, { rating, ratedItems: results })
  })

export default {
  [`${RATING}selectIsRating`]: signedIn(({ company, user }) => ({
    isRating: company.openVisits.of(user)?.rating === undefined ? 'N' : 'Y',
  })),
  [`${RATING}selectVisitRatingList`]: signedIn((call) => {
    visitOf(call)
    return { visitRatingList: withResults([]) }
  }),
  [`${RATING}selectVisitRatingListDetails`]: signedIn(details),
  [`${RATING}updateVisitRating`]: save(false),
  [`${RATING}editVisitRating`]: save(true),
} satisfies Area
