import type { Prospect } from '@/api/prospects'
import type { Choice } from '@/domain/choice'
import { nameComplaint } from '@/domain/recordName'
import type { Complaint } from '@/use/complaint'
import type { Photo } from '@/use/previewPhotos'

/** A prospect as it is filled in, with what else is known of it. */
export type ProspectForm = Partial<Omit<Prospect, 'image'>> & { image?: Photo; newLocation?: string }

export const STATUSES: readonly Choice[] = [
  { value: '0', text: '意向客户' },
  { value: '1', text: '新开发客户' },
]

export const NEW_PROSPECT: ProspectForm = { customerStatus: '0' }

/** What is wrong with it, if anything. */
export function complaintOf({ customerName, classifyID, domainID }: ProspectForm): Complaint | undefined {
  const complaint = nameComplaint(customerName, '客户')
  if (complaint) return ['customerName', complaint]
  if (!classifyID) return ['classifyID', '请选择客户类别']
  if (!domainID) return ['domainID', '请选择所属片区']
}

/** A new prospect is sent without the fields that are empty. */
export const filledIn = (prospect: object) =>
  Object.fromEntries(Object.entries(prospect).filter(([, value]) => value !== ''))
