import { computed, inject, nextTick, onScopeDispose, onUnmounted, useId, watch, type InjectionKey } from 'vue'
import { livePages, stack, type OpenPage, type PageHook, type Popup } from './stack'
import { passDoubleTap } from './waiting'

export const pageKey: InjectionKey<OpenPage> = Symbol('page')

/** The page that the calling component belongs to. */
export function usePage(): OpenPage {
  const page = inject(pageKey)
  if (!page) throw new Error('usePage() is called outside of a page')
  return page
}

function hook(name: PageHook, handler: () => unknown) {
  const handlers = usePage().hooks[name]
  handlers.add(handler)
  onScopeDispose(() => handlers.delete(handler))
}

/** Every time the page becomes the visible one, the first time included. */
export const onShow = (handler: () => unknown) => hook('show', handler)
export const onHide = (handler: () => unknown) => hook('hide', handler)
/** `isSessionOver`: all pages begin anew. The user hasn't closed this one, and what he was at waits for him. */
export function onUnload(handler: (isSessionOver: boolean) => void) {
  const [root] = stack
  onUnmounted(() => handler(!!root && !livePages.value.includes(root)))
}
/** The back key, before it closes the page. Answer true to keep the page. */
export const onBackPress = (handler: () => boolean | void) => hook('backPress', handler)

/** Locks the page while it `isLeaving`: what is tapped now would lie over it when it closes. */
export function useLock(isLeaving: () => boolean) {
  const { isLocked } = usePage()
  watch(isLeaving, (is) => (isLocked.value = is), { flush: 'sync' })
  onScopeDispose(() => (isLocked.value = false))
}

/** Registers a popup with its page for as long as it is open, so that the back key closes it first. */
export function usePopup(isOpen: () => boolean, close: () => void, isModal?: boolean) {
  const { popups } = usePage()
  const popup: Popup = { close, isModal }
  const remove = () => {
    const at = popups.indexOf(popup)
    if (at >= 0) popups.splice(at, 1)
  }
  function add() {
    passDoubleTap()
    popups.push(popup)
  }
  watch(isOpen, (open) => (open ? add() : remove()), { immediate: true })
  onScopeDispose(remove)
  return popup
}

/**
 * The same for a box over the whole page: it takes the focus, keeps it and gives it back. Its element gets the
 * returned id, and is named after its heading unless it has a name.
 */
export function useModal(isOpen: () => boolean, close: () => void) {
  const page = usePage()
  const id = useId()
  let before: Element | null = null

  async function takeFocus() {
    before = document.activeElement
    await nextTick()
    const box = document.getElementById(id)
    const heading = box?.querySelector('h2, .van-picker__title')
    if (heading && !box!.hasAttribute('aria-label')) {
      heading.id ||= `${id}-name`
      box!.setAttribute('aria-labelledby', heading.id)
    }
    // One of its fields may have it already.
    if (!box?.contains(document.activeElement)) box?.focus({ preventScroll: true })
  }
  async function giveBack() {
    const former = before
    before = null
    // It may stay where it is, unseen, and a field may have the same name.
    document.getElementById(id)?.removeAttribute('aria-labelledby')
    await nextTick()
    const active = document.activeElement
    const isFree = !active || active === document.body || document.getElementById(id)?.contains(active)
    if (isFree && former instanceof HTMLElement) former.focus({ preventScroll: true })
  }
  watch(isOpen, (open) => (open ? takeFocus() : before && giveBack()), { immediate: true })
  onScopeDispose(() => before && giveBack())

  const popup = usePopup(isOpen, close, true)
  return { id, isUnder: computed(() => !!page.modal && page.modal !== popup) }
}
