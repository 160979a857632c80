import { isNative } from './device'

/** Turns the phone's screen and holds it so. In a browser that is up to the user. */
export async function turnScreen(to: 'landscape' | 'portrait') {
  if (!isNative) return
  const { ScreenOrientation } = await import('@capacitor/screen-orientation')
  await ScreenOrientation.lock({ orientation: `${to}-primary` })
}
