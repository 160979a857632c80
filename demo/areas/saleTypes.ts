import type { BillType } from '../company/billKinds.ts'
import { pricesFor } from '../company/goodsFile.ts'
import { hasGifts } from '../company/sales.ts'
import { listed } from '../lists.ts'
import { BUSINESS, signedIn, type Area } from '../route.ts'

const NORMAL = ['Z', '正常', 1] as const
const SPECIAL = ['S', '特价', 0.9] as const
const GIFT = ['L', '赠品', 0] as const

/** The ways to sell a goods or to take it back, each with its prices. */
const typesOf = (
  billType: BillType,
  types: readonly (readonly [code: string, text: string, priceRatio: number])[],
) =>
  signedIn(({ company, body }) => {
    const goods = company.goodsWith(body.itemID)
    const offered = types.filter((type) => type !== GIFT || hasGifts(company, billType))
    return offered.map(([code, text, priceRatio]) => ({
      value: code,
      text,
      isLargess: code,
      isLargessFormat: text,
      priceRatio,
      uniqueKey: `${goods.itemID}${code}`,
      ...pricesFor(company, body.customerID, goods, priceRatio),
    }))
  })

const CAUSES = '临期 过期 包装破损 胀包漏气 变质 滞销 错送 多送 口味不符 厂家召回'.split(' ')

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

export default {
  [`${BUSINESS}saleMobile/selectIsLargessListApp`]: typesOf('XSD', [NORMAL, SPECIAL, GIFT]),
  [`${BUSINESS}saleMobile/selectReturnIsLargessListApp`]: typesOf('XST', [NORMAL, GIFT]),
  [`${BUSINESS}mobile/enterSearch/selectReturnCaseList.html`]: signedIn(() =>
    CAUSES.map((text, at) => {
      const id = String(at + 1)
      return { value: id, text, causeID: id, causeDesc: text }
    }),
  ),
  [`${BUSINESS}common/selectSaleTypeInfoComboListWithPage.html`]: listed(() => FORMS),
  [`${BUSINESS}common/selectSaleTypeInfoPlainIdComboListWithPage.html`]: listed(() => [
    ...FORMS,
    ...PLANNED_FORMS,
  ]),
} satisfies Area
