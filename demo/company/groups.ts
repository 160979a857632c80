import type { Company } from '../company.ts'
import type { Choice } from '../lists.ts'
import type { Customer } from './customers.ts'

const numbered = (start: number, texts: readonly string[]): Choice[] =>
  texts.map((text, index) => ({ value: String(start + index), text }))

export const LABELS = numbered(
  801,
  '重点客户 有冷柜 送货上门 月结客户 陈列门店 新开店 价格敏感 节假日休息'.split(' '),
)

/** Most customers have none, some have two. */
export function labelsOf({ customerID }: Customer): Choice[] {
  const number = Number(customerID) % 97
  return LABELS.filter((_, at) => number % (at + 5) === 0).slice(0, 2)
}

export const customerTypesOf = (customers: readonly Customer[]) =>
  numbered(901, [...new Set(customers.map(({ customerTypeName }) => customerTypeName))])

/** Two delivery rounds in each district. */
export const roundsOf = ({ districts }: Company): Choice[] =>
  districts
    .filter(({ parentId }) => !parentId)
    .flatMap(({ id, domainDesc }) =>
      ['一', '二'].map((number, at) => ({
        value: `${id}${at + 1}`,
        text: `${domainDesc.replace('区', '')}${number}线`,
      })),
    )

export const roundOf = ({ customerID, domainID }: Customer) =>
  `${domainID.slice(0, 2)}${(Number(customerID) % 2) + 1}`
