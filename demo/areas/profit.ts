/*
 * Gives the profit statement as JSON and takes edited items back, from which leftOutIn draws the
 * set kept on the company.
 */
import { leftOutIn, profitStatement } from '../company/profit.ts'
import { BUSINESS, fromJson, Refusal, type Area } from '../route.ts'
import { forOwner } from './home.ts'

const PROFIT = `${BUSINESS}EnterpriseProfit/`

/** What the company earns. The statement travels as a text, in both directions. */
export default {
  [`${PROFIT}selectEnterpriseProfit.html`]: forOwner(({ company, body }) =>
    JSON.stringify(
      profitStatement(company, String(body.beginDate || ''), String(body.endDate || company.today)),
    ),
  ),
  [`${PROFIT}insertEnterpriseProfit.html`]: forOwner(({ company, body }) => {
    const items = fromJson(body.templateContext)
    if (!Array.isArray(items)) throw new Refusal('利润模板不正确')
    // The former set is replaced, not merged, so each request must carry the full choice.
    company.leftOut = new Set(leftOutIn(items))
  }),
} satisfies Area
