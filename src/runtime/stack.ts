import { computed, shallowReactive, shallowRef, type Component, type ShallowRef } from 'vue'
import type { ChannelEnd } from './channel'
import type { PageQuery, RouteRecord } from './routeRecord'

export type PageHook = 'show' | 'hide' | 'backPress'

export interface Popup {
  close(): void
  /** It lies over the whole page, which is out of reach meanwhile. */
  isModal?: boolean
}

/** A page on the stack. Pages under the top stay alive, hidden. */
export class OpenPage {
  private static count = 0
  readonly id = ++OpenPage.count
  readonly hooks: Record<PageHook, Set<() => unknown>> = {
    show: new Set(),
    hide: new Set(),
    backPress: new Set(),
  }
  /** Open popups, the newest last. The back key closes them first. */
  readonly popups = shallowReactive<Popup[]>([])
  /** The page's own element: popups lie in it, beside the scroller. */
  element?: HTMLElement
  /** Missing while the page's code is out of reach; the user may try again. */
  readonly component: ShallowRef<Component | undefined>

  constructor(
    readonly record: RouteRecord,
    readonly query: PageQuery,
    component: Component | undefined,
    readonly channel: ChannelEnd,
  ) {
    this.component = shallowRef(component)
  }

  get route() {
    return this.record.route
  }

  /** The box that lies over all else on the page. */
  get modal() {
    return this.popups.filter(({ isModal }) => isModal).at(-1)
  }

  /** The title that the route table gives for these options. */
  get title() {
    const { title = '' } = this.record
    return typeof title === 'string' ? title : title(this.query)
  }

  run(hook: PageHook) {
    for (const handler of [...this.hooks[hook]]) handler()
  }
}

/** The open pages, the root first. */
export const stack = shallowReactive<OpenPage[]>([])

/** Tab pages are made once and live until a relaunch. */
export const tabPages = shallowReactive(new Map<string, OpenPage>())

export const topPage = computed(() => stack.at(-1))

/** Every page that is drawn, from back to front. */
export const livePages = computed(() => [...new Set([...tabPages.values(), ...stack])])
