/** The version in package.json. */
declare const __APP_VERSION__: string

interface ImportMetaEnv {
  /** Scheme and host of the server for the phone build, without a slash at the end. */
  readonly VITE_SERVER_ORIGIN: string
  /** The app's page in the phone's store. */
  readonly VITE_STORE_URL?: string
  /** How map apps know the app, the web link that opens Apple's, and the map that browsers open. */
  readonly VITE_MAP_CALLER?: string
  readonly VITE_APPLE_MAPS?: string
  readonly VITE_MAP_PAGE?: string
  /**
   * A page on which users choose a place on a map, at the server unless it has a host of its own. It is opened with
   * `?longitude=…&latitude=…` (GCJ-02) where a place is known, and posts `{ place: { address, longitude, latitude } }`.
   */
  readonly VITE_PLACE_PAGE: string
  /** The browser script of a map provider, and the key that it wants. */
  readonly VITE_MAP_SCRIPT: string
  readonly VITE_MAP_KEY: string
  /** The chat platform's service for pictures of its codes, without a slash at the end. */
  readonly VITE_CHAT_PICTURES: string
  /** The customer-service number that users see. */
  readonly VITE_HOTLINE: string
}

interface Window {
  /** Put there by the phone's shell before any script runs. */
  Capacitor?: {
    isNativePlatform?(): boolean
    getPlatform?(): 'android' | 'ios' | 'web'
    /** Also those that have no package of their own. */
    Plugins?: { SerialPrinter?: import('./platform/printer/serial').SerialPlugin }
  }
}
