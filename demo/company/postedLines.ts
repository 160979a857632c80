import { toFixedRe } from '../../src/domain/rounding.ts'
import type { Company } from '../company.ts'
import { Refusal } from '../route.ts'
import { kindOf, type BillType } from './billKinds.ts'
import { GENERAL_BRAND, type BillLine } from './book.ts'
import type { Goods } from './goods.ts'
import { sum } from './money.ts'

export const UNITS = [
  ['salUnitQty', 'salUnitPrice'],
  ['midUnitQty', 'midUnitPrice'],
  ['invUnitQty', 'invUnitPrice'],
] as const

type Figures = { qty: number; price: number }

const text = (value: unknown) => (typeof value === 'string' ? value : '')
/** Dates are sorted as texts, so they are all written alike. */
const date = (value: unknown) => (/^\d{4}-\d\d-\d\d$/.test(text(value)) ? text(value) : '')

/** The rows of a posted delivery with what the customer gets; those that stay behind are left out. */
export const handedOver = (rows: readonly Record<string, unknown>[]): Record<string, unknown>[] =>
  rows
    .map((row) => ({
      ...row,
      salUnitQty: row.consignSalUnitQty,
      midUnitQty: row.consignMidUnitQty,
      invUnitQty: row.consignInvUnitQty,
    }))
    .filter((row) => UNITS.some(([qty]) => Number(row[qty])))

/** What came with the goods; a line that was never counted has the goods' rules alone, and says nothing. */
function materialsIn(list: unknown): BillLine['materials'] {
  const rows = (Array.isArray(list) ? list : undefined) as Record<string, unknown>[] | undefined
  if (!rows || rows.some(({ materialNum }) => materialNum === undefined)) return undefined
  return rows.map(({ materialID, materialNum }) => ({
    materialID: String(materialID),
    qty: Number(materialNum),
  }))
}

/** The goods of one part of a posted bill. Amounts are computed here: what a client sends is anything. */
export function postedLines(company: Company, list: unknown, part: string): BillLine[] {
  if (!Array.isArray(list ?? [])) throw new Refusal('单据内容无法读取')
  return ((list ?? []) as Record<string, unknown>[]).map((line, at) => {
    const place = `${part}第${at + 1}行`
    const goods = company.goods.find(({ itemID }) => itemID === String(line?.itemID))
    if (!goods) throw new Refusal(`${place}商品已不存在`)
    const [sal, mid, inv] = UNITS.map(([qty, price]) => ({
      qty: Number(line[qty] ?? 0),
      price: Number(line[price] ?? 0),
    })) as [Figures, Figures, Figures]
    const figures = [sal, mid, inv]
    if (!figures.every(({ qty, price }) => qty >= 0 && price >= 0 && Number.isFinite(qty * price)))
      throw new Refusal(`${place}“${goods.itemName}”的数量或价格不正确`)
    if (!figures.some(({ qty }) => qty)) throw new Refusal(`${place}“${goods.itemName}”数量不能为0`)
    return {
      goods,
      isLargess: text(line.isLargess) || 'Z',
      salUnitQty: sal.qty,
      midUnitQty: mid.qty,
      invUnitQty: inv.qty,
      totalAmt: toFixedRe(figures.reduce((total, { qty, price }) => total + qty * price, 0)),
      prices: { salUnitPrice: sal.price, midUnitPrice: mid.price, invUnitPrice: inv.price },
      flavorDesc: text(line.flavorDesc),
      batchName: text(line.batchName),
      causeDesc: text(line.causeDesc),
      remark: text(line.remark),
      productionDate: date(line.productionDate),
      returnProductionDate: date(line.returnProductionDate),
      salOrderMeetID: text(line.salOrderMeetID),
      cashBillId: text(line.cashBillId),
      materials: materialsIn(line.materialDetail),
    }
  })
}

export const amountOf = (lines: readonly BillLine[]) => sum(lines, ({ totalAmt }) => totalAmt)

/** What goods come to on a bill of this type. Nobody pays for those of an agreement either, but they are a fee. */
export const amountOn = (billType: BillType, lines: readonly BillLine[]) =>
  kindOf({ billType }).isFree && billType !== 'FHD' ? 0 : amountOf(lines)

/** The financial brand that the balances of goods are kept under. */
export const brandOf = (company: Company, { brandName }: Goods) =>
  company.financialBrands.find(({ text }) => text === brandName)?.value ?? GENERAL_BRAND
