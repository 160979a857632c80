/*
 * Runs the paged list against loaders that slice an array by page and size, or that settle on
 * demand, and checks which rows remain. Changing the array between calls stands for server data
 * that moves while the user scrolls.
 */
import { expect, test, vi } from 'vitest'
import type { Paging } from '@/domain/paging'
import { usePagedList } from './pagedList'

test('the answer to an older search never replaces newer rows', async () => {
  const answers: ((rows: string[]) => void)[] = []
  const list = usePagedList(() => new Promise<string[]>((resolve) => answers.push(resolve)))
  const newer = list.reload()
  // Creating the list sent request 0 by itself; `reload` sent request 1 and raised the run, so
  // answer 0 no longer counts.
  answers[1]!(['new'])
  await newer
  answers[0]!(['old'])
  await new Promise((resolve) => setTimeout(resolve))
  expect(list.rows).toEqual(['new'])
})

test('a retry that is tapped twice asks once', async () => {
  const load = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue(['row'])
  const list = usePagedList<string>(load, { start: 'manual' })
  await list.reload()
  await Promise.all([list.more(), list.more()])
  expect(list.rows).toEqual(['row'])
})

test('rows that are brought up to date stay, and the next page follows them', async () => {
  const all = [1, 2, 3, 4, 5, 6]
  const load = vi.fn(async ({ page, size }: Paging) => all.slice((page - 1) * size, page * size))
  const list = usePagedList(load, { size: 2, start: 'manual' })
  await list.reload()
  await list.more()
  all[3] = 40
  // Two pages are read, so this asks for page 1 with size 4; `more` then goes on with page 3 at
  // size 2.
  await list.renew()
  expect(list.rows).toEqual([1, 2, 3, 40])
  await list.more()
  expect(list.rows).toEqual([1, 2, 3, 40, 5, 6])
})

test.each([
  { newer: 0, why: 'equal rows are as many as the server has' },
  { newer: 1, why: 'a row that is pushed on to the next page is listed once' },
  { newer: 3, why: 'and so is a whole page of them' },
])('$why', async ({ newer }) => {
  const all = ['￥5', '￥8', '￥7', '￥7', '￥7', '￥9', '￥5', '￥8', '￥5']
  const load = async ({ page, size }: Paging) => all.slice((page - 1) * size, page * size)
  const list = usePagedList(load, { size: 2, start: 'manual' })
  await list.reload()
  await list.more()
  all.unshift(...['new 1', 'new 2', 'new 3'].slice(0, newer))
  // With nothing added, page 3 is ￥7, ￥9. Its ￥7 equals the last row read, so the page seems read
  // before, and the list is fetched again as one page of six.
  while (list.state === 'more') await list.more()
  expect(list.rows).toEqual(all)
})

test('a row with an id is known again when it has changed', async () => {
  const all = [3, 2, 1].map((id) => ({ id, amt: 1 }))
  const load = async ({ page, size }: Paging) => all.slice((page - 1) * size, page * size)
  const list = usePagedList(load, { size: 2, start: 'manual', id: 'id' })
  await list.reload()
  // Page 2 now holds 2 and 1. Row 2 has a new amount, so only its id shows that it is listed
  // already.
  all.splice(0, 2, { id: 4, amt: 1 }, { id: 3, amt: 1 }, { id: 2, amt: 5 })
  await list.more()
  expect(list.rows.map(({ id }) => id)).toEqual([3, 2, 1])
})
