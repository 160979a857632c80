import { shallowReactive, type Component } from 'vue'
import { fetchComponent, type Load } from './navigation'
import { markPlace, stack, type OpenPage } from './stack'
import { hold } from './waiting'

export interface Overlay {
  id: number
  page: OpenPage
  component: Component
  props: object
  answer(value?: unknown): void
}

/** What lies over the open pages; each page draws its own. */
export const overlays = shallowReactive<Overlay[]>([])
let count = 0

const isOpen = (page: OpenPage, component: Component, props: object) =>
  overlays.some(
    (open) =>
      open.page === page &&
      open.component === component &&
      JSON.stringify(open.props) === JSON.stringify(props),
  )

/**
 * Opens a component over the top page. It registers itself with usePopup and emits `answer` when it has gone;
 * the answer is undefined when the page was closed under it. The same is never open twice.
 */
export function openOverlay<A>(component: Component, props: object): Promise<A | undefined> {
  const page = stack.at(-1)
  if (!page || isOpen(page, component, props)) return Promise.resolve(undefined)
  return new Promise((resolve) => {
    const overlay: Overlay = {
      id: ++count,
      page,
      component,
      props,
      answer(value) {
        const at = overlays.indexOf(overlay)
        if (at >= 0) overlays.splice(at, 1)
        resolve(value as A | undefined)
      },
    }
    overlays.push(overlay)
  })
}

/** The same for a component that is fetched when it is first needed. */
export async function fetchOverlay<A>(load: Load, props: object): Promise<A | undefined> {
  const page = stack.at(-1)
  const isStillHere = markPlace()
  const component = page && (await hold(fetchComponent(load, page.route)))
  return component && isStillHere() ? openOverlay<A>(component, props) : undefined
}
