import { expect, test } from 'vitest'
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
