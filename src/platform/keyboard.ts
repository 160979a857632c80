import { isIos, isNative } from './device'

/** The bar with "done" over the soft keyboard; Android has none. */
export async function showKeyboardBar(isVisible: boolean) {
  if (!isNative || !isIos) return
  const { Keyboard } = await import('@capacitor/keyboard')
  await Keyboard.setAccessoryBarVisible({ isVisible })
}

/** A keyboard hides more than this of the page, in pixels. */
const KEYBOARD = 30
/** With less room, as on a phone held sideways, the page's own bars would leave none to the field. */
const LEAST_ROOM = 240

/**
 * The app ends where the keyboard begins, and shows the field that is typed in. The shell and most browsers make the page
 * shorter, as index.html asks them to; browsers on iPhones lay the keyboard over it, and only the visual viewport tells how
 * much is left.
 */
export function endAboveKeyboard() {
  const viewport = window.visualViewport
  if (!viewport) return
  const { documentElement: root } = document
  const app = document.getElementById('app')!

  function fit({ type }: Event) {
    const { height, scale, offsetTop } = viewport!
    const room = Math.round(height * scale)
    const hidden = root.clientHeight - room
    const isCovered = hidden > KEYBOARD
    const isShorter = isCovered && room > LEAST_ROOM
    // What is fixed in it keeps to its edges. The browser has moved the page to show the field: the app follows.
    app.style.cssText = isShorter
      ? `position: fixed; inset: ${Math.min(offsetTop, hidden)}px 0 auto; height: ${room}px; transform: translateZ(0)`
      : ''
    // The phone's home bar lies under the keyboard, too.
    root.style.cssText = isShorter ? `--vh: ${room / 100}px; --safe-bottom: 0px` : ''

    // Who has enlarged the page looks where he wants to.
    if (type !== 'resize' || scale > 1.01) return
    // Some versions leave it there when the keyboard goes.
    if (!isCovered) scrollTo(0, 0)
    document.querySelector('input:focus, textarea:focus')?.scrollIntoView({ block: 'nearest' })
  }
  viewport.addEventListener('scroll', fit)
  viewport.addEventListener('resize', fit)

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
