/*
 * Checks that loading a further page doesn't wipe out the sums that the first one brought.
 */
import { expect, test } from 'vitest'
import type { Summed } from '@/api/handIn'
import { useSummedList } from './summedList'

test('a further page without sums leaves those that are there', async () => {
  const sum = { handPaySum: 500 }
  const { list, answer, restart } = useSummedList<Summed<{ id: string }, typeof sum>>(
    async ({ page, size }) => ({
      list: Array.from({ length: size }, (_, at) => ({ id: `${page} ${at}` })),
      ...(page === 1 && { sum }),
    }),
    'id',
  )
  await restart()
  await list.more()
  // Two pages of 15 make 30 rows; page 2 came without a sum, so that of page 1 was carried over.
  expect([list.rows.length, answer.value?.sum]).toEqual([30, sum])
})
