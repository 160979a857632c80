/*
 * Checks that button rights are asked in the menu through which a page was entered, and that a
 * refusal by the server is told apart from a lost answer. The menu rules run against the real page
 * stack and storage; only the menu API is mocked.
 */
import { createApp, defineComponent, h, nextTick } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { listButtonRights } from '@/api/menus'
import { ServerFailure } from '@/common/request'
import PageFrame from '@/components/PageFrame.vue'
import { toast, toastText } from '@/platform/feedback'
import { readStored, writeStored } from '@/platform/storage'
import { makeChannel } from '@/runtime/channel'
import { pageKey } from '@/runtime/page'
import { OpenPage, stack } from '@/runtime/stack'
import { askRights, getBtnPower, keepMenus, noteMenu, printTypeAfterSave, useRights } from './rights'

vi.mock('@/api/menus')

const pageOf = (route: string, tab?: number) =>
  new OpenPage({ route, tab }, {}, undefined, makeChannel().page)
// With this power `noteMenu` stores the menu; in an edition without menu rights it would remove
// it.
beforeEach(() => writeStored('power', { enterpriseVersion: 102 }))

test('each page works in the menu through which it was entered, and the tabs in none', () => {
  keepMenus()
  const [home, transfers, history] = [pageOf('home', 0), pageOf('transfers'), pageOf('history')]
  const menu = () => readStored<{ id: number }>('menuID')?.id
  noteMenu(6)
  stack.push(home)
  expect(menu()).toBeUndefined()
  noteMenu(21)
  stack.push(transfers)
  noteMenu(29)
  stack.push(history)
  expect(menu()).toBe(29)
  stack.pop()
  // Going back writes the menu remembered for `transfers`, over the 29 that `history` left.
  expect(menu()).toBe(21)
  // Another page takes its place.
  stack.splice(-1, 1, pageOf('edited'))
  // The new page has no menu of its own yet, so it takes over the stored 21.
  expect(menu()).toBe(21)
  stack.pop()
  expect(menu()).toBeUndefined()
})

test("rights that could not be read are asked for again, in the page's own menu", async () => {
  vi.mocked(listButtonRights).mockRejectedValueOnce(new Error('Lost'))
  vi.mocked(listButtonRights).mockResolvedValue([{ buttonID: 1, buttonDesc: '添加', isEnabled: 'Y' }])
  const root = document.createElement('div')
  const Page = defineComponent(() => {
    const rights = useRights()
    return () => h(PageFrame, () => (rights.value.includes('1') ? '添加' : '没有'))
  })
  // Must come before mounting: `askRights` reads the menu once, during setup.
  noteMenu(6)
  createApp(Page).provide(pageKey, pageOf('goods')).mount(root)
  await vi.waitFor(() => expect(root.textContent).toContain('权限加载失败'))
  // As if another function had been entered meanwhile; the retry must still ask for menu 6.
  noteMenu(29)
  ;[...root.querySelectorAll('button')].find(({ textContent }) => textContent === '点击重试')!.click()
  await vi.waitFor(() => expect(root.textContent).toContain('添加'))
  await nextTick()
  expect(root.textContent).not.toContain('权限加载失败')
  expect(listButtonRights).toHaveBeenLastCalledWith(6, '')
})

test('a server that refuses the rights bars no work, but a lost answer does', async () => {
  vi.mocked(listButtonRights).mockRejectedValue(new ServerFailure({ code: 1, data: null }))
  expect(await getBtnPower(1)).toEqual([])
  expect(await askRights(18).known()).toEqual([])
  vi.mocked(listButtonRights).mockRejectedValue(new Error('Lost'))
  await expect(getBtnPower(1)).rejects.toThrow('Lost')
  // `known` answers undefined in place of rejecting, so a waiting tap can tell "not known" from
  // the empty list, "no rights".
  expect(await askRights(18).known()).toBeUndefined()
})

test('whoever has saved a bill reads so, though nobody knows whether it may be printed', async () => {
  vi.mocked(listButtonRights).mockImplementation(async () => {
    // Stands for the request client's own message, which the later toast about the saved bill has
    // to replace.
    toast('系统错误，请稍后再试')
    throw new Error('Lost')
  })
  expect(await printTypeAfterSave(askRights(13), '9')).toBe('0')
  expect(toastText.value).toContain('单据已保存')
})
