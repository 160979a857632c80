/*
 * Keeps the shop routes of the company: which customers they visit and which users have them. A
 * route holds both sides itself, as stops and userIDs, so assigning a user or dropping a customer
 * changes the route and not the staff or the customers. Handlers wrapped in change get the route
 * that the request names by id or lineID, and their results are dropped. Lists are filtered first
 * and then cut by paged, so total counts the rows before paging.
 */
import type { Company } from '../company.ts'
import { nameOf } from '../company/billTexts.ts'
import { isActive } from '../company/customers.ts'
import type { ShopRoute } from '../company/routes.ts'
import { found, idsIn, listed, pageOf, search } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

const ROUTES = `${BUSINESS}mobile/pubLine/`

const choice = ({ id, lineName }: ShopRoute) => ({ value: id, text: lineName })

/** Void customers keep their places, but nobody goes there. */
const stopsOf = (company: Company, { stops }: ShopRoute) =>
  stops
    .map((stop) => ({ ...stop, customer: company.customerWith(stop.customerID) }))
    .filter(({ customer }) => isActive(customer))

/**
 * customerCount goes through stopsOf, so it can be lower than the length of route.stops.
 */
const row = (company: Company, route: ShopRoute) => {
  const { id, lineName, userIDs } = route
  return {
    id,
    lineName,
    customerCount: stopsOf(company, route).length,
    userCount: userIDs.length,
    userList: userIDs.map((userID) => ({ userID, userName: nameOf(company, userID) })),
  }
}

/** The asked page, and how many rows there are. */
const paged = <T>(rows: readonly T[], body: UserCall['body']) => ({
  data: pageOf(rows, body),
  total: rows.length,
})

/** Something done to the route that the call names. */
const change = (field: 'id' | 'lineID', act: (call: UserCall, route: ShopRoute) => unknown) =>
  signedIn((call) => void act(call, call.company.routes.with(call.body[field])))

const routesOf = ({ company }: UserCall, userID: unknown) =>
  company.routes.all
    .filter(({ userIDs }) => userIDs.includes(String(userID)))
    .map(({ id, lineName }) => ({ id, lineName, userID: String(userID) }))

function usersWithRoutes(call: UserCall) {
  const { company, body } = call
  // Each list narrows the result only when it holds something. Asking for users by ID skips the
  // test for enabled staff and for code 006, so a disabled user can still be looked up that way.
  // Asking for routes keeps whoever has at least one of them, still with all his routes in the
  // row.
  const [users, routes] = [idsIn(body.userList), idsIn(body.lineList)]
  // The office works at the desk.
  const rows = company.staff
    .filter(({ id, isEnabled, userTypeCode }) =>
      users.length ? users.includes(id) : isEnabled === 'Y' && userTypeCode !== '006',
    )
    .map(({ id, userName }) => ({ userID: id, salesmanName: userName, userLineList: routesOf(call, id) }))
    .filter(({ userLineList }) => !routes.length || userLineList.some(({ id }) => routes.includes(id)))
    .map((user) => ({ ...user, lineCount: user.userLineList.length }))
    .sort((a, b) => b.lineCount - a.lineCount)
  return paged(rows, body)
}

function assign({ company: { routes, staff }, body }: UserCall) {
  const user = staff.find(({ id }) => id === String(body.userID))
  if (!user) throw new Refusal('该员工已不存在')
  // The routes are all looked up before the first is changed, so the loop below works on a
  // complete list.
  const wanted = idsIn(body.lineList).map((id) => routes.with(id))
  if (!wanted.length) throw new Refusal('请先选择要添加的线路')
  // A user who already has the route isn't added again, so repeating the call changes nothing.
  for (const { userIDs } of wanted) if (!userIDs.includes(user.id)) userIDs.push(user.id)
}

export default {
  // Whoever chooses a route chooses among his own.
  [`${BUSINESS}mobile/selectLineList.html`]: listed(({ company, user }) =>
    company.routes.of(user).map(choice),
  ),
  [`${ROUTES}selectLineListForSearch.html`]: signedIn(({ company, body }) => {
    // The search runs on pairs of value and text, so the routes become choices for it and are
    // looked up again by value to build full rows.
    const chosen = found(company.routes.all.map(choice), body)
    return { data: chosen.map(({ value }) => row(company, company.routes.with(value))) }
  }),

  [`${ROUTES}selectLineList.html`]: signedIn(({ company, body }) => {
    const isFound = search(body.keyWords)
    const routes = company.routes.all.filter(({ lineName }) => isFound(lineName))
    return paged(
      routes.map((route) => row(company, route)),
      body,
    )
  }),
  [`${ROUTES}addPubLine.html`]: signedIn(({ company, body }) => company.routes.add(body.lineName)),
  [`${ROUTES}updatePubLine.html`]: change('id', ({ company, body }, route) =>
    company.routes.rename(route, body.lineName),
  ),
  [`${ROUTES}deleteLine.html`]: change('id', ({ company }, route) => company.routes.remove(route)),

  [`${ROUTES}selectCustomerListByLine.html`]: signedIn(({ company, body }) => {
    // Without a lineID the answer is an empty page, not a lookup.
    const stops = body.lineID ? stopsOf(company, company.routes.with(body.lineID)) : []
    return paged(
      stops.map(({ customer: { customerName }, ...stop }) => ({ ...stop, customerName })),
      body,
    )
  }),
  [`${ROUTES}addCustomerToLine.html`]: change('lineID', ({ company, body }, route) =>
    company.routes.addStops(
      route,
      body.customerList.map(
        ({ customerID }: { customerID: unknown }) => company.customerWith(customerID).customerID,
      ),
    ),
  ),
  [`${ROUTES}deleteLineCustomerById.html`]: signedIn(({ company, body }) => {
    // The id is that of the stop, not of the customer, and the request names no route, so the
    // routes are searched for the one that holds it.
    const route = company.routes.all.find(({ stops }) => stops.some(({ id }) => id === String(body.id)))
    if (!route) throw new Refusal('该客户已不在线路中')
    // A new array takes the place of the old one, so a reference to route.stops taken earlier
    // still shows the stop.
    route.stops = route.stops.filter(({ id }) => id !== String(body.id))
  }),
  [`${ROUTES}removeLineCustomer.html`]: change('lineID', (_, route) => {
    // Empties the route but keeps it, along with its users.
    route.stops = []
  }),
  [`${ROUTES}updateCustomerSeqnoVue.html`]: change('lineID', ({ company, body }, route) =>
    company.routes.move(route, body.oldID, body.insertID),
  ),

  [`${ROUTES}selectLineRelationUserList.html`]: signedIn(usersWithRoutes),
  [`${ROUTES}selectUserLine.html`]: signedIn((call) => routesOf(call, call.body.userID)),
  [`${ROUTES}selectUserLineUnHaven.html`]: signedIn(({ company, body }) =>
    paged(
      company.routes.all
        .filter(({ userIDs }) => !userIDs.includes(String(body.userID)))
        .map((route) => row(company, route)),
      body,
    ),
  ),
  [`${ROUTES}insertLineToUser.html`]: signedIn(assign),
  [`${ROUTES}removeUserForLine.html`]: change('lineID', ({ body }, route) => {
    // A user who doesn't have the route is no error; the list just stays the same.
    route.userIDs = route.userIDs.filter((id) => id !== String(body.userID))
  }),
} satisfies Area
