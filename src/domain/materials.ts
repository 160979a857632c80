import { num, type Figure } from './bill/units'
import { toFixedRe } from './rounding'

/** Display materials: what the company places in a shop, and takes back. */
export const ATTRIBUTES = {
  MaterialAttribute_A: '包装',
  MaterialAttribute_B: '周转',
  MaterialAttribute_C: '资产',
  MaterialAttribute_D: '礼品',
} as const
export type Attribute = keyof typeof ATTRIBUTES
export const PACKAGING = 'MaterialAttribute_A'
/** Each of them is known by a code. */
export const ASSET = 'MaterialAttribute_C'

/** What a shop gets for what it gives back. */
export const EXCHANGES = { ConvertType_B: '商品', ConvertType_C: '现金' } as const
export type Exchange = keyof typeof EXCHANGES
export const FOR_GOODS = 'ConvertType_B'
export const FOR_MONEY = 'ConvertType_C'

/** What is taken back, and for what. */
export interface RecyclingHead {
  materialAttribute?: string
  materialAttributeName?: string
  convertType?: Exchange
  convertTypeName?: string
}
/** Packaging, for money. */
export const NEW_RECYCLING = {
  ...{ materialAttribute: PACKAGING, materialAttributeName: ATTRIBUTES[PACKAGING] },
  ...{ convertType: FOR_MONEY, convertTypeName: EXCHANGES[FOR_MONEY] },
} satisfies RecyclingHead

interface GoodsUnits {
  salUnitName?: string
  midUnitName?: string
  invUnitName?: string
  salConversion?: Figure
}

/** So many goods for so many materials. */
interface ExchangeRule extends GoodsUnits {
  itemID: string
  itemName: string
  unitName: string
  materialQty: Figure
  itemQty: Figure
}

/** Goods that a shop gets in exchange. */
export interface ExchangedGoods extends GoodsUnits {
  itemID: string
  itemId?: string
  itemName: string
  unitName?: string
  recoveryNum: Figure
  salUnitQty?: number
  midUnitQty?: number
  invUnitQty?: number
  materialID?: string
  [field: string]: unknown
}

export interface MaterialLine {
  materialID: string
  materialName: string
  unitName?: string
  materialAttribute: Attribute
  /** The usual price for placing and taking back, and the one of this line. */
  investRecoverPrice: Figure
  invPrice: Figure
  invQty: Figure
  /** Of a placement. */
  totalAmt?: number
  /** Of what is taken back: how many, for how much money, or for which goods. */
  recoveryNum?: Figure
  convertContentMoney?: number
  convertContent?: string
  convertContentList?: ExchangedGoods[]
  convertType?: Exchange
  convertRatio?: string
  /** Rules by the number from which on they hold. */
  itemList?: Record<string, ExchangeRule[]> | null
  unRecoveryNum?: Figure
  barCode?: string
  remark?: string
  keyValue?: string
  lineNum?: number
  [field: string]: unknown
}

/** The quantity of goods in the field of its unit. A smallest unit that is the large one, too, counts there. */
export function inUnit(goods: GoodsUnits & { unitName?: string }, quantity: number) {
  const { unitName, salUnitName, midUnitName, invUnitName, salConversion } = goods
  if (unitName === salUnitName) return { salUnitQty: quantity }
  if (unitName === midUnitName) return { midUnitQty: quantity }
  return unitName === invUnitName && num(salConversion) !== 1 ? { invUnitQty: quantity } : {}
}

/** "可乐×4瓶、雪碧×2瓶" */
export const exchangeText = (goods: readonly ExchangedGoods[]) =>
  goods.map(({ itemName, recoveryNum, unitName = '' }) => `${itemName}×${recoveryNum}${unitName}`).join('、')

/** What so many materials are worth in goods: the highest rule that the number reaches. */
function exchangedFor({ itemList, materialID }: MaterialLine, quantity: number): ExchangedGoods[] {
  const [, rules = []] =
    Object.entries(itemList ?? {})
      .sort(([a], [b]) => num(b) - num(a))
      .find(([threshold]) => quantity >= num(threshold)) ?? []
  return rules.map((rule) => {
    const recoveryNum = Math.floor(quantity / num(rule.materialQty)) * num(rule.itemQty)
    return { ...rule, itemId: rule.itemID, materialID, recoveryNum, ...inUnit(rule, recoveryNum) }
  })
}

/** The line with another quantity or price, and all that follows from them. */
export function counted(
  line: MaterialLine,
  changed: Partial<Pick<MaterialLine, 'invQty' | 'invPrice'>>,
  isRecycled: boolean,
): MaterialLine {
  const next = { ...line, ...changed }
  const amount = toFixedRe(num(next.invPrice) * num(next.invQty))
  if (!isRecycled) return { ...next, totalAmt: amount }
  const taken = { ...next, recoveryNum: next.invQty, convertContentMoney: amount }
  // Without rules what was agreed on stays; a new price is nothing new for them.
  if (!next.itemList || changed.invQty === undefined) return taken
  const convertContentList = exchangedFor(next, num(next.invQty))
  return { ...taken, convertContentList, convertContent: exchangeText(convertContentList) }
}

/** A line of what came back, as the server takes it. */
export const recycledLine = (line: MaterialLine) => ({
  ...line,
  ...{ totalAmt: line.convertContentMoney, invUnitQty: line.recoveryNum, invUnitName: line.unitName },
})

/** A material of the server's list as a line that nothing has been entered for. */
export const untouched = (material: MaterialLine): MaterialLine => ({
  ...material,
  ...{
    invPrice: material.investRecoverPrice,
    invQty: 0,
    totalAmt: 0,
    recoveryNum: 0,
    convertContentMoney: 0,
  },
  ...{ convertContent: '', convertContentList: [], remark: '' },
})

export function materialSums(lines: readonly MaterialLine[], isRecycled: boolean) {
  const amountOf = (line: MaterialLine) => num(isRecycled ? line.convertContentMoney : line.totalAmt)
  return {
    totalAmt: toFixedRe(lines.reduce((sum, line) => sum + amountOf(line), 0)),
    invQty: toFixedRe(lines.reduce((sum, line) => sum + num(line.invQty), 0)),
  }
}
