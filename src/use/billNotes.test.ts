/*
 * Taps the picture operation three times on one `useBillNotes`, whose list of kept pictures lasts
 * from tap to tap, while the first two uploads fail.
 */
import { expect, test, vi } from 'vitest'
import { addPictures } from '@/api/bills'
import { openOverlay } from '@/runtime/overlay'
import { useBillNotes } from './billNotes'
import { choosePhotos } from './photos'

/**
 * `vi.mock` is moved above the imports, so its factory can only use a variable that is hoisted
 * too.
 */
const uploadAll = vi.hoisted(() => vi.fn())
vi.mock('./upload', () => ({ useUploads: () => ({ uploadAll }) }))
vi.mock('./photos')
vi.mock('@/api/bills')
vi.mock('@/runtime/overlay')

test('pictures that could not be stored go again with others, nine in all', async () => {
  vi.mocked(openOverlay).mockImplementation(async (_, { pictures }: any) => pictures)
  vi.mocked(choosePhotos).mockImplementation(async ({ count }) =>
    Array.from({ length: Math.min(count, 5) }, () => ({ name: '', url: '', blob: new Blob() })),
  )
  uploadAll.mockRejectedValueOnce(new Error()).mockRejectedValueOnce(new Error())
  uploadAll.mockImplementation(async (pictures: unknown[]) => pictures.map(String))
  const { run } = useBillNotes(() => ({ billNo: '1', billType: 'XSD' })).追加附件!
  for (let taps = 0; taps < 3; taps++) await run({})
  // The first tap picks 5, the second has room for 4 more and sends 9, and the third has no room
  // and sends the same 9 without choosing.
  expect(uploadAll.mock.calls.map(([pictures]) => pictures.length)).toEqual([5, 9, 9])
  expect(addPictures).toHaveBeenCalledOnce()
})
