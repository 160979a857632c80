/*
 * Mounts the page with menu calls that fail at first, then retries and chooses a menu by tapping
 * buttons found by their text.
 */
import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { listMenuRights, listShortcuts } from '@/api/menus'
import { makeChannel } from '@/runtime/channel'
import { pageKey } from '@/runtime/page'
import { OpenPage } from '@/runtime/stack'
import CommonFunction from './page.vue'

vi.mock('@/api/menus')
vi.mock('@/store/session', () => ({
  getPower: async () => ({}),
  readPower: () => ({}),
  readUser: () => ({}),
}))

test('menus can be chosen once the questions that failed at first are asked again', async () => {
  const menus = [{ menuID: 6, menuDesc: '商品档案', menuURL: 'goods', isSelected: 'Y', parentMenuID: 1 }]
  vi.mocked(listMenuRights)
    .mockRejectedValueOnce(new Error('no network'))
    .mockResolvedValue(menus as never)
  // Fails once more than the menu rights do: after the retry the menus are there but the shortcuts
  // are not, so the first tap on a menu can't choose it yet.
  vi.mocked(listShortcuts)
    .mockRejectedValueOnce(new Error('no network'))
    .mockRejectedValueOnce(new Error('no network'))
    .mockResolvedValue([])
  const page = new OpenPage({ route: 'pages/home/commonFunction' }, {}, CommonFunction, makeChannel().page)
  const root = document.createElement('div')
  createApp(CommonFunction).provide(pageKey, page).mount(root)
  // Until the button is rendered, find gives undefined and the click throws, which makes waitFor
  // try again.
  const tap = (text: string) =>
    vi.waitFor(() =>
      [...root.querySelectorAll('button')].find((each) => each.textContent!.includes(text))!.click(),
    )
  page.run('show')
  await tap('重试')
  await tap('商品档案')
  // That tap has asked again.
  await new Promise((answered) => setTimeout(answered))
  await tap('商品档案')
  // The shortcuts came back empty, so this menu is the first one chosen.
  await vi.waitFor(() => expect(root.querySelector('.place')?.textContent).toBe('1'))
})
