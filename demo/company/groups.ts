import type { Company } from '../company.ts'
import type { Customer } from './customers.ts'

/** What customers are sorted by, each as a choice: `value` and `text`. */
interface Group {
  value: string
  text: string
}

const numbered = (start: number, texts: readonly string[]): Group[] =>
  texts.map((text, index) => ({ value: String(start + index), text }))

export const LABELS = numbered(
  801,
  '重点客户 有冷柜 送货上门 月结客户 陈列门店 新开店 价格敏感 节假日休息'.split(' '),
)

export const customerTypes = ({ customers }: Company) =>
  numbered(901, [...new Set(customers.map(({ customerTypeName }) => customerTypeName))])

/** Two rounds in each district. */
export const routes = ({ areas }: Company): (Group & { domainID: string })[] =>
  areas
    .filter(({ parentId }) => !parentId)
    .flatMap(({ id, domainDesc }) =>
      ['一', '二'].map((number, at) => ({
        value: `${id}${at + 1}`,
        text: `${domainDesc.replace('区', '')}${number}线`,
        domainID: id,
      })),
    )

export const routeOf = ({ customerID, domainID }: Customer) =>
  `${domainID.slice(0, 2)}${(Number(customerID) % 2) + 1}`

/** Most customers have none, some have two. */
export function labelsOf({ customerID }: Customer): Group[] {
  const number = Number(customerID) % 97
  return LABELS.filter((_, at) => number % (at + 5) === 0).slice(0, 2)
}
