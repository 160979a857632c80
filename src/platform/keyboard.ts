import { isIos, isNative } from './device'

/** How the soft keyboard treats the open page. iOS only: Android has no accessory bar and shrinks the window itself. */
export async function fitKeyboard({ hasBar, resizes }: { hasBar: boolean; resizes: boolean }) {
  if (!isNative || !isIos) return
  const { Keyboard, KeyboardResize } = await import('@capacitor/keyboard')
  await Keyboard.setAccessoryBarVisible({ isVisible: hasBar })
  await Keyboard.setResizeMode({ mode: resizes ? KeyboardResize.Native : KeyboardResize.None })
}

/** A keyboard hides more than this of the page, in pixels. */
const KEYBOARD = 30

/**
 * The app ends where the keyboard begins. Most browsers make the page shorter, as index.html asks them to; those on
 * iPhones lay the keyboard over it, and only the visual viewport tells how much is left.
 */
export function endAboveKeyboard() {
  const viewport = window.visualViewport
  if (isNative || !viewport) return
  const { documentElement: root } = document
  const app = document.getElementById('app')!

  function fit() {
    const { height, scale, offsetTop } = viewport!
    const room = Math.round(height * scale)
    const hidden = root.clientHeight - room
    const isCovered = hidden > KEYBOARD
    // What is fixed in it keeps to its edges.
    app.style.cssText = isCovered
      ? `position: fixed; inset: ${Math.min(offsetTop, hidden)}px 0 auto; height: ${room}px; transform: translateZ(0)`
      : ''
    if (isCovered) root.style.setProperty('--vh', `${room / 100}px`)
    else root.style.removeProperty('--vh')
    return isCovered
  }
  viewport.addEventListener('scroll', fit)
  viewport.addEventListener('resize', () => {
    if (fit()) document.activeElement?.scrollIntoView({ block: 'nearest' })
  })

  // They would also enlarge the page around a field with smaller letters. Users can still do so themselves.
  if (isIos) document.querySelector<HTMLMetaElement>('[name=viewport]')!.content += ', maximum-scale=1'
}

/** Takes what is being typed: many numbers count only once their field is left. */
export const leaveField = () => (document.activeElement as HTMLElement | null)?.blur()

/**
 * What is typed counts, whatever is tapped next. A tap leaves the field by itself, but a click without a press, as screen
 * readers send it, doesn't. A button that keeps the focus on purpose says so with `@mousedown.prevent`.
 */
export function leaveFieldOnClick() {
  let press: Event | undefined
  addEventListener('mousedown', (event) => (press = event), true)
  addEventListener(
    'click',
    ({ target }) => {
      const keepsFocus = press?.defaultPrevented
      press = undefined
      const field = document.activeElement
      if (keepsFocus || !field?.matches('input, textarea')) return
      // A button in its label does something of its own.
      const label = (target as Element).closest?.<HTMLLabelElement>('label, button')
      if (target !== field && label?.control !== field) leaveField()
    },
    true,
  )
}

/** Android's back gesture hides the keyboard, but leaves the field as if the user were still typing. */
export async function leaveFieldWithKeyboard() {
  if (!isNative || isIos) return
  const { Keyboard } = await import('@capacitor/keyboard')
  await Keyboard.addListener('keyboardDidHide', leaveField)
}
