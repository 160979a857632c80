import { computed, nextTick, shallowReactive, shallowRef, type Component, type ShallowRef } from 'vue'
import type { ChannelEnd } from './channel'
import type { PageQuery, RouteRecord } from './routeRecord'
import { timesGivenUp } from './waiting'

export type PageHook = 'show' | 'hide' | 'backPress'

export interface Popup {
  close(): void
  /** It lies over the whole page, which is out of reach meanwhile. */
  isModal?: boolean
}

/** What a page reads beside its content. */
export interface SideLoad {
  readonly isFailed: boolean
  /** What the user calls it. */
  readonly name: string
  reload(): unknown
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
  /** The page's frame offers to ask again for those that failed. */
  readonly sideLoads = shallowReactive<SideLoad[]>([])
  /** The page's own element: popups lie in it, beside the scroller. */
  element?: HTMLElement
  /** Nothing on it can be touched: what was sent from here leads to the next page. */
  readonly isLocked = shallowRef(false)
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

  /** Of the element that shows the title in the page's bar: the page is called so, also once that is loaded. */
  get titleId() {
    return `title${this.id}`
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

  get isOnTop() {
    return stack.at(-1) === this
  }

  /**
   * Closes this page, and with it so many in all; the root always stays. Nothing closes once another page lies on top:
   * the user has gone on.
   */
  readonly close = (pages = 1): Promise<void> =>
    inTurn(async () => {
      if (!this.isOnTop) return
      stack.splice(Math.max(1, stack.length - pages))
      await settle()
    })
}

/** The open pages, the root first. */
export const stack = shallowReactive<OpenPage[]>([])

/** Tab pages are made once and live until a relaunch. */
export const tabPages = shallowReactive(new Map<string, OpenPage>())

export const topPage = computed(() => stack.at(-1))

/** Before the server is asked: answers later whether the user is still there. Who has gone on is not followed. */
export function markPlace() {
  const page = stack.at(-1)
  const before = timesGivenUp()
  return () => stack.at(-1) === page && timesGivenUp() === before
}

// Changes of the stack run one after another: going back and opening a page in one tick is common.
let turn: Promise<unknown> = Promise.resolve()
export function inTurn<T>(work: () => T | Promise<T>): Promise<T> {
  const done = turn.then(work)
  turn = done.catch(() => {})
  return done
}

/** The page that was last told that it shows. */
export let shown: OpenPage | undefined
let appVisible = true

/** Runs the hide and show handlers once the pages stand as the stack says. */
export async function settle() {
  await nextTick()
  const top = appVisible ? stack.at(-1) : undefined
  if (top === shown) return
  const before = shown
  shown = top
  before?.run('hide')
  top?.run('show')
}

/** The app came to the foreground or left it; the top page shows or hides with it. */
export function setAppVisible(visible: boolean) {
  appVisible = visible
  return inTurn(settle)
}

/** Every page that is drawn, from back to front. */
export const livePages = computed(() => [...new Set([...tabPages.values(), ...stack])])
