/*
 * Checks that moves are sent singly and in order, and that a refusal empties the queue until the
 * renewal is through.
 */
import { expect, test, vi } from 'vitest'
import { queueMoves } from './moves'

test('quick moves arrive one after another, and none after a refused one', async () => {
  const answers: { resolve(): void; reject(): void }[] = []
  const send = vi.fn((_: string) => new Promise<void>((resolve, reject) => answers.push({ resolve, reject })))
  let isRenewed = () => {}
  const renew = vi.fn(() => new Promise<void>((resolve) => (isRenewed = resolve)))
  const moves = queueMoves(send, renew)
  // A timer runs after the pending promise callbacks, so the queue has moved on by then.
  const settled = () => new Promise((resolve) => setTimeout(resolve))
  const sent = () => send.mock.calls.map(([move]) => move).join('')

  for (const move of 'abc') moves.add(move)
  await settled()
  expect(sent()).toBe('a')
  answers[0]!.resolve()
  await settled()
  answers[1]!.reject()
  await moves.done()
  moves.add('d')
  await moves.done()
  // `c` waited behind the refused `b`, and `d` came during the renewal: neither is sent.
  expect(sent()).toBe('ab')
  expect(renew).toHaveBeenCalledOnce()

  isRenewed()
  await settled()
  moves.add('e')
  await settled()
  expect(sent()).toBe('abe')
})
