import { pressBack } from './navigation'
import { topPage } from './stack'
import { isWaiting } from './waiting'

/**
 * What Vant draws as a plain box and means as a button, a tick or a tab, and fields that only open a chooser: a browser
 * doesn't press them by itself.
 */
const BOX =
  '[role][tabindex]:not(button, [role=dialog], [role=tabpanel]), input[readonly], textarea[readonly]'
const TYPED = 'input:not([readonly]), textarea:not([readonly])'

/** Of a list with so many rows that Tab would hardly come to its end. */
const ROW = '[data-one-stop] > * > *'
let row: Element | null = null

/** Tab stays in one row and leads on from there. From below it leads back to the same one. */
function passOtherRows(target: Element, isBack: boolean) {
  row = target.closest(ROW) ?? (isBack ? row : null)
  const others = [...(row?.parentElement?.children ?? [])].filter((each) => each !== row) as HTMLElement[]
  const close = (isClosed: boolean) => others.forEach((each) => (each.inert = isClosed))
  close(true)
  setTimeout(close, 0, false)
}

/** Nobody types that fast: the key comes from a scanner. */
const SCANNED = 50
let typedAt = -Infinity

function pressed(event: KeyboardEvent) {
  const { key, target, timeStamp } = event
  // Chinese in the making has Enter and Escape for itself.
  if (event.defaultPrevented || event.isComposing || !(target instanceof Element)) return
  if (key === 'Escape' && (isWaiting.value || topPage.value?.popups.length)) return void pressBack()

  // What a scanner writes ends with Enter, which must not press whatever was tapped last.
  if (key.length === 1 && key !== ' ') typedAt = timeStamp
  if (key === 'Enter' && timeStamp - typedAt < SCANNED && !target.matches(TYPED))
    return event.preventDefault()

  if (key === 'Tab') return passOtherRows(target, event.shiftKey)
  const here = !target.matches(TYPED) && target.closest(ROW)
  const beside = here && { ArrowUp: here.previousElementSibling, ArrowDown: here.nextElementSibling }[key]
  if (beside) {
    event.preventDefault()
    return beside.querySelector<HTMLElement>('button:enabled, [tabindex="0"]')?.focus()
  }

  if (!target.matches(BOX)) return
  if (key === 'Enter' || key === ' ') {
    event.preventDefault()
    if (!event.repeat) (target as HTMLElement).click()
  } else if (target.matches('[role=tab]')) {
    const next = { ArrowLeft: target.previousElementSibling, ArrowRight: target.nextElementSibling }[key]
    if (!next?.matches('[role=tab]')) return
    event.preventDefault()
    ;(next as HTMLElement).click()
    ;(next as HTMLElement).focus()
  }
}

/** Enter and Space press a button as clicks that no finger made: the shield over the page doesn't stop them. */
function clicked(event: MouseEvent) {
  if (!isWaiting.value || event.detail > 0) return
  if (event.target instanceof Element && event.target.closest('[aria-label="返回"], .tab-bar')) return
  event.preventDefault()
  event.stopPropagation()
}

/** Lets the app be used with a keyboard alone. */
export function followKeys() {
  addEventListener('keydown', pressed)
  addEventListener('click', clicked, true)
}
