/*
 * Keeps prospects, the visits paid to them and the names of competing brands and units, all under
 * company.prospects. add and update share fieldsOf, so both demand a name, a type and an area.
 * Visits to prospects and to existing customers lie in one list, told apart by shop id alone. The
 * visit lists and the sums per user both start from visitsAsked and then keep one of the two
 * kinds.
 */
import { now } from '../clock.ts'
import { nameOf } from '../company/billTexts.ts'
import { INTENTIONS, type Prospect, type ProspectVisit } from '../company/prospects.ts'
import { helpCodeOf } from '../company/suppliers.ts'
import { amongQuoted, found, pageOf, search } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

/**
 * Null and undefined become an empty text, but 0 stays '0'.
 */
const text = (value: unknown) => String(value ?? '')

/** The fields that a form fills in. */
function fieldsOf({ company, body }: UserCall) {
  // Type and area are looked up by id, so the stored names come from the company's lists and not
  // from the request.
  const type = company.customerTypes.find(({ value }) => value === text(body.classifyID))
  const area = company.districts.find(({ id }) => id === text(body.domainID))
  const customerName = text(body.customerName)
  if (!customerName) throw new Refusal('请输入客户名称')
  if (!type) throw new Refusal('请选择客户类别')
  if (!area) throw new Refusal('请选择所属片区')
  // Every field is always present: one that the form leaves out comes back as '' and on an update
  // clears the former value. The id, isConfirmed and entryDate are missing on purpose of the merge
  // in update, which thus keeps them.
  return {
    customerName,
    helpCode: helpCodeOf(customerName),
    classifyID: type.value,
    classifyName: type.text,
    domainID: area.id,
    domainDesc: area.domainDesc,
    customerStatus: text(body.customerStatus) || '0',
    boss: text(body.boss),
    post: text(body.post),
    phoneNumber: text(body.phoneNumber),
    address: text(body.address),
    longitude: text(body.longitude),
    latitude: text(body.latitude),
    competitorBrand: text(body.competitorBrand),
    competitorUnit: text(body.competitorUnit),
    competitorPrice: text(body.competitorPrice),
    amountByMonth: text(body.amountByMonth),
    remark: text(body.remark),
    image: text(body.image),
  } satisfies Partial<Prospect>
}

function add(call: UserCall) {
  const { prospects, today } = call.company
  const fields = fieldsOf(call)
  if (prospects.all.some(({ customerName }) => customerName === fields.customerName))
    throw new Refusal('意向客户名称已存在')
  // With three prospects stored the next id is 7004. Ids stay unique only as long as no entry is
  // removed from the list.
  const id = String(7001 + prospects.all.length)
  prospects.all.unshift({ ...fields, id, isConfirmed: 'N', entryDate: today })
}

function update(call: UserCall) {
  const prospect = call.company.prospects.with(call.body.id)
  if (prospect.isConfirmed === 'Y') throw new Refusal('该意向客户已审核，不能修改')
  // fieldsOf throws before anything is assigned, so a refused form leaves the prospect as it was.
  Object.assign(prospect, fieldsOf(call))
}

const intentionOf = (visit?: ProspectVisit) =>
  INTENTIONS.find(({ value }) => value === visit?.intention)?.text ?? ''

function detail({ company: { prospects }, body }: UserCall) {
  const prospect = prospects.with(body.id)
  // Must come with the latest visit first: visits[0] supplies the current intention and
  // lastVisitDate, and the first visit with a sample gives tryoutDate.
  const visits = prospects.visitsTo(prospect.id)
  return {
    ...prospect,
    visitNum: visits.length,
    intentionDescStr: intentionOf(visits[0]),
    tryoutDate: visits.find(({ isSample }) => isSample === 'Y')?.time.slice(0, 10) ?? '',
    lastVisitDate: visits[0]?.time.slice(0, 10) ?? '',
  }
}

/**
 * Anything but an array counts as empty, so a visit without sales can still be stored.
 */
const list = (value: unknown): Record<string, unknown>[] => (Array.isArray(value) ? value : [])

function visit({ company, user, body }: UserCall, shopID: string, shopName: string) {
  if (!body.contacts) throw new Refusal('请输入拜访人')
  // The shop's name is stored with the visit, so later renaming doesn't reach it. Photos arrive
  // joined by commas; 'a.jpg,,b.jpg' gives two, and an empty text none instead of one blank entry.
  company.prospects.visits.push({
    shopID,
    shopName,
    userID: user.id,
    time: now().format('YYYY-MM-DD HH:mm:ss'),
    contacts: text(body.contacts),
    post: text(body.post),
    contactsPhone: text(body.contactsPhone),
    intention: text(body.intentionDesc),
    isSample: text(body.isSample),
    sales: list(body.saleDetailList).map(({ itemName, unitName, billQty, billPrice }) => ({
      itemName: text(itemName),
      unitName: text(unitName),
      billQty: text(billQty),
      billPrice: text(billPrice),
    })),
    remark: text(body.remark),
    visitPlan: text(body.visitPlan),
    photos: text(body.picUrl).split(',').filter(Boolean),
  })
}

/** The visits that a request asks for, the latest first; its ids come in quotes. */
function visitsAsked({ company: { prospects }, body }: UserCall): ProspectVisit[] {
  const [isOfUser, isAtShop] = [amongQuoted(body.salesmanID), amongQuoted(body.customerID)]
  const { beginDate, endDate, isSample } = body
  // Dates are compared as text on the first ten characters, which makes the end date inclusive:
  // with the time left on, a visit on the last day would sort after it. filter makes a new array,
  // so the sort doesn't disturb the stored order.
  return prospects.visits
    .filter(
      (visit) =>
        isOfUser(visit.userID) &&
        isAtShop(visit.shopID) &&
        (!beginDate || visit.time.slice(0, 10) >= beginDate) &&
        (!endDate || visit.time.slice(0, 10) <= endDate) &&
        (!isSample || visit.isSample === isSample),
    )
    .sort((a, b) => b.time.localeCompare(a.time))
}

/**
 * Whatever is not a prospect's id counts as a customer's, so the two kinds of id must never
 * overlap.
 */
const isToCustomer = ({ company }: UserCall, { shopID }: ProspectVisit) =>
  !company.prospects.all.some(({ id }) => id === shopID)

/**
 * The flag is fixed when the route is built: false lists visits to prospects, true those to
 * customers. Filtering comes before paging, so that pages are filled with one kind.
 */
const visitsTo = (isCustomer: boolean) => (call: UserCall) =>
  pageOf(
    visitsAsked(call).filter((visit) => isToCustomer(call, visit) === isCustomer),
    call.body,
  ).map((visit) => ({
    singeManName: nameOf(call.company, visit.userID),
    intentionDescStr: intentionOf(visit),
    contacts: visit.contacts,
    post: visit.post,
    contactsPhone: visit.contactsPhone,
    isSample: visit.isSample,
    customerName: visit.shopName,
    entryDateTime: visit.time,
    remark: visit.remark,
    visitPlan: visit.visitPlan,
    saleDetail: visit.sales
      .map(({ itemName, billQty, unitName, billPrice }) => `${itemName} ${billQty}${unitName}×${billPrice}元`)
      .join('；'),
    picList: visit.photos.map((picURL) => ({ picURL })),
  }))

function visitSums(call: UserCall) {
  const isFound = search(call.body.keyWords)
  const asked = visitsAsked(call).filter((visit) => !isToCustomer(call, visit))
  // The users are taken from the visits themselves, so each has at least one and the percentage
  // never divides by zero. Three visits to two shops, one of them with a sample, give customerNum
  // 2, visitNum 3 and '33.33%'.
  const rows = [...new Set(asked.map(({ userID }) => userID))].map((userID) => {
    const own = asked.filter((visit) => visit.userID === userID)
    const sampled = own.filter(({ isSample }) => isSample === 'Y').length
    return {
      singeManID: userID,
      singeManName: nameOf(call.company, userID),
      customerNum: new Set(own.map(({ shopID }) => shopID)).size,
      visitNum: own.length,
      tryPercentage: `${((sampled / own.length) * 100).toFixed(2)}%`,
    }
  })
  // The keyword is matched against the user's name, which is known only after the rows are made.
  return pageOf(
    rows.filter(({ singeManName }) => isFound(singeManName)),
    call.body,
  )
}

/** Names that anybody may add to. */
const names = (pick: 'brands' | 'units', id: string, name: string) => ({
  list: signedIn(({ company, body }) =>
    found(
      company.prospects[pick].map((text, at) => ({ value: String(at + 1), text })),
      body,
    ).map(({ value, text }) => ({ [id]: value, [name]: text })),
  ),
  add: signedIn(({ company, body }) => {
    const added = text(body[name]).trim()
    if (!added) throw new Refusal('名称不能为空')
    // Compared exactly after trimming, so a different spelling or case makes a new entry.
    if (company.prospects[pick].includes(added)) throw new Refusal(`“${added}”已存在`)
    company.prospects[pick].push(added)
  }),
})
/**
 * The value of a name is its place in the list, counted from 1 before the search narrows it: the
 * third brand stays '3' even as the only hit. New names therefore go to the end, and reordering
 * would change the values.
 */
const brands = names('brands', 'competitorBrandID', 'competitorBrand')
const units = names('units', 'unitNameID', 'unitName')

export default {
  [`${BUSINESS}intentioncustomer/selectIntentionCustomerList.html`]: signedIn(({ company, body }) => {
    const isFound = search(body.customerName)
    const { domainID } = body
    const rows = company.prospects.all.filter(
      (prospect) => isFound(prospect.customerName) && (!domainID || prospect.domainID === domainID),
    )
    return pageOf(rows, body)
  }),
  [`${BUSINESS}intentioncustomer/addIntentionCustomerInfo.html`]: signedIn(add),
  [`${BUSINESS}intentioncustomer/updateIntentionCustomerInfo.html`]: signedIn(update),
  [`${BUSINESS}intentioncustomer/selectIntentionCustomerDetail.html`]: signedIn(detail),
  [`${BUSINESS}intentioncustomer/updateConfirmIntentionCustomer.html`]: signedIn(({ company, user, body }) =>
    company.prospects.confirm(company.prospects.with(body.id), user.id),
  ),

  [`${BUSINESS}common/selectIntentionDescList.html`]: signedIn(() => INTENTIONS),
  [`${BUSINESS}competitorvisit/addCompetitorVisit.html`]: signedIn((call) => {
    if (!call.body.intentionDesc) throw new Refusal('请选择意向指数')
    const { id, customerName } = call.company.prospects.with(call.body.incustomerID)
    visit(call, id, customerName)
  }),
  [`${BUSINESS}pubcustomer/addCompetitorVisit.html`]: signedIn((call) => {
    // Unlike a visit to a prospect, one to a customer may be stored without an intention.
    const { customerID, customerName } = call.company.customerWith(call.body.incustomerID)
    visit(call, customerID, customerName)
  }),
  [`${BUSINESS}intentionvisit/selectIntentionCustomerVisit.html`]: signedIn(visitSums),
  [`${BUSINESS}intentionvisit/selectIntentionVisitResponseList.html`]: signedIn(visitsTo(false)),
  [`${BUSINESS}pubcustomer/selectIntentionVisitResponseList.html`]: signedIn(visitsTo(true)),

  [`${BUSINESS}competitorbrand/selectCompetitorBrandList.html`]: brands.list,
  [`${BUSINESS}competitorbrand/addCompetitorBrand.html`]: brands.add,
  [`${BUSINESS}unitName/selectUnitNameList.html`]: units.list,
  [`${BUSINESS}unitName/addUnitName.html`]: units.add,
} satisfies Area
