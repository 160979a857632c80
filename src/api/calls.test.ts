import { expect, test, vi } from 'vitest'
import { ask } from '@/common/request'
import { askString } from './calls'

vi.mock('@/common/request')

test.each([
  ['厦门市', '厦门市'],
  [1024, '1024'],
  // So the request client tells that there is none.
  [[], ''],
])('%j is the text "%s"', async (data, text) => {
  vi.mocked(ask).mockResolvedValue(data)
  expect(await askString('/a')).toBe(text)
})
