import { quotedIds } from '@/domain/quotedIds'
import { navigateTo, type Query } from '@/runtime/navigation'

/** The records of the visits to one prospect or, as `source` says, to a customer. */
export async function openVisits({ id }: { id: string }, source?: Query) {
  const visits = await navigateTo('/pages/intention/intentionVisitDetail', source)
  visits.emit('defaultParams', { customerID: quotedIds([id]) })
}
