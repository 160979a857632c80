import { reactive, ref } from 'vue'
import type { Branch } from '@/domain/choice'
import type { Paging } from '@/domain/paging'
import { useLoaded } from './loaded'
import { usePagedList, type PagedList } from './pagedList'

export type FileList<R> = ReturnType<typeof useFileList<R>>

/** What was searched for, and where in the tree. */
export interface FileQuery {
  keyWords: string
  /** A record of the upper level; empty while nothing was chosen. */
  first: string
  second: string
}

interface Sources<R> {
  load(query: FileQuery, paging: Paging): Promise<R[]>
  /** The tree, with the numbers of what the search and the filters leave. */
  count(query: FileQuery): Promise<Branch[]>
  /** "manual": nothing is asked before the first `reload`. */
  start?: 'auto' | 'manual'
}

/** The records of a kind, searched by name and filed in a tree of two levels. `FileListPage` shows them. */
export function useFileList<R>({ load, count, start = 'auto' }: Sources<R>) {
  const choice = ref({ firstValue: '', firstType: '', secondType: '', secondValue: '' })
  const keyWords = ref('')
  const query = (): FileQuery => ({
    keyWords: keyWords.value,
    first: choice.value.firstValue,
    second: choice.value.secondValue,
  })

  const rows: PagedList<R> = usePagedList<R>((paging) => load(query(), paging), { start })
  const tree = useLoaded<Branch[]>(() => count(query()), [], { start })

  return reactive({
    rows,
    tree,
    choice,
    /** Who goes to another branch sees other rows, and the same tree. */
    choose(chosen: typeof choice.value) {
      choice.value = chosen
      void rows.reload()
    },
    search(text: string) {
      keyWords.value = text
      void rows.reload()
      void tree.reload()
    },
    /** After a change of the filters. */
    reload() {
      void rows.reload()
      void tree.reload()
    },
  })
}
