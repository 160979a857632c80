import type { Prospect } from '@/api/prospects'
import type { Choice } from '@/domain/choice'
import { isSameId } from '@/domain/values'
import type { Photo } from '@/use/previewPhotos'

/** What the form holds of a prospect: choosers as lists, all else as typed. */
export interface ProspectForm {
  photos: readonly Photo[]
  customerName: string
  helpCode: string
  type: readonly Choice[]
  area: readonly Choice[]
  status: readonly Choice[]
  boss: string
  post: string
  phoneNumber: string
  address: string
  brand: readonly Choice[]
  unit: readonly Choice[]
  competitorPrice: string
  amountByMonth: string
  remark: string
}

export const STATUSES: readonly Choice[] = [
  { value: '0', text: '意向客户' },
  { value: '1', text: '新开发客户' },
]

const TEXTS = [
  'customerName',
  'helpCode',
  'boss',
  'post',
  'phoneNumber',
  'address',
  'competitorPrice',
  'amountByMonth',
  'remark',
] as const
type Texts = Record<(typeof TEXTS)[number], string>
const textsOf = (record: Partial<Record<keyof Texts, unknown>>) =>
  Object.fromEntries(TEXTS.map((name) => [name, String(record[name] ?? '')])) as Texts

const chosen = (value: Choice['value'] | undefined, text = ''): Choice[] =>
  value === undefined || value === '' ? [] : [{ value, text }]
/** A brand or a unit is known by its name. */
const named = (text?: string) => (text ? [{ value: 0, text }] : [])

export const toForm = (prospect: Partial<Prospect>): ProspectForm => ({
  ...textsOf(prospect),
  photos: prospect.image ? [prospect.image] : [],
  type: chosen(prospect.classifyID, prospect.classifyName),
  area: chosen(prospect.domainID, prospect.domainDesc),
  status: STATUSES.filter(({ value }) => isSameId(value, prospect.customerStatus ?? '0')),
  brand: named(prospect.competitorBrand),
  unit: named(prospect.competitorUnit),
})

const NAME = /^[\u4e00-\u9fa5A-Za-z0-9()（）_.*]+$/

/** What is wrong with it, if anything. */
export function complaintOf({ customerName, type, area }: ProspectForm): string | undefined {
  if (!customerName) return '请输入客户名称'
  if (!NAME.test(customerName)) return '请输入正确的客户名称'
  if (!type.length) return '请选择客户类别'
  if (!area.length) return '请选择所属片区'
}

/** The fields as they are sent. A new prospect has none that are empty; an edited one loses what was emptied. */
export function toFields(form: ProspectForm, isEdit: boolean) {
  const [[type], [area]] = [form.type, form.area]
  const fields = {
    ...textsOf(form),
    classifyID: type?.value ?? '',
    classifyName: type?.text ?? '',
    domainID: area?.value ?? '',
    domainDesc: area?.text ?? '',
    customerStatus: form.status[0]?.value ?? '',
    competitorBrand: form.brand[0]?.text ?? '',
    competitorUnit: form.unit[0]?.text ?? '',
  }
  return isEdit ? fields : Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== ''))
}
