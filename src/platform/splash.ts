import { isNative } from './device'

const FADE = 100

/** Fades the start picture out. Calling it again does no harm. */
export function closeSplash() {
  const splash = document.getElementById('splash')
  if (!splash) return
  splash.style.opacity = '0'
  setTimeout(() => splash.remove(), FADE)
  if (isNative)
    void import('@capacitor/splash-screen').then(({ SplashScreen }) =>
      SplashScreen.hide({ fadeOutDuration: FADE }),
    )
}
