import type { CompositeCart } from '@/domain/bill/compositeCart'
import type { BillLine } from '@/domain/bill/line'
import { flatSales } from '@/domain/bill/parts'
import { num, type Figure } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'

/** A display material, on a line of the cart or among those that a sale brings along. */
interface Material {
  materialID?: string
  materialAttribute?: string
  /** Pieces that the goods earn, and pieces in use. */
  materialNumRel?: Figure
  materialNum?: Figure
  /** It belongs to the goods. */
  isNotEdit?: boolean
  invQty?: Figure
  totalAmt?: Figure
}

/** Materials that a shop gives back, and what it gets for them. */
interface Recovery {
  materialDetail?: { convertContent?: string }[]
  convertType?: string
  convertContentMoney?: Figure
  totalAmt?: Figure
  recoveryNum?: Figure
  unitName?: string
}

interface Context {
  /** "2024-05-17" */
  today: string
  user: { id?: string; userName?: string }
}

const listOf = <T>(value: unknown) => (Array.isArray(value) ? (value as T[]) : [])
const sumOf = <T>(rows: readonly T[], figure: (row: T) => Figure) =>
  toFixedRe(rows.reduce((sum, row) => sum + num(figure(row)), 0))

const isUsed = (material: Material) =>
  (material.materialID && num(material.materialNumRel) > 0) || num(material.materialNum) > 0
const isPackaging = (material: Material) =>
  material.materialAttribute === 'MaterialAttribute_A' && material.isNotEdit

/** Members of a promotion come with the quantities of all its sets. */
function printedLine(line: BillLine): BillLine {
  if (!line.planID) return line
  const { planID: _, planDesc: __, ...goods } = line
  return { ...goods, sal: goods.salUnitQty, mid: goods.midUnitQty, inv: goods.invUnitQty }
}

/** "水×2箱" → "2箱水" */
function turned(content = '') {
  const at = content.indexOf('×')
  return at < 0 ? content : content.slice(at + 1) + content.slice(0, at)
}

/** What the server makes a receipt of: the bill as it lies in the cart, its display materials apart. */
export function printBody({ unanswered: _, ...cart }: CompositeCart, { today, user }: Context) {
  const lines = flatSales(cart.saleItemList ?? []).map(printedLine)
  const used = (line: BillLine) => listOf<Material>(line.materialDetail).filter(isUsed)

  const placed = (queryType: 'A' | 'B', slot: 'sale' | 'materialPut', materials: readonly Material[]) => {
    if (!materials.length) return []
    const totalAmt = sumOf(materials, (material) => material.totalAmt)
    return {
      queryType,
      customerID: cart.customerID,
      customerName: cart.customerName,
      warehouseName: cart[`${slot}WarehouseName`],
      warehouseID: cart[`${slot}WarehouseID`],
      billDate: today,
      invQty: sumOf(materials, (material) => material.invQty),
      totalAmt,
      salesmanID: user.id,
      salesmanName: user.userName,
      materialItemList: materials,
      payList: [{ value: '1001', text: '现金', payAmt: totalAmt, accountID: '1001', accountName: '现金' }],
    }
  }

  const recoveriesOf = (line: BillLine) => listOf<Recovery>(line.recoveryInfoList)
  const ofPlans = (cart.saleItemList ?? [])
    .filter((line) => line.planID)
    .flatMap(recoveriesOf)
    .map((recovery) => ({
      ...recovery,
      billType: 'WLHS',
      queryType: 'A',
      materialDetail: listOf<{ convertContent?: string }>(recovery.materialDetail).map((material) => ({
        ...material,
        convertContentStr: turned(material.convertContent),
      })),
    }))
  const ofLines = lines.flatMap((line) =>
    recoveriesOf(line).map((recovery) => ({
      ...recovery,
      lineNumber: line.lineNum,
      billType: 'WLHS',
      queryType: 'B',
      ...settled(recovery),
    })),
  )

  return {
    ...cart,
    billType: 'ZHD',
    saleItemList: lines.map((line) =>
      line.materialDetail ? { ...line, materialDetail: used(line).filter(isPackaging) } : line,
    ),
    materialPutList: [
      placed(
        'B',
        'sale',
        lines.flatMap(used).filter((material) => !isPackaging(material)),
      ),
      placed('A', 'materialPut', listOf<Material>(cart.materialPutItemList)),
    ].flat(),
    materialRecoveryList: [...ofPlans, ...ofLines, ...recovered(cart, today)],
  }
}

const settled = ({ convertContentMoney, totalAmt, recoveryNum, unitName }: Recovery) => ({
  // A record that was made for a line has its money in the total.
  totalAmt: convertContentMoney ?? totalAmt,
  invUnitQty: recoveryNum,
  invUnitName: unitName,
})

/** The part for materials taken back without any goods. */
function recovered(cart: CompositeCart, today: string) {
  const materials = listOf<Recovery>(cart.materialRecoveryItemList).map((material) => ({
    ...material,
    ...settled(material),
  }))
  if (!materials.length) return []
  const isCash = ({ convertType }: Recovery) => convertType === 'ConvertType_C'
  return [
    {
      queryType: 'A',
      customerID: cart.customerID,
      customerName: cart.customerName,
      warehouseName: cart.materialRecoveryWarehouseName,
      warehouseID: cart.materialRecoveryWarehouseID,
      billDate: today,
      invQty: sumOf(materials, (material) => material.invUnitQty),
      totalAmt: sumOf(materials.filter(isCash), (material) => material.totalAmt),
      materialDetail: materials,
      convertType: cart.convertType,
      convertTypeName: cart.convertTypeName,
      materialAttribute: cart.materialAttribute,
      materialAttributeName: cart.materialAttributeName,
      returnDepositType: 'ReturnDeposit_A',
      payTypeText: '现金',
      financialBrandName: '',
      financialBrandID: '',
      payTypeValue: '1001',
    },
  ]
}
