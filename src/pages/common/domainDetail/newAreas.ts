import type { NewAreas } from '@/api/customers'
import type { Choice } from '@/domain/choice'

export const MOST = 10

/** A name as it is typed, and what is wrong with it. */
export interface TypedName {
  name: string
  error: string
}

/** The small areas, each checked against those before it. Marks the first that can't stay and tells why. */
export function findFault(small: TypedName[]): string | undefined {
  for (const [at, row] of small.entries()) {
    if (!row.name) row.error = '请输入小片区'
    else if (small.slice(0, at).some(({ name }) => name === row.name)) row.error = '片区名称重复，请更改'
    else continue
    return row.error
  }
}

/** What is sent for a new big area, or for a known one, and its small areas. */
export const toNewAreas = (big: string | Choice, small: readonly TypedName[]): NewAreas => ({
  parent:
    typeof big === 'string'
      ? { domainLevel: 1, domainDesc: big }
      : { domainLevel: 1, domainDesc: big.text, id: big.value },
  ...(small.length && { child: small.map(({ name }) => ({ domainLevel: 2, domainDesc: name })) }),
})
