import { computed, onScopeDispose, ref } from 'vue'
import { isIos, isNative } from '@/platform/device'
import { showLoading, toast } from '@/platform/feedback'
import { openAdapter, openAppSettings, openBluetoothSettings } from '@/platform/printer/adapter'
import { bluetoothPrinter } from '@/platform/printer/bluetooth'
import { PrinterError } from '@/platform/printer/port'
import { serialPrinter } from '@/platform/printer/serial'
import { confirm } from '@/runtime/modal'
import { fetchOverlay } from '@/runtime/overlay'
import { onShow } from '@/runtime/page'
import { markPlace } from '@/runtime/stack'
import { readPrinter, storePrinter, WANTED, type PrinterKind } from './storedPrinter'

const port = serialPrinter ?? bluetoothPrinter
/** Phones with Android change their printer, the others leave it. */
const canChange = !!serialPrinter || (isNative && !isIos)

/** The page that prints. It may be closed before the paper is out, and the next one print meanwhile. */
let printing: symbol | undefined

/** The printer of a print page: chosen, connected and written to, one thing at a time. */
export function usePrinter(kind: PrinterKind = '') {
  const page = Symbol()
  const stored = ref(readPrinter(kind))
  const deviceId = computed(() => (stored.value === WANTED.deviceId ? '' : stored.value))
  /** The phone lets the app use Bluetooth. */
  const isAllowed = ref(false)
  const isBusy = ref(false)

  function choosePrinter(address?: Parameters<typeof storePrinter>[0]) {
    storePrinter(address, kind)
    stored.value = readPrinter(kind)
  }

  onScopeDispose(
    port.onLost((id) => {
      if (id !== deviceId.value) return
      choosePrinter()
      toast(`设备${id}已断开连接`)
    }),
  )

  let isAsking = false
  async function prepare() {
    // The phone's own question hides and shows the page.
    if (isAsking) return
    isAsking = true
    const isStillHere = markPlace()
    // Without its code every button says what is wrong.
    const adapter = await openAdapter().catch(() => undefined)
    isAsking = false
    isAllowed.value = adapter?.state !== 'refused'
    stored.value = readPrinter(kind)
    if (!adapter || !isStillHere()) return
    const tell = (title: string, text: string) => confirm({ title, text, showCancel: false })

    if (adapter.state === 'missing')
      toast(
        isNative ? new PrinterError(10009).message : '此浏览器无法连接蓝牙打印机，请在手机应用中打印',
        3000,
      )
    else if (adapter.state === 'off') {
      // A computer may have none, and its user only want to see the receipt.
      if (!isNative) toast(new PrinterError(10001).message, 3000)
      else if (await tell('请前往开启蓝牙', '打印需要开启蓝牙')) await openBluetoothSettings()
    } else if (adapter.state === 'refused') {
      const { forGood } = adapter
      if (!forGood.length) {
        if (await tell('权限拒绝', '打印需要这些权限, 是否开启')) await prepare()
      } else if (await tell('权限被永久拒绝', `${forGood.join()}权限被永久拒绝，请手动打开`))
        await openAppSettings()
    }
  }
  onShow(prepare)

  /** Tells whether it worked; otherwise the user has read why not. */
  async function run(
    text: string,
    work: (goOn: (text: string) => void) => Promise<unknown>,
  ): Promise<boolean> {
    if (isBusy.value) return false
    isBusy.value = true
    let close = showLoading(text)
    try {
      await work((next) => {
        close()
        close = showLoading(next)
      })
      return true
    } catch (error) {
      toast((error instanceof PrinterError ? error : new PrinterError(10008, error)).message)
      return false
    } finally {
      close()
      isBusy.value = false
    }
  }

  const connect = (id: string) =>
    run('连接设备中', async (goOn) => {
      choosePrinter(await port.connect(id, () => goOn('获取服务中')))
      toast(`设备${id}已连接`)
    })

  /** On phones in a list of our own, elsewhere in the browser's. True: the printer waits for something to print. */
  async function choose(): Promise<boolean> {
    const given = { find: port.find, connect }
    if (serialPrinter)
      return !!(await fetchOverlay<boolean>(() => import('@/components/print/PairedPrinters.vue'), given))
    if (isNative) {
      await fetchOverlay<void>(() => import('@/components/print/PrinterSearch.vue'), given)
      return false
    }
    let chosen = ''
    await run('搜索中...', () => port.find(([found]) => (chosen = found?.deviceId ?? '')))
    if (chosen) await connect(chosen)
    return false
  }

  const disconnect = () =>
    run('加载中...', async () => {
      await port.close()
      choosePrinter()
    })

  /** One receipt after another, until `release`. Tells how many of them the printer has taken. */
  async function print(receipts: readonly Uint8Array[]): Promise<number> {
    printing = page
    let printed = 0
    await run('连接设备中', async (goOn) => {
      choosePrinter(await port.connect(deviceId.value))
      goOn('打印中')
      for (const receipt of receipts) {
        await port.write(receipt)
        printed++
      }
    })
    return printed
  }

  /** A serial printer serves one phone at a time. Called late: what it has taken may still be on its way to the paper. */
  async function release() {
    if (printing && printing !== page) return
    printing = undefined
    await serialPrinter?.close()
  }
  onScopeDispose(() => printing === page || release())

  return {
    deviceId,
    isAllowed,
    isBusy,
    canChange,
    choose,
    disconnect,
    print,
    release,
    /** The user wants to print this way, on whatever printer. */
    isEnabled: computed(() => !!stored.value),
    enable: (isOn: boolean) => choosePrinter(isOn ? WANTED : undefined),
  }
}

export type BoundPrinter = ReturnType<typeof usePrinter>
