import { onScopeDispose, ref } from 'vue'
import { isNative } from '@/platform/device'
import { showLoading, toast } from '@/platform/feedback'
import { openAdapter, openAppSettings, openBluetoothSettings } from '@/platform/printer/adapter'
import { bluetoothPrinter as port } from '@/platform/printer/bluetooth'
import { PrinterError } from '@/platform/printer/port'
import { confirm } from '@/runtime/modal'
import { fetchOverlay } from '@/runtime/overlay'
import { onShow } from '@/runtime/page'
import { readPrinter, storePrinter, type PrinterKind } from './storedPrinter'

/** What the user reads when a printer can't be connected, by the error's code. */
const CONNECTION_TEXTS: Record<number, string> = {
  10003: '链接失败',
  10004: '获取服务失败',
  10005: '特征值获取失败',
}

/** The printer of a print page: chosen, connected and written to, one thing at a time. */
export function usePrinter(kind: PrinterKind = '') {
  const deviceId = ref(readPrinter(kind))
  /** The phone lets the app use Bluetooth. */
  const isAllowed = ref(false)
  const isBusy = ref(false)

  function choosePrinter(address?: Parameters<typeof storePrinter>[0]) {
    storePrinter(address, kind)
    deviceId.value = address?.deviceId ?? ''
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
    // Without its code every button says what is wrong.
    const adapter = await openAdapter().catch(() => undefined)
    isAsking = false
    isAllowed.value = adapter?.state !== 'refused'
    deviceId.value = readPrinter(kind)
    if (!adapter) return
    const tell = (title: string, text: string) => confirm({ title, text, showCancel: false })

    if (adapter.state === 'missing')
      toast(
        isNative ? new PrinterError(10009).message : '此浏览器无法连接蓝牙打印机，请在手机应用中打印',
        3000,
      )
    else if (adapter.state === 'off') {
      if (await tell('请前往开启蓝牙', '打印需要开启蓝牙')) await openBluetoothSettings()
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
      const { code, message } = error instanceof PrinterError ? error : new PrinterError(10008, error)
      toast(CONNECTION_TEXTS[code] ?? message)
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

  /** On phones in a list of our own, elsewhere in the browser's. */
  async function choose() {
    if (isNative)
      return fetchOverlay<void>(() => import('@/components/print/PrinterSearch.vue'), {
        find: port.find,
        connect,
      })
    let chosen = ''
    await run('搜索中...', () => port.find(([found]) => (chosen = found?.deviceId ?? '')))
    if (chosen) await connect(chosen)
  }

  const disconnect = () =>
    run('加载中...', async () => {
      await port.close()
      choosePrinter()
    })

  /** Settles when the printer has taken everything. */
  const print = (bytes: Uint8Array) =>
    run('打印中', async () => {
      choosePrinter(await port.connect(deviceId.value))
      await port.write(bytes)
    })

  return { deviceId, isAllowed, isBusy, choose, disconnect, print }
}

export type BoundPrinter = ReturnType<typeof usePrinter>
