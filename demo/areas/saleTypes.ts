import { pricesOf } from '../company/goods.ts'
import { BUSINESS, Refusal, signedIn, type Area } from '../route.ts'

const NORMAL = ['Z', '正常', 1] as const
const SPECIAL = ['S', '特价', 0.9] as const
const GIFT = ['L', '赠品', 0] as const

/** The ways to sell a goods or to take it back, each with its prices. */
const typesOf = (types: readonly (readonly [code: string, text: string, priceRatio: number])[]) =>
  signedIn(({ company, body }) => {
    const goods = company.goods.find(({ itemID }) => itemID === String(body.itemID))
    if (!goods) throw new Refusal('该商品已不存在')
    return types.map(([code, text, priceRatio]) => ({
      value: code,
      text,
      isLargess: code,
      isLargessFormat: text,
      priceRatio,
      uniqueKey: `${goods.itemID}${code}`,
      ...pricesOf(goods, priceRatio),
    }))
  })

const CAUSES = '临期 过期 包装破损 胀包漏气 变质 滞销 错送 多送 口味不符 厂家召回'.split(' ')

export const saleTypes: Area = {
  [`${BUSINESS}saleMobile/selectIsLargessListApp`]: typesOf([NORMAL, SPECIAL, GIFT]),
  [`${BUSINESS}saleMobile/selectReturnIsLargessListApp`]: typesOf([NORMAL, GIFT]),
  [`${BUSINESS}mobile/enterSearch/selectReturnCaseList.html`]: signedIn(() =>
    CAUSES.map((text, at) => {
      const id = String(at + 1)
      return { value: id, text, causeID: id, causeDesc: text }
    }),
  ),
}
