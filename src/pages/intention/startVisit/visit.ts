/*
 * Holds the form of a visit, tells what is missing in it and turns it into what is sent. Choices
 * are arrays of which only the first entry is sent. isSale rules the sales in both steps: only at
 * '1' does complaintOf check them and toVisit send them. toVisit puts '' for a missing choice and
 * doesn't fail, so complaintOf has to come first.
 */
import type { CompetitorSale, NewProspectVisit } from '@/api/prospects'
import type { Choice } from '@/domain/choice'
import type { Complaint } from '@/use/complaint'

export interface VisitForm {
  contacts: string
  intention: readonly Choice[]
  isSale: string
  post: string
  contactsPhone: string
  isSample: string
  remark: string
  visitPlan: string
}
export const NO_VISIT: VisitForm = {
  contacts: '',
  intention: [],
  isSale: '0',
  post: '',
  contactsPhone: '',
  isSample: '',
  remark: '',
  visitPlan: '',
}

/** Goods that the shop buys from others. */
export interface SaleForm {
  item: readonly Choice[]
  unit: readonly Choice[]
  billQty: string
  billPrice: string
}
/**
 * Each call gives an object of its own, so lines being filled in don't share one.
 */
export const newSale = (): SaleForm => ({ item: [], unit: [], billQty: '', billPrice: '' })

const toSale = ({ item: [item], unit: [unit], billQty, billPrice }: SaleForm): CompetitorSale => ({
  itemID: item?.value ?? '',
  itemName: item?.text ?? '',
  unitNameID: unit?.value ?? '',
  unitName: unit?.text ?? '',
  billQty,
  billPrice,
})
/**
 * Quantity and price are strings, so '0' counts as filled in and '' doesn't.
 */
const isWhole = ({ item, unit, billQty, billPrice }: SaleForm) =>
  !!(item.length && unit.length && billQty && billPrice)

/** What is missing, if anything. Customers have made up their minds already: only prospects have an intention. */
export function complaintOf(
  form: VisitForm,
  sales: readonly SaleForm[],
  isCustomer: boolean,
): Complaint<keyof VisitForm> | undefined {
  if (!form.contacts) return ['contacts', '请输入拜访人']
  if (!isCustomer && !form.intention.length) return ['intention', '请选择意向指数']
  if (form.isSale === '1' && !sales.every(isWhole)) return ['isSale', '商品详情中带*号的请填写完整']
}

type Shop = Pick<NewProspectVisit, 'incustomerID' | 'incustomerName'>

export function toVisit(
  shop: Shop,
  { intention, ...form }: VisitForm,
  sales: readonly SaleForm[],
  photos: readonly string[],
): NewProspectVisit {
  // Fields left at '' are not sent at all, but isSale '0' stays, being a non-empty string. The
  // cast hides from the compiler that fields may be missing.
  const filled = Object.fromEntries(Object.entries(form).filter(([, text]) => text)) as typeof form
  return {
    ...shop,
    ...filled,
    intentionDesc: intention[0]?.value ?? '',
    saleDetailList: form.isSale === '1' ? sales.map(toSale) : [],
    picUrl: photos.join(','),
  }
}
