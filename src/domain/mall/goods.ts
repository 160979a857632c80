import { isSameId } from '@/domain/values'

/** A goods of the mall as the server answers it. */
export interface MallAnswer {
  product: Product
  productAttributeList?: { id: number; name: string; type: number; inputList?: string | null }[] | null
  productAttributeValueList?: { productAttributeId: number; value?: string }[] | null
  skuStockList?: Sku[] | null
}

interface Product {
  id: string
  name: string
  subTitle?: string
  pic?: string
  albumPics?: string | null
  price?: number
  stock?: number
  brandName?: string
  detailMobileHtml?: string
  activity_type?: 'seckill' | 'groupon' | null
  activity?: { rules?: { limit_buy?: number } | null } | null
}

interface Sku {
  id: string
  productId: string
  price: number
  stock: number
  skuCode?: string
  spData?: string | null
}

/** Something that the buyer chooses, such as the colour. */
export interface Spec {
  id: number
  name: string
  values: string[]
}

/** What can be bought: a full choice, with its price and stock. */
export interface Variant extends Sku {
  values: string[]
}

export interface MallGoods extends Product {
  pictures: string[]
  specs: Spec[]
  variants: Variant[]
  /** The table beside the description. */
  facts: { title: string; content: string }[]
}

const split = (text?: string | null) => (text ? text.split(',') : [])

/** The values in a choice that the server keeps as JSON; none in one that can't be read. */
export function chosenValues(json?: string | null): string[] {
  try {
    return (JSON.parse(json || '[]') as { value: string }[]).map(({ value }) => String(value))
  } catch {
    return []
  }
}

export function mallGoods(answer: MallAnswer): MallGoods {
  const { product } = answer
  const attributes = answer.productAttributeList ?? []
  return {
    ...product,
    pictures: [product.pic, ...split(product.albumPics)].filter((picture) => !!picture) as string[],
    specs: attributes
      .filter(({ type }) => Number(type) === 0)
      .map(({ id, name, inputList }) => ({ id, name, values: split(inputList) })),
    variants: (answer.skuStockList ?? []).map((sku) => ({ ...sku, values: chosenValues(sku.spData) })),
    facts: (answer.productAttributeValueList ?? []).flatMap(({ productAttributeId, value = '' }) =>
      attributes
        .filter(({ id, type }) => Number(type) !== 0 && isSameId(id, productAttributeId))
        .map(({ name }) => ({ title: name, content: value })),
    ),
  }
}

/** By spec; a value that was taken back is an empty text. */
export type ChosenSpecs = Readonly<Record<number, string>>

const isOffered = ({ stock, values }: Variant, chosen: readonly string[]) =>
  stock > 0 && chosen.every((value) => values.includes(value))

/** What the choice comes to, once it is full and in stock. */
export function variantOf({ specs, variants }: MallGoods, chosen: ChosenSpecs): Variant | undefined {
  const values = specs.map(({ id }) => chosen[id] ?? '')
  return values.every(Boolean) ? variants.find((variant) => isOffered(variant, values)) : undefined
}

/** Whether something is in stock that has this value together with what is chosen of the other specs. */
export function canChoose({ specs, variants }: MallGoods, chosen: ChosenSpecs, spec: Spec, value: string) {
  const others = specs.flatMap(({ id }) => (id !== spec.id && chosen[id]) || [])
  return variants.some((variant) => isOffered(variant, [...others, value]))
}
