/*
 * Checks that the way a transfer is saved waits for the user's rights and follows them, also when
 * reading them fails at first.
 */
import { expect, test, vi } from 'vitest'
import { listButtonRights, type ButtonRight } from '@/api/menus'
import { writeStored } from '@/platform/storage'
import { openOverlay } from '@/runtime/overlay'
import { askRights } from '@/use/rights'
import { chooseWay } from './saving'

vi.mock('@/api/menus')
vi.mock('@/runtime/overlay')

const POST: ButtonRight = { buttonID: '6', buttonDesc: '提交审核', isEnabled: 'Y' }
/**
 * The delay makes sure that an answer given before the rights arrive would be noticed.
 */
const late = (rights: ButtonRight[]) => () =>
  new Promise<ButtonRight[]>((resolve) => setTimeout(resolve, 5, rights))
const lost = async () => Promise.reject(new Error('Lost'))

test.each([
  ['come late', [late([POST])], 'B'],
  ['come late, and there are none', [late([])], 'A'],
  ['are asked for again after a failure', [lost, late([POST])], 'B'],
  ["can't be read: nothing is saved", [lost, lost], undefined],
])('a transfer is saved by the rights of its user, which %s', async (_, answers, way) => {
  writeStored('power', { enterpriseVersion: 102 })
  // The sheet would always answer with posting, so an "A" proves that the user wasn't asked.
  vi.mocked(openOverlay).mockResolvedValue('直接记账')
  // Each answer serves one call, in order, so the third case gets its "B" from a second reading.
  for (const answer of answers) vi.mocked(listButtonRights).mockImplementationOnce(answer)
  expect(await chooseWay(askRights(18))).toBe(way)
})
