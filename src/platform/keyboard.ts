import { isIos, isNative } from './device'

/** How the soft keyboard treats the open page. iOS only: Android has no accessory bar and shrinks the window itself. */
export async function fitKeyboard({ hasBar, resizes }: { hasBar: boolean; resizes: boolean }) {
  if (!isNative || !isIos) return
  const { Keyboard, KeyboardResize } = await import('@capacitor/keyboard')
  await Keyboard.setAccessoryBarVisible({ isVisible: hasBar })
  await Keyboard.setResizeMode({ mode: resizes ? KeyboardResize.Native : KeyboardResize.None })
}

/** Android's back gesture hides the keyboard, but leaves the field as if the user were still typing. */
export async function leaveFieldWithKeyboard() {
  if (!isNative || isIos) return
  const { Keyboard } = await import('@capacitor/keyboard')
  await Keyboard.addListener('keyboardDidHide', () => (document.activeElement as HTMLElement | null)?.blur())
}
