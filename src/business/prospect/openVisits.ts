import { quotedIds } from '@/domain/quotedIds'
import { navigateTo } from '@/runtime/navigation'

/** The records of the visits to one prospect. */
export async function openVisits({ id }: { id: string }) {
  const visits = await navigateTo('/pages/intention/intentionVisitDetail')
  visits.emit('defaultParams', { customerID: quotedIds([id]) })
}
