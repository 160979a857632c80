import { pressBack } from './navigation'
import { topPage } from './stack'

/**
 * What Vant draws as a plain box and means as a button, a tick or a tab, and fields that only open a chooser: a browser
 * doesn't press them by itself.
 */
const BOX =
  '[role][tabindex]:not(button, [role=dialog], [role=tabpanel]), input[readonly], textarea[readonly]'
const TYPED = 'input:not([readonly]), textarea:not([readonly])'

/** Nobody types that fast: the key comes from a scanner. */
const SCANNED = 50
let typedAt = -Infinity

function pressed(event: KeyboardEvent) {
  const { key, target, timeStamp } = event
  // Chinese in the making has Enter and Escape for itself.
  if (event.defaultPrevented || event.isComposing || !(target instanceof Element)) return
  if (key === 'Escape' && topPage.value?.popups.length) return void pressBack()

  // What a scanner writes ends with Enter, which must not press whatever was tapped last.
  if (key.length === 1 && key !== ' ') typedAt = timeStamp
  if (key === 'Enter' && timeStamp - typedAt < SCANNED && !target.matches(TYPED))
    return event.preventDefault()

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

/** Lets the app be used with a keyboard alone. */
export const followKeys = () => addEventListener('keydown', pressed)
