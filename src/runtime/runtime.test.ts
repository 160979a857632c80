/*
 * Drives the page stack through navigation calls and key presses, with PageStack mounted in the
 * document, and reads the outcome from the open pages and from `log`, where the probe pages write
 * what happens to them. The stack and the overlays are module state and outlast a test, so each
 * one begins with a new app and a relaunch to `home`. Page code arrives a few milliseconds late,
 * which lets a test act while a page is still on its way.
 */
import { createApp, defineComponent, h, nextTick, ref, type App, type Component } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { emitAppEvent, onAppEvent } from './appEvents'
import { followKeys } from './keys'
import {
  navigateTo,
  pageStack,
  pressBack,
  redirectTo,
  reLaunch,
  setUpNavigation,
  switchTab,
  type Load,
} from './navigation'
import { fetchOverlay, openOverlay, overlays } from './overlay'
import { onBackPress, onHide, onShow, onUnload, useModal, usePage, usePopup } from './page'
import PageStack from './PageStack.vue'
import { markPlace } from './stack'

followKeys()

let log: string[]
let app: App

/** A page that writes down what happens to it. */
const probe = (more?: () => void): Component =>
  defineComponent(() => {
    const page = usePage()
    const name = page.route + (page.query.n ?? '')
    onShow(() => log.push(`show ${name}`))
    onHide(() => log.push(`hide ${name}`))
    // `end` means that the root noted during setup has left livePages too; `unload` means that it
    // is still there.
    onUnload((isSessionOver) => log.push(`${isSessionOver ? 'end' : 'unload'} ${name}`))
    // Runs inside setup, because usePage and the hooks inject the page and can't be called later.
    more?.()
    return () => h('p', name)
  })

const popup = ref(false)
const isGuarded = ref(false)
const pages: Record<string, Component> = {
  home: probe(),
  work: probe(),
  detail: probe(() => {
    const { channel } = usePage()
    channel.on('defaultParams', (value) => {
      log.push(`heard ${value}`)
      channel.emit('answer', value)
    })
    onAppEvent('updateSign', () => log.push('updated'))
  }),
  form: probe(() => {
    usePopup(
      () => popup.value,
      () => (popup.value = false),
    )
    onBackPress(() => isGuarded.value)
  }),
}
// Pages load late, as over a network.
const loaders: Record<string, Load> = Object.fromEntries(
  Object.entries(pages).map(([route, page]) => [
    route,
    () => new Promise((resolve) => setTimeout(() => resolve({ default: page }), 5)),
  ]),
)
const onMissing = vi.fn()
const onFailure = vi.fn()

beforeEach(async () => {
  log = []
  popup.value = isGuarded.value = false
  onMissing.mockClear()
  setUpNavigation({
    routes: [
      { route: 'home', tab: 0 },
      { route: 'work', tab: 1 },
      { route: 'detail' },
      { route: 'form' },
      { route: 'later' },
    ],
    loaders,
    onMissing,
    onFailure,
  })
  document.body.innerHTML = '<div id="app"></div>'
  const lost = ({ retry }: { retry(): void }) => h('button', { onClick: retry })
  app = createApp(() => h(PageStack, { tabs: [] }, { lost }))
  app.mount('#app')
  await reLaunch('home')
  // Drops what the relaunch itself has logged, so that exact comparisons start with the first step
  // of the test.
  log = []
})
afterEach(() => app.unmount())

const top = () => pageStack().at(-1)!
const open = () => pageStack().map((page) => page.route + (page.query.n ?? ''))

test('one route stands on the stack twice, each with its own options', async () => {
  // The title holds an encoded `&` (%26): the options must be split before they are decoded, or
  // the title would end after its first character.
  await navigateTo('/detail?n=1&title=%E5%A4%A7%26%E5%B0%8F')
  await navigateTo('detail', { n: 2 })
  expect(open()).toEqual(['home', 'detail1', 'detail2'])
  expect(pageStack()[1]!.query.title).toBe('大&小')
  await top().close()
  // Closing waits for Vue to unmount the page before the hooks run, hence `unload detail2` before
  // `show detail1`. `home` stays silent, as it never comes to the top again.
  expect(log).toEqual([
    'hide home',
    'show detail1',
    'hide detail1',
    'show detail2',
    'unload detail2',
    'show detail1',
  ])
})

test('a page hears what its opener sent before it listened, and answers', async () => {
  const answers: unknown[] = []
  const channel = navigateTo('detail', {}, { answer: (value) => answers.push(value) })
  ;(await channel).emit('defaultParams', 7)
  await nextTick()
  expect(log).toContain('heard 7')
  expect(answers).toEqual([7])
  const closed = vi.fn()
  ;(await channel).onClose(closed)
  await top().close()
  expect(closed).toHaveBeenCalledOnce()
})

test('going back and opening a page in one tick keeps the order', async () => {
  await navigateTo('detail?n=1')
  // Not awaited on purpose. The close must have its turn first: with `detail2` already on top,
  // isOnTop would be false and `detail1` would stay.
  void top().close()
  await navigateTo('detail?n=2')
  expect(open()).toEqual(['home', 'detail2'])
})

test('a page closes itself only, and nothing once another one lies on top', async () => {
  await navigateTo('detail?n=1')
  await navigateTo('form')
  const form = top()
  // The second close has its turn when `form` is already gone. It finds `detail1` on top instead
  // of its own page and does nothing.
  await Promise.all([form.close(), form.close()])
  expect(open()).toEqual(['home', 'detail1'])

  // The user has gone back and on by the time of the answer.
  const detail = top()
  await detail.close()
  await navigateTo('detail?n=2')
  await detail.close()
  await redirectTo(detail, 'form')
  expect(open()).toEqual(['home', 'detail2'])
  await redirectTo(top(), 'form')
  expect(open()).toEqual(['home', 'form'])
})

test('while a page is on its way the one below takes no tap; who goes back stays where he is', async () => {
  await navigateTo('detail')
  const tapped = vi.fn()
  document.querySelector('p')!.addEventListener('click', tapped)
  const tap = () => document.querySelector('p')!.click()
  // Left pending, so that the first tap falls into the time in which the code of `form` loads.
  const next = navigateTo('form')
  tap()
  const isStillHere = markPlace()
  expect([tapped.mock.calls.length, isStillHere()]).toEqual([0, true])
  pressBack()
  await next
  tap()
  // The top page is the same as when the place was marked, yet isStillHere is false: the back key
  // has raised timesGivenUp, which markPlace compares as well.
  expect([tapped.mock.calls.length, isStillHere(), open()]).toEqual([1, false, ['home', 'detail']])
})

test('a page that takes the place of another can be given up, but not the one with which the app begins', async () => {
  await navigateTo('detail')
  const next = redirectTo(top(), 'form')
  pressBack()
  await next
  expect(open()).toEqual(['home', 'detail'])

  await reLaunch('form')
  const home = switchTab('home')
  // False means that the key had nothing to end here; the switch goes on and `home` opens all the
  // same.
  expect(pressBack()).toBe(false)
  await home
  expect(open()).toEqual(['home'])
})

test('the second tap of a double one meets neither the box that the first has opened nor the page below', async () => {
  const box = defineComponent(() => {
    useModal(
      () => true,
      () => {},
    )
    return () => h('p')
  })
  // The promise settles only with an answer, which this box never gives, so awaiting it would
  // hang.
  void openOverlay(box, {})
  await nextTick()
  const shield = () => document.querySelector('section .shield')
  expect(shield()).toBeTruthy()
  // passDoubleTap lifts the shield after 300 ms, so this has to poll in real time.
  await vi.waitFor(() => expect(shield()).toBeNull())
})

test('a double tap opens one box over the page', () => {
  const box = () => h('p')
  // Each round makes a new props object, so sameness rests on the JSON text: the second `加载?`
  // equals the first and is turned away, while `退出?` differs. That leaves two of three.
  for (const text of ['加载?', '加载?', '退出?']) void openOverlay(box, { text })
  expect(overlays).toHaveLength(2)
})

test('a box that is out of reach is told and forgotten: the next tap tries again', async () => {
  const load = vi
    .fn()
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValue({ default: () => h('p') })
  expect(await fetchOverlay(load, {})).toBeUndefined()
  expect(onFailure).toHaveBeenCalledOnce()
  void fetchOverlay(load, {})
  // Waits for the overlay and not for the promise, which stays open until the box answers.
  await vi.waitFor(() => expect(overlays).toHaveLength(1))
})

test('the back key asks the popup, then the page, then the stack, then leaves', async () => {
  await navigateTo('form')
  popup.value = isGuarded.value = true
  // usePopup registers the popup in a watcher that runs with the next flush; a key pressed before
  // that would miss it. The guard needs no tick, as it is read at the press.
  await nextTick()
  expect(pressBack()).toBe(true)
  expect(popup.value).toBe(false)
  // Lets the watcher take the closed popup off the page, so that the second press reaches the
  // guard.
  await nextTick()
  expect(pressBack()).toBe(true)
  expect(open()).toEqual(['home', 'form'])
  isGuarded.value = false
  expect(pressBack()).toBe(true)
  await vi.waitFor(() => expect(open()).toEqual(['home']))
  expect(pressBack()).toBe(false)
})

test('tab pages are made once, show at every return and end with a relaunch', async () => {
  await switchTab('work')
  await navigateTo('detail')
  await switchTab('home')
  // Switching tabs closes what lay over the old one, but `home` lives on as a tab page, so this is
  // an `unload` and no `end`.
  expect(log).toContain('unload detail')
  await switchTab('work')
  expect(log.filter((line) => line === 'show work')).toHaveLength(2)
  expect(log).not.toContain('end work')
  await navigateTo('detail')
  await reLaunch('form')
  expect(open()).toEqual(['form'])
  expect(log).toEqual(expect.arrayContaining(['end home', 'end work', 'end detail']))
})

test('a page without code tells so and leaves the stack alone', async () => {
  // `later` is in the route table but has no loader, `nowhere` is in neither. Both are reported by
  // their route.
  await navigateTo('later')
  await redirectTo(top(), 'nowhere')
  expect(onMissing.mock.calls).toEqual([['later'], ['nowhere']])
  expect(open()).toEqual(['home'])
})

test('a page whose code is out of reach opens all the same, and is drawn after another try', async () => {
  // Only the first load fails; after that the spy falls back to the real loader, which the retry
  // gets.
  vi.spyOn(loaders, 'detail').mockRejectedValueOnce(new Error('offline'))
  const channel = await navigateTo('detail', { n: 1 })
  channel.emit('defaultParams', 7)
  // The page is on top, so `home` is hidden, but no `show detail1` follows: its handlers don't
  // exist until its component is set up.
  expect(log).toEqual(['hide home'])
  document.querySelector('button')!.click()
  await vi.waitFor(() => expect(log).toEqual(['hide home', 'heard 7', 'show detail1']))
})

test('a closed page no longer hears app-wide events', async () => {
  await navigateTo('detail')
  emitAppEvent('updateSign')
  // Asks for more pages than are open: Math.max(1, 2 - 5) is 1, so the root stays.
  await top().close(5)
  emitAppEvent('updateSign')
  expect(log.filter((line) => line === 'updated')).toHaveLength(1)
})
