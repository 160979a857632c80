import { watch } from 'vue'
import { navigateTo, pressBack } from './navigation'
import { stack, topPage } from './stack'
import { isWaiting } from './waiting'

interface Entry {
  depth: number
}

// Entries left behind by an earlier run of the document lie under ours: a reload starts a new stack.
const base = (history.state as Entry | null)?.depth ?? 0
let depth = 0
let arrived: (() => void) | undefined

/** One history entry for each step that the back key can take inside the app. */
function wantedDepth() {
  const top = stack.at(-1)
  if (!top) return 0
  const rootHears = stack.length === 1 && top.hooks.backPress.size > 0
  return stack.length - 1 + (isWaiting.value || top.popups.length > 0 || rootHears ? 1 : 0)
}

/**
 * In the development build the address names the top page, if it can stand alone, so that a reload reopens it.
 * What lies over the login page is over once somebody has signed in.
 */
function address() {
  if (!import.meta.env.DEV) return undefined
  const [root] = stack
  const top = stack.at(-1)
  if (!top || top === root || root?.record.tab === undefined || top.channel.isUsed) return location.pathname
  const query = new URLSearchParams(Object.entries(top.query) as [string, string][]).toString()
  return `#/${top.route}${query && `?${query}`}`
}

const state = (): Entry => ({ depth: base + depth })

function goBack(steps: number) {
  return new Promise<void>((resolve) => {
    arrived = resolve
    // A browser that can't go back that far doesn't answer.
    setTimeout(resolve, 1000)
    history.go(-steps)
  }).then(() => (arrived = undefined))
}

let settling = false
async function settle() {
  if (settling) return
  settling = true
  // Whatever changed in this tick (going back and opening a page) counts as one change.
  await new Promise((resolve) => setTimeout(resolve))
  while (depth !== wantedDepth()) {
    const steps = wantedDepth() - depth
    depth = wantedDepth()
    if (steps > 0) for (let i = steps - 1; i >= 0; i--) history.pushState({ depth: base + depth - i }, '')
    else await goBack(-steps)
  }
  history.replaceState(state(), '', address())
  settling = false
}

/** Development: the page that stood on top before a reload opens again over the first tab page. */
function reopen(target: string) {
  const stop = watch(topPage, (page) => {
    if (page?.record.tab === undefined) return
    stop()
    void navigateTo(target)
  })
}

/** Lets the browser's back key close popups and pages. */
export function followBrowserHistory() {
  if (import.meta.env.DEV && location.hash) reopen(location.hash.slice(1))
  history.replaceState(state(), '')
  watch([wantedDepth, topPage], settle)
  addEventListener('popstate', (event) => {
    if (arrived) return arrived()
    const before = depth
    depth = ((event.state as Entry | null)?.depth ?? 0) - base
    if (depth < before && !pressBack()) history.back()
    else void settle()
  })
}
