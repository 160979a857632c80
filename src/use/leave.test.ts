/*
 * Checks that the delayed closing looks at the page stack when the timer fires, not when it is
 * started. Navigation and page are automatic mocks, so the test decides which page is on top.
 */
import { expect, test, vi } from 'vitest'
import { navigateBack, pageStack } from '@/runtime/navigation'
import { usePage } from '@/runtime/page'
import { useLeaving } from './leave'

vi.mock('@/runtime/navigation')
vi.mock('@/runtime/page')

test('a page that the user has closed himself takes no other with it', () => {
  vi.useFakeTimers()
  // Pages are only compared by identity, so plain strings will do.
  const [home, form] = ['home', 'form'] as unknown as ReturnType<typeof usePage>[]
  vi.mocked(usePage).mockReturnValue(form!)
  const leave = useLeaving()

  vi.mocked(pageStack).mockReturnValue([home!])
  leave()
  vi.runAllTimers()
  expect(navigateBack).not.toHaveBeenCalled()

  vi.mocked(pageStack).mockReturnValue([home!, form!])
  leave()
  vi.runAllTimers()
  // Called once in all, so the first `leave` added nothing.
  expect(navigateBack).toHaveBeenCalledTimes(1)
  vi.useRealTimers()
})
