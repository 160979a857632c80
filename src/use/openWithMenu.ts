import { mayDo, type Switch } from '@/domain/bill/billMenu'
import { navigateTo, type Query } from '@/runtime/navigation'
import { bring } from '@/runtime/waiting'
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

/** Opens a bill on a page that can do what it is told: those of the words that its user may use. */
export async function openWithMenu(
  route: string,
  { query, words, switches = ['isAllowRed'], changed = () => {} }: Options,
) {
  const rights = await bring(getBtnPower(1))
  if (!rights) return
  const page = await navigateTo(route, query, { updateBorrow: changed })
  const operationMenu = words.filter((word) => mayDo(word, { rights, power: readPower() }, switches))
  page.emit('defaultParams', words.length ? { operationMenu } : {})
}
