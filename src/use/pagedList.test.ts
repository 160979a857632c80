import { expect, test, vi } from 'vitest'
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
