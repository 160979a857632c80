import type { Paging } from '@/domain/paging'
import { isSameId } from '@/domain/values'

/**
 * An edited record as it stands now, so that its save takes nothing back that others have changed since the form was opened.
 * One that is gone, of which there is no more than the id, stays as it was opened: the server answers the save.
 */
export async function readAgain<R extends object>(opened: R, read: Promise<R | undefined>): Promise<R> {
  const now = await read
  return now && Object.keys(now).length > 1 ? now : opened
}

const SIZE = 20
/** A record that only a list holds. It may have another name by now: then the whole list is gone through. */
export async function findListed<R extends { id: string }>(
  list: (query: { keyWords: string }, paging: Paging) => Promise<R[]>,
  id: string,
  name: string,
): Promise<R | undefined> {
  for (const keyWords of [name, '']) {
    let rows: R[] = []
    for (let page = 1; page === 1 || rows.length === SIZE; page++) {
      rows = await list({ keyWords }, { page, size: SIZE })
      const found = rows.find((row) => isSameId(row.id, id))
      if (found) return found
    }
  }
}
