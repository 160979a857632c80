import wasmUrl from 'zxing-wasm/reader/zxing_reader.wasm?url'
import type { BarcodeDetector, BarcodeFormat } from 'barcode-detector/ponyfill'
import { isIos, isNative } from './device'
import { askPermission } from './permissions'

/** The rear camera. Rejects with a DOMException whose name tells why there is no picture. */
export async function openCamera(): Promise<MediaStream> {
  if (!navigator.mediaDevices) throw new DOMException('Cameras need a secure address', 'SecurityError')
  if (isNative && !isIos) await askAndroid()
  return navigator.mediaDevices.getUserMedia({
    video: { facingMode: 'environment', width: { ideal: 1280 }, height: { ideal: 720 } },
  })
}

/** The web view would ask by itself, but without the reason. */
async function askAndroid() {
  const { Camera } = await import('@capacitor/camera')
  if ((await Camera.checkPermissions()).camera === 'granted') return
  const state = await askPermission(
    'android.permission.CAMERA',
    async () => (await Camera.requestPermissions({ permissions: ['camera'] })).camera,
  )
  if (state !== 'granted') throw new DOMException('Refused', 'NotAllowedError')
}

/** Browsers with a reader of their own read faster; the others get ours, which comes with this build. */
export async function openReader(
  formats?: string[],
): Promise<(picture: HTMLVideoElement) => Promise<string>> {
  const wanted = formats as BarcodeFormat[] | undefined
  const { BarcodeDetector: Own } = globalThis as { BarcodeDetector?: typeof BarcodeDetector }
  const known = (await Own?.getSupportedFormats().catch(() => [])) ?? []
  const hasOwn = known.length > 0 && (wanted ?? []).every((format) => known.includes(format))
  const Detector = hasOwn ? Own! : await loadDetector()
  const detector = new Detector(wanted && { formats: wanted })
  return async (picture) => (await detector.detect(picture)).find((code) => code.rawValue)?.rawValue ?? ''
}

async function loadDetector() {
  const { BarcodeDetector, prepareZXingModule } = await import('barcode-detector/ponyfill')
  await prepareZXingModule({ overrides: { locateFile: () => wasmUrl }, fireImmediately: true })
  return BarcodeDetector
}
