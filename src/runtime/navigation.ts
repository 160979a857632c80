import { nextTick, type Component } from 'vue'
import { makeChannel, type Channel, type Listener } from './channel'
import type { PageQuery, RouteRecord } from './routeRecord'
import { inTurn, OpenPage, settle, shown, stack, tabPages } from './stack'
import { giveUp, hold, isWaiting } from './waiting'

export type { Channel } from './channel'
export type Query = Record<string, string | number | boolean | undefined>

/** Brings a page or a box that is fetched when it is first needed. */
export type Load = () => Promise<{ default: Component }>

interface Setup {
  routes: readonly RouteRecord[]
  loaders: Record<string, Load>
  /** The app doesn't know the route. */
  onMissing(route: string): void
  /** The code of the page, or of a box over it, could not be loaded. */
  onFailure(route: string, error: unknown): void
}

let setup: Setup
let records = new Map<string, RouteRecord>()

export function setUpNavigation(given: Setup) {
  setup = given
  records = new Map(given.routes.map((record) => [record.route, record]))
}

/** Splits an address ("/pages/a/b?x=1", with or without the slash) and adds further options. */
function parseTarget(target: string, extra: Query = {}): { route: string; query: PageQuery } {
  const mark = target.indexOf('?')
  const path = mark < 0 ? target : target.slice(0, mark)
  const query: PageQuery = Object.fromEntries(new URLSearchParams(mark < 0 ? '' : target.slice(mark + 1)))
  for (const [name, value] of Object.entries(extra)) if (value !== undefined) query[name] = String(value)
  return { route: path.replace(/^\//, ''), query }
}

/** Undefined when the code can't be had, which the user has been told. */
export async function fetchComponent(load: Load, route: string): Promise<Component | undefined> {
  try {
    return (await load()).default
  } catch (error) {
    setup.onFailure(route, error)
    return undefined
  }
}

/** Tries again to draw a page that was opened without its code. */
export async function fetchAgain(page: OpenPage) {
  const component = await fetchComponent(setup.loaders[page.route]!, page.route)
  if (!component || page.component.value) return
  page.component.value = component
  await nextTick()
  // When the page came to the top there was nobody to hear it.
  if (page === shown) page.run('show')
}

/** Fetches the code of a page that will soon be opened. A failure shows when it is. */
export const fetchAhead = (target: string) =>
  void setup.loaders[parseTarget(target).route]?.().catch(() => {})

/**
 * The page of a route; undefined when there is none, which the user has been told. One whose code is out of reach
 * opens without it.
 */
async function makePage(target: string, extra?: Query, channel = makeChannel().page) {
  const { route, query } = parseTarget(target, extra)
  const record = records.get(route)
  const load = setup.loaders[route]
  if (!record || !load) {
    setup.onMissing(route)
    return undefined
  }
  return new OpenPage(record, query, await fetchComponent(load, route), channel)
}

/**
 * Opens a page on top, unless the user gives up before it is there. `answers` hears the events that the page sends back;
 * the returned channel talks to it, and keeps what is sent until the page listens.
 */
export async function navigateTo(
  target: string,
  query?: Query,
  answers?: Record<string, Listener>,
): Promise<Channel> {
  const { opener, page: pageEnd } = makeChannel(answers)
  const page = hold(makePage(target, query, pageEnd))
  await inTurn(async () => {
    const opened = await page
    if (!opened) return pageEnd.close()
    stack.push(opened)
    await settle()
  })
  return opener
}

/**
 * Holds the page for one that takes its place. Who gave up before the first tab stands, or after a save, would be left with
 * a page that leads nowhere: there it comes in any case.
 */
function holdFor<T>(work: Promise<T>) {
  const canStay = stack[0]?.record.tab !== undefined && !stack.at(-1)!.isLocked.value
  return canStay ? hold(work) : work
}

/**
 * Puts another page in the place of this one, and of those under it: so many in all. Nothing happens once another page
 * lies on top: the user has gone on.
 */
export function redirectTo(page: OpenPage, target: string, query?: Query, pages = 1): Promise<void> {
  const next = holdFor(makePage(target, query))
  return inTurn(async () => {
    const opened = await next
    if (!opened || !page.isOnTop) return
    for (const closed of stack.splice(-pages, pages, opened)) tabPages.delete(closed.route)
    await settle()
  })
}

/** Closes every page, the tabs included, and starts again from this one. */
export function reLaunch(target: string, query?: Query): Promise<void> {
  giveUp()
  const page = makePage(target, query)
  return inTurn(async () => {
    const opened = await page
    if (!opened) return
    tabPages.clear()
    if (opened.record.tab !== undefined) tabPages.set(opened.route, opened)
    stack.splice(0, Infinity, opened)
    await settle()
  })
}

/** Shows a tab page and closes every page that is not one. */
export function switchTab(target: string): Promise<void> {
  giveUp()
  const { route } = parseTarget(target)
  return inTurn(async () => {
    const known = tabPages.get(route)
    const page = known ?? (await holdFor(makePage(route)))
    if (!page) return
    tabPages.set(route, page)
    stack.splice(0, Infinity, page)
    await settle()
    // Another tap is another try.
    if (known && !known.component.value) void fetchAgain(known)
  })
}

export const pageStack = (): readonly OpenPage[] => stack

/** The back key. Answers false when nothing is left to close: the app may be left. */
export function pressBack(): boolean {
  if (isWaiting.value) {
    giveUp()
    return true
  }
  const top = stack.at(-1)
  if (!top) return false
  const popup = top.popups.at(-1)
  if (popup) {
    popup.close()
    return true
  }
  if ([...top.hooks.backPress].reverse().some((handler) => handler() === true)) return true
  if (stack.length === 1) return false
  void inTurn(() => void stack.at(-1)!.close())
  return true
}
