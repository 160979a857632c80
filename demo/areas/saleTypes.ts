/*
 * Serves the choice lists that tell how goods can be sold or taken back. For the two goods lists,
 * a bill type and its codes are bound once by typesOf, and each request then prices the asked
 * goods for the asked customer under every code offered. The remaining routes answer fixed lists
 * that don't depend on the request's goods.
 */
import type { BillType } from '../company/billKinds.ts'
import { SALE_TYPES, priceRatioOf } from '../company/billTexts.ts'
import { RETURN_CAUSES } from '../company/causes.ts'
import { pricesFor } from '../company/goodsFile.ts'
import { hasGifts } from '../company/sales.ts'
import { listed } from '../lists.ts'
import { BUSINESS, signedIn, type Area } from '../route.ts'

/** The ways to sell a goods or to take it back, each with its prices. */
const typesOf = (billType: BillType, types: readonly string[]) =>
  signedIn(({ company, body }) => {
    // The goods is looked up once and shared by all rows; its itemID joined with the code keeps
    // the rows' uniqueKey distinct.
    const goods = company.goodsWith(body.itemID)
    // Only the code 'L' depends on the company having gifts for this bill type; the others are
    // offered regardless.
    const offered = types.filter((type) => type !== 'L' || hasGifts(company, billType))
    return offered.map((code) => {
      // The same ratio is reported in the row and handed to pricesFor, so the two can't disagree.
      const [text, priceRatio] = [SALE_TYPES[code], priceRatioOf(code)]
      return {
        ...{ value: code, text, isLargess: code, isLargessFormat: text, priceRatio },
        uniqueKey: `${goods.itemID}${code}`,
        ...pricesFor(company, body.customerID, goods, priceRatio),
      }
    })
  })

/** The ways to sell, as filters and documents name them. */
const FORMS = [
  { value: 'Z', text: '正常' },
  { value: 'L', text: '赠品' },
  { value: 'F', text: '陈列兑付' },
  { value: 'D', text: '兑奖' },
]
/** One of them, under several plans. */
const PLANNED_FORMS = ['饮料买十赠一', '中秋礼盒满减', '新店首单特惠（含陈列费返还，限八月）'].map(
  (text, at) => ({
    value: 'D',
    text,
    planID: `P${at + 1}`,
  }),
)

/**
 * The planned forms all share the value 'D', so only planID, P1 to P3, tells them apart.
 */
export default {
  [`${BUSINESS}saleMobile/selectIsLargessListApp`]: typesOf('XSD', ['Z', 'S', 'L']),
  [`${BUSINESS}saleMobile/selectReturnIsLargessListApp`]: typesOf('XST', ['Z', 'L']),
  [`${BUSINESS}mobile/enterSearch/selectReturnCaseList.html`]: signedIn(() => RETURN_CAUSES),
  [`${BUSINESS}common/selectSaleTypeInfoComboListWithPage.html`]: listed(() => FORMS),
  [`${BUSINESS}common/selectSaleTypeInfoPlainIdComboListWithPage.html`]: listed(() => [
    ...FORMS,
    ...PLANNED_FORMS,
  ]),
} satisfies Area
