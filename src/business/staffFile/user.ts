import type { UserFile } from '@/api/staff'
import type { Choice } from '@/domain/choice'

export const ACCOUNT_TYPES = [
  { value: 'A', text: '电脑端账号' },
  { value: 'B', text: '手机端账号' },
  { value: 'C', text: '微信端账号' },
]

/** The areas of a user, which his file holds as JSON. */
export function areasIn({ domainID }: Pick<UserFile, 'domainID'>): Choice[] {
  try {
    const areas: unknown = JSON.parse(domainID || '[]')
    return Array.isArray(areas) ? areas : []
  } catch {
    return []
  }
}
