import { fetchUserFile, type UserFile } from '@/api/staff'
import type { Choice } from '@/domain/choice'
import { namesOf } from '@/domain/values'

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

/** The file of a user, as his card and the form have it. */
export async function loadUser(userID: string): Promise<UserFile> {
  const file = await fetchUserFile(userID)
  return { ...file, userID, ...(file.domainID && { domainIDStr: namesOf(areasIn(file), '') }) }
}
