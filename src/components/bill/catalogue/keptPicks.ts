import type { PickedGoods } from '@/domain/bill/entries'
import type { PlanLine } from '@/domain/bill/plans'
import { getNowFormatDate } from '@/domain/dates'
import { readStored, removeStored } from '@/platform/storage'
import { writeDraft } from '@/store/drafts'

const KEY = 'pickedGoods'
/** A tap is answered first: hundreds of goods take a while to write. */
const PAUSE = 100

interface Picks {
  picks: readonly PickedGoods[]
  /** Promotion sets whose number was changed. */
  plans: readonly PlanLine[]
}
interface Kept extends Picks {
  /** What they are for. */
  list: string
  day: string
}

let timer: ReturnType<typeof setTimeout> | undefined

/** They were handed over or given up, or the bill that they were for has ended. */
export function endPicks() {
  clearTimeout(timer)
  timer = undefined
  removeStored(KEY)
}

/** What is picked in the open list, for as long as the phone may end the app under it. The same list finds it again that day. */
export function keptPicks(list: string) {
  const today = () => getNowFormatDate(new Date())
  const stored = readStored<Kept>(KEY)
  const found = stored?.list === list && stored.day === today() ? stored : undefined
  if (stored && !found) endPicks()

  return {
    found,
    keep(read: () => Picks) {
      timer ??= setTimeout(() => {
        timer = undefined
        writeDraft(KEY, { list, day: today(), ...read() }, 'untilLogout')
      }, PAUSE)
    },
  }
}
