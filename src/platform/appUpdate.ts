import { restartApp } from './appLife'
import { isNative } from './device'

/** Installs the newer version. */
export type Install = () => void

/** The scripts that a page starts with carry the version of its build in their names. */
const startScript = (html: ParentNode) => html.querySelector('script[type=module]')?.getAttribute('src')

/**
 * Looks for a version newer than the running one. In a browser that is what the server now serves; a phone gets it
 * from its store, whose address is a setting.
 */
export async function findUpdate(): Promise<Install | undefined> {
  if (isNative) {
    const store = import.meta.env.VITE_STORE_URL
    return store ? () => void window.open(store, '_system') : undefined
  }
  const html = await (await fetch('/', { cache: 'no-store' })).text()
  const served = startScript(new DOMParser().parseFromString(html, 'text/html'))
  return served && served !== startScript(document) ? restartApp : undefined
}
