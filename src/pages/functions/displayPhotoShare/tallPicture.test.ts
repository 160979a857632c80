/*
 * Checks the layout arithmetic on a 375-pixel screen, where one 750th is half a pixel: 20 becomes
 * 10 and 460 becomes 230.
 */
import { expect, test } from 'vitest'
import { layOut } from './tallPicture'

test('photos of any size stand under each other at one width', () => {
  const photos = [
    { width: 1000, height: 500 },
    { width: 300, height: 300 },
  ]
  expect(layOut(photos.slice(0, 1), 375)).toEqual({
    width: 230,
    height: 123,
    places: [{ x: 10, y: 10, width: 210, height: 105 }],
  })
  expect(layOut(photos, 375)).toMatchObject({ height: 123 + 218, places: [{}, { y: 123, height: 210 }] })
})
