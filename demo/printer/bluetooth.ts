/** What can go wrong with the made-up printer; a walk changes it as `demoPrinter` in the page. */
export interface DemoPrinter {
  /** So many writes are refused. */
  refusals: number
  /** It vanishes after so many bytes. */
  vanishesAfter?: number
  /** It vanishes after so many more receipts, when the next one begins. */
  receiptsLeft?: number
  /** All that lies on the paper. */
  bytes: number[]
  /** Prints on paper of so many dots. */
  take(bytes: Iterable<number>, dots: number): void
}

/**
 * Gives the browser a Bluetooth printer that draws its paper on the screen. The function runs in the page, alone:
 * it may use nothing from around it.
 */
export function madeUpBluetooth() {
  const real = (navigator as { bluetooth?: any }).bluetooth
  const printer: DemoPrinter = { refusals: 0, bytes: [], take }
  const SERVICE = '000018f0-0000-1000-8000-00805f9b34fb'
  const CHARACTERISTIC = '00002af1-0000-1000-8000-00805f9b34fb'

  /** A box over the app, whose buttons answer. */
  function openBox(title: string, content: string, buttons: [name: string, press: () => void][]) {
    document.getElementById('demo-printer')?.remove()
    const box = document.createElement('dialog')
    box.id = 'demo-printer'
    box.style.cssText =
      'width:min(92vw,400px);max-height:86vh;margin:auto;padding:0;border:0;border-radius:12px;background:#e8ebef;display:flex;flex-direction:column;overflow:hidden'
    box.innerHTML = `<b style="padding:14px;text-align:center">${title}</b>
      <div style="flex:1;min-height:0;overflow:auto;padding:0 12px">${content}</div>
      <div style="display:grid;gap:8px;padding:12px"></div>`
    for (const [name, press] of buttons) {
      const button = document.createElement('button')
      button.textContent = name
      button.style.cssText = 'min-height:44px;border:0;border-radius:22px;background:#fff;font-size:16px'
      button.onclick = () => {
        box.remove()
        press()
      }
      box.lastElementChild!.append(button)
    }
    // The back key presses the last one.
    box.oncancel = () => (box.lastElementChild!.lastElementChild as HTMLElement).click()
    document.body.append(box)
    box.showModal()
  }

  let timer: ReturnType<typeof setTimeout> | undefined
  /** Nothing tells where a receipt ends: the paper grows until it is torn off. */
  async function showPaper(dots: number) {
    const { bytes } = printer
    const answer = await fetch('/demo/strip', { method: 'POST', body: JSON.stringify({ bytes, dots }) })
    const paper = await answer.text()
    const content = paper.replace(
      '<svg ',
      `<svg style="display:block;width:100%;min-width:${dots > 600 ? dots / 2 : 0}px;height:auto" `,
    )
    openBox('演示打印机', content, [['撕下小票', () => (printer.bytes = [])]])
  }

  function take(bytes: Iterable<number>, dots: number) {
    clearTimeout(timer)
    printer.bytes.push(...bytes)
    timer = setTimeout(showPaper, 300, dots)
  }

  function makeDevice(name: string, dots: number) {
    const device = Object.assign(new EventTarget(), { id: name, name })
    const characteristic = {
      uuid: CHARACTERISTIC,
      properties: { write: true, notify: true },
      getDescriptors: async () => [],
      async writeValueWithResponse({ buffer, byteOffset, byteLength }: DataView) {
        if (!gatt.connected) throw new DOMException('GATT Server is disconnected.', 'NetworkError')
        if (printer.refusals) {
          printer.refusals--
          throw new DOMException('GATT operation not permitted.', 'NotSupportedError')
        }
        const piece = new Uint8Array(buffer, byteOffset, byteLength)
        // A receipt begins with the command that wakes the printer. So do pictures, but they go on with 1B 61 01.
        const isNext = piece[0] === 0x1b && piece[1] === 0x40 && piece[4] !== 1
        if (isNext && printer.receiptsLeft !== undefined && printer.receiptsLeft-- === 0) {
          printer.receiptsLeft = undefined
          return gatt.disconnect()
        }
        take(piece, dots)
        if (printer.vanishesAfter && printer.bytes.length > printer.vanishesAfter) {
          clearTimeout(timer)
          printer.vanishesAfter = undefined
          printer.bytes = []
          gatt.disconnect()
        }
      },
    }
    const service = {
      uuid: SERVICE,
      getCharacteristics: async () => [characteristic],
      getCharacteristic: async () => characteristic,
    }
    const gatt = {
      connected: false,
      async connect() {
        gatt.connected = true
      },
      disconnect() {
        gatt.connected = false
        device.dispatchEvent(new Event('gattserverdisconnected'))
      },
      getPrimaryServices: async () => [service],
      getPrimaryService: async () => service,
    }
    return Object.assign(device, { gatt })
  }
  const devices = [
    makeDevice('演示打印机58mm', 384),
    makeDevice('演示打印机80mm', 576),
    makeDevice('演示针式打印机', 1512),
  ]

  const bluetooth = Object.assign(new EventTarget(), {
    getAvailability: async () => true,
    getDevices: async () => [...devices, ...((await real?.getDevices?.()) ?? [])],
    requestDevice: (options: unknown) =>
      new Promise((resolve, reject) => {
        const cancel = () => reject(new DOMException('User cancelled the chooser.', 'NotFoundError'))
        openBox('没有打印机？小票可以打印在屏幕上', '', [
          ...devices.map((device): [string, () => void] => [device.name, () => resolve(device)]),
          ...(real
            ? [['附近的蓝牙打印机', () => resolve(real.requestDevice(options))] as [string, () => void]]
            : []),
          ['取消', cancel],
        ])
      }),
  })
  Object.defineProperty(navigator, 'bluetooth', { value: bluetooth, configurable: true })
  Object.assign(window, { demoPrinter: printer })
}
