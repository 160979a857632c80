/** Where a printer takes bytes. */
export interface PrinterAddress {
  deviceId: string
  serviceId: string
  writeId: string
}

export interface FoundPrinter {
  deviceId: string
  name: string
  /** In dBm, at most 0; a browser doesn't tell. */
  RSSI: number
  /** Some printers send their own address along. */
  advMac?: string
}

/** A road to printers. One printer is connected at a time. All failures are `PrinterError`s. */
export interface PrinterPort {
  /**
   * Tells of all printers nearby, again and again, until the returned function is called.
   * A browser lets the user choose in a box of its own, and tells of that one.
   */
  find(listener: (found: FoundPrinter[]) => void): Promise<() => void>
  /** Nothing happens when it is connected already. `onAnswer`: it is there, but has yet to say where it takes bytes. */
  connect(deviceId: string, onAnswer?: () => void): Promise<PrinterAddress>
  /** Settles when the printer has taken the last byte. */
  write(bytes: Uint8Array): Promise<void>
  close(): Promise<void>
  /** The connected printer has gone, and nobody closed it. Returns how to stop listening. */
  onLost(listener: (deviceId: string) => void): () => void
}

const TEXTS: Record<number, string> = {
  [-1]: '已连接',
  10000: '未初始化蓝牙适配器',
  10001: '当前蓝牙适配器不可用, 请检查是否打开蓝牙',
  10002: '没有找到指定设备',
  10003: '链接失败',
  10004: '获取服务失败',
  10005: '特征值获取失败',
  10006: '当前连接已断开',
  10007: '当前特征值不支持此操作',
  10008: '其余所有系统上报的异常',
  10009: '系统版本低于 4.3 不支持 BLE',
  10010: '已连接',
  10011: '配对设备需要配对码',
  10012: '连接超时',
  10013: '连接 deviceId 为空或者是格式不正确',
}

export class PrinterError extends Error {
  constructor(
    readonly code: number,
    cause?: unknown,
    text = TEXTS[code] ?? String(code),
  ) {
    super(text, { cause })
  }
}
