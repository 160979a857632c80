/*
 * Sets up what the app reacts to while it runs: keyboard, permission prompts, menus, logins, and
 * being hidden or shown. Hiding stores the time, and showing reads it to choose between a restart
 * and simply becoming visible again. A login leads, after a delay, to the version check, which
 * decides about the dot on a tab.
 */
import { watch } from 'vue'
import { askForVersion } from '@/api/enterprise'
import { onAppHide, onAppShow, restartApp } from '@/platform/appLife'
import { appVersion, isNative } from '@/platform/device'
import {
  endAboveKeyboard,
  leaveFieldOnClick,
  leaveFieldWithKeyboard,
  showKeyboardBar,
} from '@/platform/keyboard'
import { explainPermissions } from '@/platform/permissions'
import { closeSplash } from '@/platform/splash'
import { flushAgain, readStored, removeStored, writeStored } from '@/platform/storage'
import { onAppEvent } from '@/runtime/appEvents'
import { fetchModalAhead } from '@/runtime/modal'
import { setAppVisible, topPage } from '@/runtime/stack'
import { clearTabDot, showTabDot } from '@/runtime/tabBar'
import { takeVisitBack } from '@/store/visit'
import { offerUpdate } from '@/use/appUpdate'
import { keepMenus } from '@/use/rights'

const HOUR = 3_600_000
const MY_TAB = 5

/** What lives as long as the app runs. */
export function launch() {
  setTimeout(closeSplash, 3000)
  // A time left by an earlier run would otherwise count as this run's absence when the app is next
  // shown.
  removeStored('hideTime')
  // The app may have been killed over a copied sale.
  takeVisitBack()
  explainPermissions(PERMISSION_TEXTS)
  endAboveKeyboard()
  leaveFieldOnClick()
  void leaveFieldWithKeyboard()
  keepMenus()
  onAppEvent('home_update', ({ type }: { type?: string }) => {
    // Other kinds of this event start neither the version check nor the early loading.
    if (type !== 'login') return
    setTimeout(checkVersion, 10_000)
    setTimeout(fetchModalAhead, 10_000)
  })

  // A page without the `keyboardBar` setting gets the bar; only an explicit `false` hides it.
  watch(topPage, (page) => {
    if (page) void showKeyboardBar(page.record.keyboardBar !== false)
  })

  onAppHide(() => {
    writeStored('hideTime', { time: new Date().toISOString() })
    void setAppVisible(false)
  })
  // The time is taken out before anything is awaited, so one absence is measured once. Saving
  // begins at once but is awaited only when the other conditions hold. After 61 minutes, 3,660,000
  // ms exceeds `HOUR` and a restart is possible; after exactly 60 it isn't.
  onAppShow(async () => {
    const { time } = readStored<{ time?: string }>('hideTime') ?? {}
    removeStored('hideTime')
    const isSaved = flushAgain()
    // A browser without a network would end on a page of its own.
    const canStart = isNative || navigator.onLine
    // What the device has no room for would not survive a restart.
    if (time && Date.now() - Date.parse(time) > HOUR && canStart && (await isSaved)) restartApp()
    else void setAppVisible(true)
  })
}

/** Marks "我的" when a new version is offered. */
async function checkVersion() {
  // A failed request counts as no answer, and leaves the stored `update` and the dot as they were.
  const answer = await askForVersion(appVersion()).catch(() => undefined)
  if (!answer) return
  writeStored('update', { isUpdate: answer.isUpdate })
  const isNewer = answer.isUpdate === 'Y' || answer.isWgt === 'Y'
  const isForced = answer.isUpdate === 'Y' && answer.isForceUpdate === 'Y'
  // The dot needs both a newer version and a true answer from `offerUpdate`; a failed offer counts
  // as false and clears it.
  if (isNewer && (await offerUpdate({ isForced }).catch(() => false))) showTabDot(MY_TAB)
  else clearTabDot(MY_TAB)
}

const ALBUM_TEXT = {
  title: '相册权限申请说明:',
  text: '用于完成陈列拍照、意见反馈、客户和商品的图片上传，请您确认授权，否则无法使用该功能。',
}

/** Shown while Android asks for the permission. */
const PERMISSION_TEXTS = {
  'android.permission.CAMERA': {
    title: '相机权限申请说明:',
    text: '用于完成陈列拍照、意见反馈、扫码登录手表端、客户和商品的照片上传，请您确认授权，否则无法使用该功能。',
  },
  'android.permission.WRITE_EXTERNAL_STORAGE': ALBUM_TEXT,
  'android.permission.READ_EXTERNAL_STORAGE': ALBUM_TEXT,
  'android.permission.CALL_PHONE': {
    title: '拨打电话权限申请说明:',
    text: '用于拨打售后或客户电话，请您确认授权，否则无法使用该功能。',
  },
  'android.permission.ACCESS_FINE_LOCATION': {
    title: '手机位置权限申请说明:',
    text: '用于根据位置排序展示附近客户，请您确认授权，否则无法使用该功能。',
  },
}
