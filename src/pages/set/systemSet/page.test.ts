/*
 * Mounts the settings page with server and toasts mocked, and takes a switch through a late
 * answer, a failed save and a good one. The test settles the first two promises by hand, so it can
 * look at the page while a request is open.
 */
import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { readMobileSetting, saveMobileSetting, type MobileSetting } from '@/api/userSettings'
import { toast } from '@/platform/feedback'
import { makeChannel } from '@/runtime/channel'
import { pageKey } from '@/runtime/page'
import { OpenPage } from '@/runtime/stack'
import SystemSet from './page.vue'

vi.mock('@/api/userSettings')
vi.mock('@/platform/feedback')

test('the switch waits for the settings, saves them whole, and goes back when the save fails', async () => {
  let answer!: (setting: MobileSetting) => void
  vi.mocked(readMobileSetting).mockReturnValue(new Promise((resolve) => (answer = resolve)))
  const root = document.createElement('div')
  const page = new OpenPage({ route: 'pages/set/systemSet' }, {}, SystemSet, makeChannel().page)
  createApp(SystemSet).provide(pageKey, page).mount(root)
  const control = root.querySelector<HTMLElement>('[role=switch]')!
  const isOn = (state: boolean) =>
    vi.waitFor(() => expect(control.getAttribute('aria-checked')).toBe(String(state)))

  // Nothing has been read yet, so a tap must not send an incomplete setting.
  control.click()
  expect(saveMobileSetting).not.toHaveBeenCalled()

  // The other two fields are there to be found unchanged in what is saved.
  answer({ isShowItemPic: 'N', isPrintPreview: 'A', pageSize: 20 })
  await isOn(false)
  let refuse!: () => void
  vi.mocked(saveMobileSetting).mockReturnValueOnce(new Promise((_, reject) => (refuse = reject)))
  control.click()
  expect(saveMobileSetting).toHaveBeenCalledWith({ isShowItemPic: 'Y', isPrintPreview: 'A', pageSize: 20 })
  // The switch turns before the save is answered; only the refusal turns it back.
  await isOn(true)
  refuse()
  await isOn(false)
  // No toast so far, so the one awaited below belongs to the second save.
  expect(toast).not.toHaveBeenCalled()

  vi.mocked(saveMobileSetting).mockResolvedValueOnce([])
  control.click()
  await vi.waitFor(() => expect(toast).toHaveBeenCalledWith('保存成功'))
  await isOn(true)
})
