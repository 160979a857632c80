import type { Agreement, PromisedGoods } from '@/api/agreements'
import { monthsLater, ofOnePeriod, paysGoods, type RangeList } from '@/business/agreement/terms'
import { checkSpecificKey, PRICE_DECIMALS } from '@/domain/bill/typedNumber'
import { num, type Figure } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'
import type { Complaint } from '@/use/complaint'
import type { Photo } from '@/use/previewPhotos'

/** An agreement as it is filled in. What a copy or a template brings besides goes to the server as it came. */
export interface AgreementForm {
  customerID?: string | number
  customerName?: string
  headline: string
  typeID: string
  typeName: string
  agreementDateSum: Figure
  startAgreementTime: string
  endAgreementTime: string
  /** "0" money, "1" goods. */
  cashWay: string
  cashPeriod: Figure
  /** Those of the way that isn't chosen: what the goods come to is a sum over theirs. */
  otherPeriods?: Pick<AgreementForm, 'cashPeriod' | 'startCashTime'>
  cashMoney: Figure
  startCashTime: string
  display: string
  huiFangInterval: Figure
  huiFangIsMust: string
  remark: string
  photos: readonly Photo[]
  isTemplate: number
  templateName: string
  /** Of goods, as the page that sets them up answers. */
  assignWay?: Figure
  toloMoney?: Figure
  cashCountSalQty?: Figure
  cashCountMidQty?: Figure
  cashCountInvQty?: Figure
  detailList?: readonly (PromisedGoods | RangeList)[] | null
  /** The names of a range, joined by commas. */
  brand?: string
  category?: string
  [field: string]: unknown
}

export const blankAgreement = (
  { customerID, customerName }: Pick<AgreementForm, 'customerID' | 'customerName'>,
  today: string,
): AgreementForm => ({
  ...{ customerID, customerName, headline: '', typeID: '', typeName: '', agreementDateSum: '' },
  ...{ startAgreementTime: today, endAgreementTime: '', startCashTime: monthsLater(today, 1) },
  ...{ cashWay: '0', cashPeriod: '', cashMoney: '' },
  ...{ display: '', huiFangInterval: '', huiFangIsMust: '0', remark: '' },
  ...{ photos: [], isTemplate: 0, templateName: '' },
})

/** The brands and categories of a range, each id with its name. */
function rangeLists(agreement: Partial<Agreement>): RangeList[] {
  const { itemBrandIDList, itemBrandNameList, brandIDList, brandNameList } = agreement
  const lists = [
    ['brand', itemBrandIDList, itemBrandNameList],
    ['type', brandIDList, brandNameList],
    ['small', agreement.itemTypeIDList, agreement.itemTypeNameList],
  ] as const
  return lists.flatMap(([type, ids, names]) =>
    ids?.length
      ? [{ type, list: ids.map((value, at) => ({ value, text: names?.[at] ?? '', isChoose: 2 })) }]
      : [],
  )
}

function goodsIn(agreement: Partial<Agreement>): Partial<AgreementForm> {
  const lines = agreement.detailList ?? []
  switch (num(agreement.assignWay)) {
    case 1:
      return { detailList: lines.map(ofOnePeriod) }
    case 2:
      return { detailList: lines.map((line) => ({ ...line, value: line.itemID, text: line.itemName })) }
    case 3:
      return {
        brand: agreement.itemBrandNameList?.join(',') ?? '',
        category: agreement.brandNameList?.join(',') ?? '',
        detailList: rangeLists(agreement),
      }
    default:
      return {}
  }
}

/** A form with what an agreement or a template holds; whatever they lack stays as it is on the form. */
export function withAgreement(
  form: AgreementForm,
  agreement: Partial<Agreement>,
  today: string,
): AgreementForm {
  const { accessory } = agreement
  const next = { ...form, ...agreement } as AgreementForm
  return {
    ...next,
    ...(paysGoods(agreement) && goodsIn(agreement)),
    cashWay: String(num(agreement.cashWay)),
    startAgreementTime: agreement.startAgreementTime || today,
    startCashTime: next.startCashTime || monthsLater(today, 1),
    huiFangIsMust: String(num(agreement.huiFangIsMust)),
    photos: accessory ? accessory.split(',') : form.photos,
    ...{ isTemplate: 0, templateName: '' },
  }
}

/** Pays money in place of goods, or the other way round. Each way keeps its periods. */
export function turned(form: AgreementForm): AgreementForm {
  const { cashPeriod, startCashTime, otherPeriods } = form
  return {
    ...form,
    ...otherPeriods,
    cashWay: paysGoods(form) ? '0' : '1',
    otherPeriods: { cashPeriod, startCashTime },
  }
}

/** What is taken of a typed amount. */
export const cleanAmount = (text: string) => {
  const typed = text.replaceAll('-', '')
  return typed && checkSpecificKey(typed, PRICE_DECIMALS)
}

/** Why it can't be saved yet. Goods are only there once they were set up. */
export function complaintOf(form: AgreementForm): Complaint | undefined {
  if (!form.headline) return ['headline', '请填写标题']
  if (!form.typeID) return ['typeID', '请选择陈列形式']
  if (!form.agreementDateSum) return ['agreementDateSum', '请填写协议周期']
  if (!form.startAgreementTime) return ['startAgreementTime', '请选择协议开始日期']
  if (!paysGoods(form)) {
    if (!form.cashPeriod) return ['cashPeriod', '请填写兑付周期']
    if (!form.cashMoney) return ['cashMoney', '请填写每期兑付金额']
    if (!form.startCashTime) return ['startCashTime', '请选择兑付开始日期']
  }
  if (form.isTemplate && !form.templateName) return ['templateName', '请输入模板名称']
}

/** As the server takes it, with the addresses of its photos. */
export function toAgreement(form: AgreementForm, photos: readonly string[], shopSalesBillNo?: string) {
  const { photos: _, otherPeriods: __, brand, category, ...fields } = form
  const { assignWay, cashMoney, cashPeriod } = form
  const isGoods = paysGoods(form)
  const isRange = num(assignWay) === 3
  return {
    ...fields,
    // The names of a range are for the form only.
    ...(!(isGoods && isRange) && { brand, category }),
    ...(isGoods &&
      (isRange ? { detailList: [] } : { itemBrandIDList: [], brandIDList: [], itemTypeIDList: [] })),
    cashWay: num(form.cashWay),
    assignWay: assignWay === undefined || assignWay === null ? null : num(assignWay),
    huiFangIsMust: num(form.huiFangIsMust),
    cashMoney: cashMoney || 0,
    ...(!isGoods && { toloMoney: toFixedRe(num(cashMoney) * num(cashPeriod)) }),
    accessory: photos.join(','),
    ...(shopSalesBillNo && { shopSalesBillNo }),
  }
}

const several = (names: string) => names.split(',')[0]! + (names.includes(',') ? '等' : '')

/** "可乐,雪碧等5个商品任选", or the range from which anything can be taken. */
export function goodsSummary({ assignWay, detailList, brand, category }: AgreementForm): string {
  if (num(assignWay) === 3)
    return `${category ? `类别：${several(category)}；` : ''}${brand ? `品牌：${several(brand)}；` : ''}范围内任选`
  const lines = (detailList ?? []) as readonly PromisedGoods[]
  const names = lines.slice(0, 2).map(({ itemName }) => itemName)
  const count = `${lines.length > 2 ? '等' : '共'}${lines.length}个商品`
  return names.join(',') + count + (num(assignWay) === 2 ? '任选' : '')
}
