import type { Wanted } from '@/api/mall'
import type { MallGoods, Variant } from '@/domain/mall/goods'
import { toast } from '@/platform/feedback'
import { shop } from './shop'

/** Goods without a choice are wanted as they are. */
export const wantedOf = (goods: MallGoods, quantity = 1, variant?: Variant): Wanted => ({
  productId: variant?.productId ?? goods.id,
  quantity,
  productSkuId: variant?.id ?? '',
  productSkuCode: variant?.skuCode ?? '',
  productAttr: variant?.spData ?? '',
  price: Number(variant?.price ?? goods.price ?? 0),
  productPic: goods.pic,
  productName: goods.name,
  productSubTitle: goods.subTitle,
  productBrand: goods.brandName,
})

/** Tells whether it is in the cart; the user has read why not. */
export async function putInCart(wanted: Wanted): Promise<boolean> {
  try {
    await shop.addToCart(wanted)
  } catch {
    return false
  }
  toast('添加购物车成功')
  return true
}
