/*
 * Posts messages to the window and checks which of them reach onMessage. A plain object can stand
 * for the frame's window, since the listener compares it only by identity.
 */
import { expect, test, vi } from 'vitest'
import { openHostedPage } from './hostedPage'

test('only the page itself is heard, only from its own origin, and only while it is open', () => {
  // There are no frames in this DOM.
  vi.spyOn(document.body, 'append').mockReturnValue()
  const shown = {} as Window
  vi.spyOn(HTMLIFrameElement.prototype, 'contentWindow', 'get').mockReturnValue(shown)
  const onMessage = vi.fn()
  const page = openHostedPage({ url: `${location.origin}/erpReport/`, onMessage })
  const post = (data: string, source: Window, origin = location.origin) =>
    window.dispatchEvent(new MessageEvent('message', { data, source, origin }))

  post('from another frame', window)
  post('after it went elsewhere', shown, 'https://example.com')
  // Here source, origin and time are all right; each of the other messages is wrong in just one of
  // them.
  post('wanted', shown)
  page.close()
  post('too late', shown)
  expect(onMessage.mock.calls).toEqual([['wanted']])
})
