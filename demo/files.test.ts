/*
 * Three uploads of 10 bytes do not fit into 25, so the first has to go, while the built-in seal
 * stays.
 */
import { expect, test } from 'vitest'
import { Files } from './company/files.ts'

test('new uploads take the room of the oldest ones, never of the own pictures', () => {
  const files = new Files(25)
  const send = () => files.save({ type: 'image/png', content: new Uint8Array(10) })!
  const paths = [send(), send(), send()]
  expect(paths.map((path) => !!files.get(path))).toEqual([false, true, true])
  expect(files.get(files.named('seal')[0]!)).toBeDefined()
})
