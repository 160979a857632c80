/*
 * Reports on shop visits, as sums for each salesman or visit by visit, and lets the owner like and
 * comment on them. Both reports start from the same filtered list, which comes with functions that
 * look up a visit's bills. Comments begin unread and become read when the salesman they are meant
 * for fetches his unread visits. Comments get their ids only when they are first sent out, and
 * deleting relies on those ids.
 */
import dayjs from 'dayjs'
import { now } from '../clock.ts'
import type { Company } from '../company.ts'
import { isUndone } from '../company/billKinds.ts'
import { nameOf } from '../company/billTexts.ts'
import type { Bill, Visit, VisitComment } from '../company/book.ts'
import { lastDays, salesIn } from '../company/figures.ts'
import { sum } from '../company/money.ts'
import { among, pageOf, search } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

const OWNER = '001'
const hasNews = ({ comments }: Visit) => comments.some(({ isRead }) => !isRead)

/** What was written on each visit; several bills in one count as one. */
function billsByVisit({ book }: Company, [from, to]: readonly [string, string]) {
  // Built once for the whole period, so that each visit is a lookup and not another pass over the
  // bills. Undone bills and bills written outside a visit are left out.
  const byVisit = new Map<string, Bill[]>()
  for (const bill of book.between(from, to))
    if (bill.visitNo && !isUndone(bill))
      byVisit.set(bill.visitNo, [...(byVisit.get(bill.visitNo) ?? []), bill])
  return (visit: Visit) => byVisit.get(visit.billNo) ?? []
}

/** The visits that a report asks for, the latest first. */
export function visitsAsked({ company, body }: UserCall) {
  // Unread visits without a begin date are sought in the last seven days only; other requests
  // leave the start open.
  const isUnread = body.isRead === 'N'
  const [weekAgo, today] = lastDays(company, 7)
  const period = [body.beginDate || (isUnread ? weekAgo : ''), body.endDate || today] as const
  const billsOf = billsByVisit(company, period)
  const isFound = search(body.keyWords)
  const [isOfUser, isAtShop] = [among(body.salesmanID), among(body.customerID)]
  // A visit with bills but no sales among them counts as one without a deal.
  const hasDeal = (visit: Visit) => salesIn(billsOf(visit)).length > 0
  const visits = company.book
    .visitsBetween(...period)
    .filter(
      (visit) =>
        isOfUser(visit.userID) &&
        isAtShop(visit.customerID) &&
        isFound(nameOf(company, visit.userID)) &&
        (!isUnread || hasNews(visit)) &&
        (!body.isdeal || hasDeal(visit) === (body.isdeal === 'Y')),
    )
    .reverse()
  return { visits, billsOf, hasDeal }
}

function sums(call: UserCall) {
  const { visits, hasDeal } = visitsAsked(call)
  // Each userID comes from the visits themselves, so no salesman has an empty list and the
  // division never meets zero. Two deals in three visits give "66.67%". When none of his visits is
  // rated, the count is sent as -1, not 0.
  const rows = [...new Set(visits.map(({ userID }) => userID))].sort().map((userID) => {
    const own = visits.filter((visit) => visit.userID === userID)
    return {
      singeManID: userID,
      singeManName: nameOf(call.company, userID),
      customerNum: new Set(own.map(({ customerID }) => customerID)).size,
      visitNum: own.length,
      dealPercentage: `${((own.filter(hasDeal).length / own.length) * 100).toFixed(2)}%`,
      visitRatingCount: own.filter(({ rating }) => rating !== undefined).length || -1,
    }
  })
  return pageOf(rows, call.body)
}

/**
 * The ids live in memory and follow the comment object itself: a copy of a comment would get a new
 * id. The weak map doesn't keep deleted comments alive.
 */
let commentCount = 0
const commentIDs = new WeakMap<VisitComment, string>()
function idOf(comment: VisitComment): string {
  if (!commentIDs.has(comment)) commentIDs.set(comment, String(++commentCount))
  return commentIDs.get(comment)!
}
const commentRow = (company: Company, comment: VisitComment) => ({
  likePeople: nameOf(company, comment.userID),
  valueText: comment.text,
  valueId: idOf(comment),
})

/**
 * Counts whole minutes, both times taken on the visit's own date: 09:10 to 09:45 gives 35.
 */
const minutesBetween = ({ date, beginTime, endTime }: Visit) =>
  dayjs(`${date} ${endTime}`).diff(`${date} ${beginTime}`, 'minute')

function details(call: UserCall) {
  const { company, user, body } = call
  const { visits, billsOf } = visitsAsked(call)
  // True only for a salesman asking for his own unread visits; anybody else can look without
  // marking them as read.
  const isReader = body.isRead === 'N' && body.salesmanID === user.id
  // What its reader has seen is read, so that his next page begins where this one ends.
  const page = pageOf(visits, isReader ? { ...body, page: 1 } : body)
  const rows = page.map((visit) => {
    const bills = billsOf(visit)
    const { customerName, customerTypeName, domainID } = company.customerWith(visit.customerID)
    // The first two characters of a domainID name the larger district and the whole id the
    // smaller: "0103" is looked up as "01" and "0103". An id of two characters leaves the smaller
    // one blank, as does an unknown district.
    const areaOf = (id: string) => company.districts.find((district) => district.id === id)?.domainDesc ?? ''
    return {
      billNo: visit.billNo,
      singeManName: nameOf(company, visit.userID),
      offsetDistance: visit.distance,
      totalAmt: sum(salesIn(bills), ({ totalAmt }) => totalAmt),
      billNum: bills.filter(({ coverNo }) => !coverNo).length,
      customerID: visit.customerID,
      customerName,
      domainDesc: areaOf(domainID.slice(0, 2)),
      smallDomainDesc: domainID.length > 2 ? areaOf(domainID) : '',
      classifyName: customerTypeName,
      visitDate: visit.date,
      inDateTime: visit.beginTime,
      outDateTime: visit.endTime,
      stayDateTime: `${minutesBetween(visit)}分钟`,
      days: 0,
      remarkList: [...new Set(bills.map(({ remark }) => remark))].filter(Boolean),
      visitRatingScore: visit.rating ?? -1,
      visitRatingID: visit.rating === undefined ? '' : visit.billNo,
      visitPics: visit.photos.map((picURL) => ({ picURL })),
      // The owner sees what he likes himself, the others what anybody likes.
      isLike: (user.userTypeCode === OWNER ? visit.likes.includes(user.id) : visit.likes.length) ? 'Y' : 'N',
      likePeople: visit.likes.map((id) => nameOf(company, id)).join('、'),
      commentList: visit.comments.map((comment) => commentRow(company, comment)),
    }
  })
  // Changes the stored comments, so these visits drop out of the next unread list. With 25 unread
  // visits at 10 a page, 15 are left after the first request, and asking for page 2 of those would
  // skip ten.
  if (isReader) for (const { comments } of page) for (const comment of comments) comment.isRead = true
  return rows
}

/** Likes and comments are the owner's. */
const owner = (act: (call: UserCall) => unknown) =>
  signedIn((call) => {
    if (call.user.userTypeCode !== OWNER) throw new Refusal('没有操作权限')
    return act(call)
  })

/**
 * Looks through all visits up to today and takes the first match, or refuses.
 */
function visitWith({ book, today }: Company, isAsked: (visit: Visit) => boolean): Visit {
  const visit = book.visitsBetween('', today).find(isAsked)
  if (!visit) throw new Refusal('没有找到该拜访')
  return visit
}

function like({ company, user, body }: UserCall) {
  const visit = visitWith(company, ({ billNo }) => billNo === body.billNo)
  // His own like is taken out first, so liking twice still leaves one, and any value but "Y"
  // withdraws it.
  const others = visit.likes.filter((id) => id !== user.id)
  visit.likes = body.isLike === 'Y' ? [...others, user.id] : others
}

function comment({ company, user, body }: UserCall) {
  const text = String(body.commentContent ?? '')
  if (!text) throw new Refusal('请输入评论内容')
  const visit = visitWith(company, ({ billNo }) => billNo === body.billNo)
  const added = { userID: user.id, text, time: now().format('YYYY-MM-DD HH:mm'), isRead: false }
  // The newest comment comes first. Being unread, it makes the visit count as news for the
  // salesman.
  visit.comments = [added, ...visit.comments]
  return commentRow(company, added)
}

function removeComment({ company, body }: UserCall) {
  // Only looks ids up and gives out none, so a comment that was never sent to an app can't match.
  const isAsked = (each: VisitComment) => commentIDs.get(each) === String(body.valueId)
  const visit = visitWith(company, ({ comments }) => comments.some(isAsked))
  visit.comments = visit.comments.filter((each) => !isAsked(each))
}

export default {
  [`${BUSINESS}customervisit/selectCustomerVisitSum.html`]: signedIn(sums),
  [`${BUSINESS}customervisit/selectVisitDetail.html`]: signedIn(details),
  [`${BUSINESS}commentOrCancelComment.html`]: owner(like),
  [`${BUSINESS}commitComment.html`]: owner(comment),
  [`${BUSINESS}deleteComment.html`]: owner(removeComment),
} satisfies Area
