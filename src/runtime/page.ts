import { inject, onScopeDispose, onUnmounted, watch, type InjectionKey } from 'vue'
import type { OpenPage, PageHook, Popup } from './stack'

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
export const onUnload: (handler: () => void) => void = onUnmounted
/** The back key, before it closes the page. Answer true to keep the page. */
export const onBackPress = (handler: () => boolean | void) => hook('backPress', handler)

/** Registers a popup with its page for as long as it is open, so that the back key closes it first. */
export function usePopup(isOpen: () => boolean, close: () => void) {
  const { popups } = usePage()
  const popup: Popup = { close }
  const remove = () => {
    const at = popups.indexOf(popup)
    if (at >= 0) popups.splice(at, 1)
  }
  watch(isOpen, (open) => (open ? popups.push(popup) : remove()), { immediate: true })
  onScopeDispose(remove)
}
