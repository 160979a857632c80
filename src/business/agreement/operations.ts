import type { AgreementRef } from '@/api/agreements'
import { mayDo } from '@/domain/bill/billMenu'
import type { Figure } from '@/domain/bill/units'
import { navigateTo, type Query } from '@/runtime/navigation'
import { usePage } from '@/runtime/page'
import { readPower } from '@/store/session'
import { renewPages } from '@/use/renewal'
import { getBtnPower } from '@/use/rights'

const WORDS: Partial<Record<number, readonly string[]>> = {
  0: ['作废', '审核', '复制'],
  1: ['回访', '终止', '终止并复制'],
  4: ['回访', '复制'],
  6: ['回访', '终止', '终止并复制'],
}
/** What the state of an agreement lets its page do. */
export const wordsFor = (checkState: number): readonly string[] => WORDS[checkState] ?? ['复制']

/** Those of the words that the user may use in the menu that he came from. */
export async function allowed(words: readonly string[]) {
  const context = { rights: await getBtnPower(1), power: readPower() }
  return words.filter((word) => mayDo(word, context))
}

/**
 * The pages of an agreement lie over each other, and what is done on the upper one may end those below: `closePage`
 * says how many.
 */
export function useChain() {
  const { query, channel } = usePage()
  const back = Number(query.closePage) || 1
  return {
    back,
    /** For a page that is opened from here. */
    next: { closePage: back + 1 },
    /** Who opened the page hears of a change, and the list below it, too. */
    tell(event = 'updateBorrow') {
      channel.emit(event)
      if (back > 1) renewPages()
    },
  }
}

/** Opens a new revisit, or with its `id` one that was made. */
export async function openRevisit(
  agreement: AgreementRef & { huiFangIsMust?: Figure },
  query: Query = {},
  { changed = () => {}, ...more }: { changed?(): void; checkState?: number } = {},
) {
  const { customerID, customerName, headline, typeName, agreementNumber, id, huiFangIsMust } = agreement
  const page = await navigateTo('/pages/functions/contract/accessDetail', query, { updateBorrow: changed })
  page.emit('defaultParams', {
    ...{ customerID, customerName, headline, typeName, agreementNumber, id, huiFangIsMust },
    ...more,
  })
}
