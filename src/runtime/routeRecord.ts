/** The options of a page's address. Every value arrives as text; a missing one is undefined. */
export type PageQuery = Record<string, string | undefined>

export interface RouteRecord {
  route: string
  /** What the page is called: its bar shows it, unless the page sets a title itself or draws its own top. */
  title?: string | ((query: PageQuery) => string)
  /** Position in the tab bar; the page is a root of the stack and lives until a relaunch. */
  tab?: number
  /** The bar belongs to the platform: a fixed title with a thin line below. */
  platformBar?: true
  /** The page doesn't rebound when it is scrolled past its ends. */
  bounce?: false
  /** Slides in from the bottom instead of from the side. */
  slidesUp?: true
  /** Hides the accessory bar above the soft keyboard. */
  keyboardBar?: false
  /** Holds unfinished work, which no swipe from the edge may close. The shell has no such swipe yet. */
  swipeBack?: false
  /** Its hosted page may ask for the full screen, and says so in what it `accepts`. */
  landscape?: true
}
