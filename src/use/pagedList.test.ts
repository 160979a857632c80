import { expect, test, vi } from 'vitest'
import type { Paging } from '@/domain/paging'
import { usePagedList } from './pagedList'

test('the answer to an older search never replaces newer rows', async () => {
  const answers: ((rows: string[]) => void)[] = []
  const list = usePagedList(() => new Promise<string[]>((resolve) => answers.push(resolve)))
  const newer = list.reload()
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
  await list.renew()
  expect(list.rows).toEqual([1, 2, 3, 40])
  await list.more()
  expect(list.rows).toEqual([1, 2, 3, 40, 5, 6])
})

test('a row that a newer one pushed to the next page is listed once', async () => {
  const all = [3, 2, 1].map((id) => ({ id }))
  const load = async ({ page, size }: Paging) => all.slice((page - 1) * size, page * size)
  const list = usePagedList(load, { size: 2, start: 'manual', id: 'id' })
  await list.reload()
  all.unshift({ id: 4 })
  await list.more()
  expect(list.rows).toEqual([{ id: 3 }, { id: 2 }, { id: 1 }])
})
