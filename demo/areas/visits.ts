/*
 * Runs a salesman's visit to a shop: signing in and out, the shop's card, the menu of tasks and
 * the count of unread comments. The open visit is held by the company's openVisits, and the
 * sign-in, the sign-out and the card all go through it. Beside these are small services for the
 * same pages: an address for a coordinate, QR codes drawn as SVG, and the code that links a shop
 * to its ledger.
 */
import { renderSVG } from 'uqr'
import { involvedIn } from '../company/billsMatching.ts'
import type { Bill, BillType } from '../company/book.ts'
import { lastDays } from '../company/figures.ts'
import { labelsOf } from '../company/groups.ts'
import { findsOwnBills } from '../company/settings.ts'
import {
  ACCOUNT,
  anyone,
  BUSINESS,
  inMall,
  Plain,
  Refusal,
  signedIn,
  type Area,
  type UserCall,
} from '../route.ts'

const VISITS = '/Account/signMobile/'

/** What can be done on a visit, under the menu "拜访". */
const VISIT_MENU = 24
/** To place display materials, and to take them back. */
const MATERIAL_TASKS = [77, 78]
/**
 * Sent to the app in this order. The two material tasks stay in the list when materials are not
 * managed, but marked "N".
 */
const TASKS = [68, 69, 83, 70, 71, 72, 73, 93, 74, 75, 76, 77, 78, 79, 80, 81, 82]

function openVisit({ company, user }: UserCall) {
  const visit = company.openVisits.of(user)
  // Having no open visit is a normal answer here, not a refusal.
  if (!visit) return undefined
  const { billNo, customerID, userID, longitude, latitude } = visit
  const { customerName } = company.customerWith(customerID)
  return { billNo, customerID, customerName, userID, singeLongitude: longitude, singeLatitude: latitude }
}

function signIn({ company, user, body }: UserCall) {
  const customer = company.customerWith(body.customerID)
  const [longitude, latitude] = [Number(body.singeLongitude), Number(body.singeLatitude)]
  // Missing or unreadable coordinates become NaN and are refused; so is a coordinate of exactly 0.
  if (!longitude || !latitude) throw new Refusal('没有定位，不能签到')
  const image = String(body.image ?? '')
  // The photo is demanded only if the settings say so, but one that is sent anyway is kept as the
  // visit's first photo.
  if (company.settings.isPhotoSignIn === 'Y' && !image) throw new Refusal('请拍摄进店照')
  const photos = image ? [image] : []
  // Comes after all checks, so that a refused sign-in opens no visit. The number returned is the
  // one that signing out sends back as billNo.
  const { billNo } = company.openVisits.begin(user, customer, { longitude, latitude, photos })
  return { vehicleNo: billNo, singeLongitude: longitude, singeLatitude: latitude, userID: user.id }
}

/** The shop's card on the visit page. */
function card(call: UserCall) {
  const { company, user, body } = call
  const customer = company.customerWith(body.id)
  const { book, today, enterpriseName, enterpriseCode } = company
  const { customerID } = customer
  const bills = book.billsWith(customerID)
  // Limits only the count of "XSD" bills; orders on their way are counted whatever their age.
  const [from] = lastDays(company, 60)
  const count = (type: BillType, isCounted: (bill: Bill) => boolean) =>
    bills.filter((bill) => bill.billType === type && isCounted(bill)).length
  // As many as the history then lists.
  const isFound = (bill: Bill) => !findsOwnBills(call) || involvedIn(bill).includes(user.id)
  // The settings decide which bill type counts as an order, and each type has its own status for
  // being on its way, so the two are chosen as a pair.
  const [order, onItsWay] =
    company.settings.isOpenPromotionSale === 'Y' ? (['FX', 'D'] as const) : (['XSY', 'B'] as const)
  const lastVisit = book.lastVisits.get(customerID)
  const lastRated = company.openVisits.lastRated(customerID)
  // The ledger entry is spread last and would override fields of the same name; a shop without one
  // adds nothing. A shop never rated gets the score -1, which keeps it apart from a score of 0.
  return {
    id: customerID,
    customerName: customer.customerName,
    boss: customer.contacts,
    phoneNumber: customer.contactNumber,
    entryDate: customer.createDate,
    labelArr: labelsOf(customer).map(({ text }) => text),
    address: customer.address,
    latitude: customer.latitude,
    longitude: customer.longitude,
    lastVisit: lastVisit ?? '',
    ...book.balanceOf(customerID),
    orderCount: count(order, (bill) => bill.billStatus === onItsWay && isFound(bill)),
    salCount: count('XSD', ({ date }) => date >= from),
    orderMeetCount: company.orderMeets.get(customerID)?.length ?? 0,
    materialCount: company.materials.kindsAt(customerID).length,
    lastVisitRatingScore: lastRated?.rating ?? -1,
    lastVisitRatingID: lastRated?.billNo ?? '',
    isSigned: company.openVisits.of(user)?.customerID === customerID ? 'Y' : 'N',
    isTodayVisited: lastVisit === today ? 'Y' : 'N',
    enterpriseName,
    enterpriseCode,
    ...company.ledger.get(customerID),
  }
}

/**
 * A plain string replace changes the first match only, which is the opening tag, and gives the
 * drawing a fixed size.
 */
const code = (text: string) => renderSVG(text, { border: 2 }).replace('<svg', '<svg width="430" height="430"')

export default {
  [`${VISITS}selectSignOutCustomer.html`]: signedIn(openVisit),
  [`${VISITS}signSubmitMobile.html`]: signedIn(signIn),
  [`${VISITS}signOutMobile.html`]: signedIn(({ company, user, body }) =>
    company.openVisits.end(user, body.billNo),
  ),
  [`${BUSINESS}mobile/selectCustomerDetailByID.html`]: signedIn(card),
  [`${ACCOUNT}getVisitMenuAuth.html`]: signedIn(({ company: { settings } }) =>
    TASKS.map((menuID) => ({
      menuID,
      parentMenuID: VISIT_MENU,
      isSelected: settings.isMaterialManage === 'Y' || !MATERIAL_TASKS.includes(menuID) ? 'Y' : 'N',
    })),
  ),

  /** The nearest shop's street has to do for an address. */
  [`${BUSINESS}common/getAddressByCoordinate.html`]: signedIn(({ company, body }) => {
    // A straight line in degrees, good enough to rank shops but not a distance in metres.
    const away = ({ longitude, latitude }: { longitude: number; latitude: number }) =>
      Math.hypot(longitude - Number(body.longitude), latitude - Number(body.latitude))
    // Of two shops equally far away the earlier one wins. There must be at least one customer, as
    // reduce has no starting value.
    return company.customers.reduce((one, other) => (away(other) < away(one) ? other : one)).address
  }),

  '/mall-app-single/appSingle/createAppletQRCodeForAPP': inMall(
    ({ body }) => `data:image/svg+xml,${encodeURIComponent(code(`${body.pageUrl}?${body.customerId}`))}`,
  ),

  // A shop that follows the enterprise in the chat app gets its bills there.
  '/Account/mobileSearch/selectQRCodeByCustomerID.html': signedIn(
    ({ company, body }) => `ledger-${company.customerWith(body.customerID).customerID}`,
  ),
  '/Account/cgi-bin/showqrcode': anyone(({ query }) => new Plain('image/svg+xml', code(query.ticket ?? ''))),
  [`${BUSINESS}mobile/customerUnbindingWxOpenID.html`]: signedIn(({ company, body }) => {
    // The id may arrive wrapped in single quotes, which have to go before the lookup: "'12'"
    // becomes "12".
    company.ledger.delete(String(body.customerID).replaceAll("'", ''))
  }),

  /** How many comments on his visits a salesman hasn't read. */
  [`${BUSINESS}notReadComment.html`]: signedIn(({ company, body }) => {
    const [weekAgo, today] = lastDays(company, 7)
    const visits = company.book.visitsBetween(body.beginDate || weekAgo, body.endDate || today)
    // Adds up comments, not visits: two unread on one visit and one on another make 3.
    return visits
      .filter(({ userID }) => userID === body.salesmanID)
      .reduce((count, { comments }) => count + comments.filter(({ isRead }) => !isRead).length, 0)
  }),
} satisfies Area
