import { lastDays } from '../company/figures.ts'
import { BUSINESS, signedIn, type Area } from '../route.ts'

export default {
  // Nobody can sign in at a shop yet, so no visit is ever open.
  '/Account/signMobile/selectSignOutCustomer.html': signedIn(() => undefined),

  /** How many comments on his visits a salesman hasn't read. */
  [`${BUSINESS}notReadComment.html`]: signedIn(({ company, body }) => {
    const [weekAgo, today] = lastDays(company, 7)
    const visits = company.book.visitsBetween(body.beginDate || weekAgo, body.endDate || today)
    return visits
      .filter(({ userID }) => userID === body.salesmanID)
      .reduce((count, { unreadComments }) => count + unreadComments, 0)
  }),
} satisfies Area
