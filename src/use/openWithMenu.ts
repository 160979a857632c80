import { mayDo, type Switch } from '@/domain/bill/billMenu'
import { showLoading } from '@/platform/feedback'
import { navigateTo, type Query } from '@/runtime/navigation'
import { markPlace } from '@/runtime/stack'
import { readPower } from '@/store/session'
import { getBtnPower } from './rights'

interface Options {
  query: Query
  /** What the state of the bill allows. */
  words: readonly string[]
  /** Settings of older editions that take words away. */
  switches?: readonly Switch[]
  /** The bill is no longer what the opener shows. */
  changed?(): void
}

let isOpening = false

/** Opens a bill on a page that can do what it is told: those of the words that its user may use. */
export async function openWithMenu(
  route: string,
  { query, words, switches = ['isAllowRed'], changed = () => {} }: Options,
) {
  // The rights take a moment: a second tap opens nothing, and who has gone on is not followed.
  if (isOpening) return
  isOpening = true
  const isStillHere = markPlace()
  const closeLoading = showLoading()
  try {
    // Without his rights nothing opens: the user has read why, and can tap again.
    const rights = await getBtnPower(1).catch(() => undefined)
    if (!rights || !isStillHere()) return
    const page = await navigateTo(route, query, { updateBorrow: changed })
    const operationMenu = words.filter((word) => mayDo(word, { rights, power: readPower() }, switches))
    page.emit('defaultParams', words.length ? { operationMenu } : {})
  } finally {
    isOpening = false
    closeLoading()
  }
}
