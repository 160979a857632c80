import { num, UNITS, type Figure, type Quantities, type UnitNames } from './bill/units'
import {
  FOR_GOODS,
  FOR_MONEY,
  PACKAGING,
  type Attribute,
  type Exchange,
  type MaterialLine,
} from './materials'
import { toFixedRe } from './rounding'
import { sumOf } from './settlement/amounts'

/** What goes to a shop with goods: so many for each so many of them, or because the user added it. */
export interface LineMaterial {
  materialID?: string
  materialName?: string
  unitName?: string
  materialAttribute?: Attribute
  investRecoverPrice?: Figure
  /** So much of the goods, counted in this unit, brings so many. */
  itemQty?: Figure
  itemUnitName?: string
  materialQty?: Figure
  /** It belongs to the goods; the user can't take another one for it. */
  isNotEdit?: boolean
  /** By the rule, and as the user may have changed it. */
  materialNumRel?: Figure
  materialNum?: Figure
  /** The same as the settlement reads it. */
  invPrice?: Figure
  invQty?: Figure
  totalAmt?: number
  [field: string]: unknown
}

/** Materials that came back while goods were sold, and what the shop gets for them. */
export interface Recycling {
  customerID?: string
  customerName?: string
  warehouseID?: string
  warehouseName?: string
  convertType?: Exchange
  totalAmt?: Figure
  materialDetail?:
    | (Partial<MaterialLine> & {
        invUnitQty?: Figure
        invUnitName?: string
        /** What the shop gets for it, numbers first. */
        convertContentStr?: string
      })[]
    | null
  /** Its place among those of the line, from 1. */
  materialNumber?: number
  [field: string]: unknown
}

/** A line of goods, or a promotion, with the materials that it brings and those that come back for it. */
export interface WithMaterials extends Quantities, UnitNames {
  materialDetail?: LineMaterial[] | null
  /** In words. */
  materialPlacementContent?: string
  recoveryInfoList?: Recycling[] | null
  recoveryInfoWord?: string[]
  /** What its goods bring has been worked out: what the user adds now is his. */
  isInitMaterial?: boolean
}

/** Packaging that belongs to the goods is in their price. */
export const isCharged = ({ materialAttribute, isNotEdit }: LineMaterial) =>
  !(materialAttribute === PACKAGING && isNotEdit)

/** What the user set to 0 still counts if the goods bring it. */
export const isUsed = ({ materialID, materialNumRel, materialNum }: LineMaterial) =>
  (!!materialID && num(materialNumRel) > 0) || num(materialNum) > 0

/** Whose price stands in the words, by where they are made. */
const PRICED = {
  /** On the page of a bill: of all that is paid for. */
  bill: isCharged,
  /** Where goods are picked and sets are counted: of what the user added. */
  picked: ({ isNotEdit }: LineMaterial) => !isNotEdit,
  /** Where the user goes through the materials of an older bill: of all. */
  listed: () => true,
  /** In the carts of older bills, which charge nothing, the words are others. */
  older: () => false,
}
export type Wording = keyof typeof PRICED

/** "塑料周转箱(20元×12个)", in older bills "塑料周转箱×12个" */
function materialText(material: LineMaterial, wording: Wording) {
  const { materialName, materialNum, unitName = '', investRecoverPrice } = material
  const count = `${num(materialNum)}${unitName}`
  if (wording === 'older') return `${materialName}×${count}`
  return `${materialName}(${PRICED[wording](material) ? `${num(investRecoverPrice)}元×` : ''}${count})`
}
/** "塑料周转箱(20元×12个)、三层陈列货架(150元×1个)" */
export const materialsText = (materials: readonly LineMaterial[], wording: Wording) =>
  materials.map((material) => materialText(material, wording)).join('、')

export const withAmount = (material: LineMaterial): LineMaterial => ({
  ...material,
  invPrice: material.investRecoverPrice,
  invQty: material.materialNum,
  totalAmt: num(material.investRecoverPrice) * num(material.materialNum),
})

/** What materials cost together; the server rounds it. */
export const priceOf = (materials: readonly LineMaterial[]) =>
  materials.reduce(
    (sum, { materialNum, investRecoverPrice }) => sum + num(materialNum) * num(investRecoverPrice),
    0,
  )

/** How much of the goods there is, counted in one of its units. Small ones never add up to a larger one. */
function countIn(line: WithMaterials, unit?: string): number {
  const [large, middle, smallest] = [num(line.salUnitQty), num(line.midUnitQty), num(line.invUnitQty)]
  const [inLarge, inMiddle] = [num(line.salUnitConversion), num(line.midUnitConversion)]
  if (unit === 'sal') return large
  if (unit === 'mid') return middle + (inMiddle && toFixedRe((large * inLarge) / inMiddle))
  return unit === 'inv' ? smallest + toFixedRe(middle * inMiddle) + toFixedRe(large * inLarge) : 0
}

/**
 * The line with the materials that its quantities bring; those that were set by hand are counted anew. `quantities` are
 * the line's own, unless only a part of it reaches the shop.
 */
export function withMaterials<L extends WithMaterials>(
  line: L,
  wording: Wording,
  quantities: WithMaterials = line,
): L {
  if (!line.materialDetail?.length) return line
  const isOlder = wording === 'older'
  const materialDetail = line.materialDetail
    .filter(({ itemQty }) => !isOlder || num(itemQty))
    .map((material) => {
      const { itemQty, itemUnitName, materialQty } = material
      const steps = num(itemQty) && Math.floor(countIn(quantities, itemUnitName) / num(itemQty))
      const brought = steps * num(materialQty)
      const counted = { ...material, materialNumRel: brought, materialNum: brought }
      return isOlder ? counted : withAmount(counted)
    })
  const brought = materialDetail.filter(({ materialNum }) => materialNum)
  return { ...line, materialDetail, materialPlacementContent: materialsText(brought, wording) }
}

export const isSameQty = (line: Quantities, former: Quantities) =>
  UNITS.every(({ qty }) => num(line[qty]) === num(former[qty]))

/** A changed line with its materials: with other quantities they are counted; until then what was set by hand stays. */
export const recounted = <L extends WithMaterials>(line: L, former: Quantities, wording: Wording): L =>
  isSameQty(line, former) ? line : withMaterials(line, wording)

/** What a promotion says of the materials of its goods. */
export const textOfAll = (lines: readonly WithMaterials[]) =>
  lines.flatMap(({ materialPlacementContent }) => materialPlacementContent || []).join('、')

/** The materials as the goods bring them. */
export const fixedMaterials = ({ materialDetail }: WithMaterials) =>
  (materialDetail ?? []).map((material) => ({ ...material, isNotEdit: true }))

/** Goods as a list offers them: what they bring belongs to them. */
export const withFixedMaterials = <G extends WithMaterials>(goods: G): G =>
  goods.materialDetail ? { ...goods, materialDetail: fixedMaterials(goods) } : goods

/** The line with what its goods bring, when they are picked. */
export function withGoodsMaterials<L extends WithMaterials>(line: L): L {
  if (!line.materialDetail?.length) return line
  // Those of a copied promotion may have lost their mark.
  const counted = withMaterials(withFixedMaterials(line), 'picked')
  const { materialDetail } = counted
  return {
    ...counted,
    ...{ materialDetailList: materialDetail, isInitMaterial: true },
    investRecoverPriceTotal: priceOf(materialDetail!),
  }
}

/** The line with what its goods bring today, in place of what it had. */
export const withMaterialsOf = <L extends WithMaterials>(line: L, goods: WithMaterials): L =>
  withMaterials(
    { ...line, materialDetail: fixedMaterials(goods), materialPlacementContent: '', isInitMaterial: true },
    'bill',
  )

/** What is paid for the materials of some lines, and paid back. */
export function depositsOf(lines: readonly WithMaterials[]) {
  const placed = lines.flatMap(({ materialDetail }) => materialDetail ?? []).filter(isCharged)
  const refunded = lines
    .flatMap(({ recoveryInfoList }) => recoveryInfoList ?? [])
    .filter(({ convertType }) => convertType === FOR_MONEY)
  return {
    placed: sumOf(placed, ({ totalAmt }) => totalAmt),
    refunded: sumOf(refunded, ({ totalAmt }) => totalAmt),
    hasAny: placed.length + refunded.length > 0,
  }
}

/** "退押60元(塑料周转箱x3个)", or "兑付饮料空箱x10个(可乐×1箱)" */
export function recyclingText({ convertType, totalAmt, materialDetail }: Recycling): string {
  const isForGoods = convertType === FOR_GOODS
  const materials = (materialDetail ?? [])
    .map(({ materialName, invUnitQty, invUnitName = '', convertContent }) => {
      const goods = isForGoods && convertContent ? `(${convertContent})` : ''
      return `${isForGoods ? '兑付' : ''}${materialName}x${num(invUnitQty)}${invUnitName}${goods}`
    })
    .join('、')
  if (isForGoods) return materials
  return convertType === FOR_MONEY ? `退押${num(totalAmt)}元(${materials})` : ''
}

/** How a deposit is paid back until the user says otherwise. */
export const IN_CASH = {
  ...{ returnDepositType: 'ReturnDeposit_A', payTypeText: '现金', payTypeValue: '1001' },
  ...{ financialBrandID: '', financialBrandName: '' },
}

/**
 * The line with what its recycling page answered: a new record, a changed one in the place of `number`, or nothing,
 * which takes that one away.
 */
export function withRecycling<L extends WithMaterials>(
  line: L,
  answer: Recycling,
  billDate: string,
  number?: number,
): L {
  const former = line.recoveryInfoList ?? []
  const record = answer.customerID ? [{ ...answer, ...IN_CASH, billDate }] : []
  const isKnown = former.some(({ materialNumber }) => materialNumber === number)
  const records = isKnown
    ? former.flatMap((each) => (each.materialNumber === number ? record : [each]))
    : [...former, ...record]
  const recoveryInfoList = records.map((each, at) => ({ ...each, materialNumber: at + 1 }))
  return { ...line, recoveryInfoList, recoveryInfoWord: recoveryInfoList.map(recyclingText) }
}
/** The same materials come back once: another line has none of them. */
export const withoutRecyclings = <L extends WithMaterials>({
  recoveryInfoList: _,
  recoveryInfoWord: __,
  ...line
}: L) => line as L

/** "水×2箱、茶×1箱" → "2箱水、1箱茶" */
const turned = (content = '') => content.replace(/(.*?)×([^×、]+)(、|$)/g, '$2$1$3')
export const withGoodsInWords = <M extends { convertContent?: string }>(materials?: readonly M[] | null) =>
  (materials ?? []).map((material) => ({ ...material, convertContentStr: turned(material.convertContent) }))

interface House {
  warehouseID?: string
  warehouseName?: string
}
/** Whose shop it is, who writes the bill, and when. */
export interface MaterialParties {
  customerID?: string
  customerName?: string
  billDate: string
  salesmanID?: string
  salesmanName?: string
}

/** A bill for materials that go to a shop, paid in cash until the user says otherwise; none without materials. */
export function placementOf(
  queryType: 'A' | 'B',
  materials: readonly (LineMaterial | MaterialLine)[],
  { warehouseName, warehouseID }: House,
  { customerID, customerName, billDate, salesmanID, salesmanName }: MaterialParties,
) {
  if (!materials.length) return []
  const totalAmt = sumOf(materials, (material) => material.totalAmt)
  return [
    {
      ...{ queryType, customerID, customerName, warehouseName, warehouseID, billDate },
      invQty: sumOf(materials, ({ invQty }) => invQty),
      ...{ totalAmt, salesmanID, salesmanName, materialItemList: materials },
      payList: [{ value: '1001', text: '现金', payAmt: totalAmt, accountID: '1001', accountName: '现金' }],
    },
  ]
}

export type Placement = ReturnType<typeof placementOf>[number]

/** The same bills as the settlement sends them: drafts ("A") or approved, and of the day on which they are sent. */
export const settledMaterials = (
  placements: readonly Placement[],
  recyclings: readonly Recycling[],
  billStatus: 'A' | 'B',
  billDate: string,
) => ({
  materialPutList: placements.map((bill) => ({ ...bill, billDate, billStatus })),
  materialRecoveryList: recyclings.map((bill) => ({
    ...bill,
    ...{ billDate, billStatus: billStatus === 'A' ? 'DRAFT' : 'REVIEW' },
  })),
})

/**
 * Sold goods as they are sent. Packaging that belongs to them stays with them; what else they bring to the shop, and
 * what comes back for them, goes into bills of its own. `lines` are counted, with promotions spread into their goods.
 */
export function dividedMaterials<L extends WithMaterials & { lineNum?: number }>(
  lines: readonly L[],
  promotions: readonly WithMaterials[],
  parties: MaterialParties,
  { from, into }: { from: House; into: House },
) {
  const used = ({ materialDetail }: L) => (materialDetail ?? []).filter(isUsed)
  const { customerID, customerName, billDate } = parties
  const { warehouseID, warehouseName } = into
  // The record may have been written on another day, for another customer or warehouse.
  const ofBill = { customerID, customerName, warehouseID, warehouseName, billDate }
  const recyclings = ({ recoveryInfoList }: WithMaterials) =>
    (recoveryInfoList ?? []).map((record) => ({ ...record, ...ofBill }))
  const sent = (record: Recycling, fields: object): Recycling => ({
    ...record,
    ...{ billType: 'WLHS', ...fields },
    materialDetail: withGoodsInWords(record.materialDetail),
  })
  return {
    lines: lines.map((line) => ({
      ...line,
      ...(line.materialDetail && {
        materialDetail: used(line).filter((material) => !isCharged(material)),
      }),
      ...(line.recoveryInfoList && { recoveryInfoList: recyclings(line) }),
    })),
    materialPutList: placementOf('B', lines.flatMap(used).filter(isCharged), from, parties),
    materialRecoveryList: [
      ...promotions.flatMap(recyclings).map((record) => sent(record, { queryType: 'A' })),
      ...lines.flatMap((line) =>
        recyclings(line).map((record) => sent(record, { lineNumber: line.lineNum, queryType: 'B' })),
      ),
    ],
  }
}
