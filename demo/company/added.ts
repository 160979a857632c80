import type { Company } from '../company.ts'
import { customerTypes } from './groups.ts'

/** A goods brand. Balances are kept for each with "Y"; the others count together as one. */
export interface Brand {
  value: string
  text: string
  isUseThisBrand: 'Y' | 'N'
}

const brandsOf = ({ goods }: Company): Brand[] =>
  [...new Set(goods.map(({ brandName }) => brandName))].map((text, at) => ({
    value: String(1001 + at),
    text,
    isUseThisBrand: at % 9 ? 'N' : 'Y',
  }))

const files = new WeakMap<Company, { brands: Brand[]; customerTypes: { value: string; text: string }[] }>()

/** The files that users add to, as they stand. */
export function filesOf(company: Company) {
  let file = files.get(company)
  if (!file) files.set(company, (file = { brands: brandsOf(company), customerTypes: customerTypes(company) }))
  return file
}
