import type { EditorOptions } from '@/components/bill/editor/editorState'
import type { Entry } from '@/domain/bill/entries'
import { entryFromLine, lineFromEntry } from '@/domain/bill/editor'
import type { BillLine } from '@/domain/bill/line'
import type { LineKind } from '@/domain/bill/lineKind'
import { fetchOverlay } from '@/runtime/overlay'

/** Opens the line editor on one goods; undefined when it was closed without "确定". */
export const editEntries = (options: EditorOptions) =>
  fetchOverlay<readonly Entry[]>(() => import('@/components/bill/editor/LineEditor.vue'), options)

/** Opens the line editor on a line of the cart. */
export async function editLine(
  line: BillLine,
  kind: LineKind,
  options: Omit<EditorOptions, 'goods' | 'entries' | 'kinds' | 'isSingle'>,
): Promise<BillLine | undefined> {
  const entries = [entryFromLine(line, kind)]
  const answer = await editEntries({ ...options, goods: line, entries, kinds: [kind], isSingle: true })
  return answer?.[0] && lineFromEntry(line, answer[0], kind)
}
