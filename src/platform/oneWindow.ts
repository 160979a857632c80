import { isNative } from './device'
import { toast } from './feedback'

/**
 * A browser's windows share one storage, and a bill that two of them write loses lines or goes out twice. So only the one
 * that was opened last works. Each start notes its own id here; who finds another one there stops.
 */
const KEY = 'window'
/** Always of the same length: it takes the place of the former one even where the storage is full. */
const here = Math.random().toFixed(11)

function isOwner() {
  try {
    return [null, here].includes(localStorage.getItem(KEY))
  } catch {
    // Without a storage the windows share nothing.
    return true
  }
}

const ELSEWHERE = '鹭航通已在另一个窗口中打开'
const LONG = 1e9

/** The page lies in the browser's memory, behind one that was opened from it in the same tab. */
let isLeft = false

/**
 * Whether the records are still this window's to write. If not, it reloads, and asks before it starts: a killed app does
 * no more harm than this.
 */
export function mayWrite(): boolean {
  if (isNative || isOwner()) return true
  if (document.body.inert) return false
  document.body.inert = true
  if (!isLeft) sessionStorage.setItem(KEY, 'elsewhere')
  // Offline, a reload would end on the browser's own page.
  if (navigator.onLine) location.reload()
  else {
    toast(ELSEWHERE, LONG)
    addEventListener('online', () => location.reload())
  }
  return false
}

/** In place of the app, where nothing of it has started. */
function tellAndStop(): Promise<never> {
  const [words, button] = document.getElementById('lost')!.childNodes
  words!.textContent = ELSEWHERE
  button!.textContent = '在此使用'
  document.documentElement.classList.add('lost')
  return new Promise(() => {})
}

/** Makes this window the one that works. Goes on only if the app may start. */
export async function takeOver() {
  let isElsewhere = false
  try {
    isElsewhere = !!sessionStorage.getItem(KEY)
    sessionStorage.removeItem(KEY)
    if (!isElsewhere) localStorage.setItem(KEY, here)
  } catch {
    // The app works without a storage, too.
  }
  if (isElsewhere) await tellAndStop()
  addEventListener('storage', mayWrite)
  document.addEventListener('visibilitychange', mayWrite)
  addEventListener('pagehide', () => (isLeft = true))
  addEventListener('pageshow', () => (isLeft &&= !mayWrite()))
}
