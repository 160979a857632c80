import { ask, get } from '@/common/request'

const B = '/erpnew/account/c/wkxgl31jfc/'

export interface RemotePrinter {
  id: string
  name?: string
  /** "ONLINE", or what else the server says. */
  status?: string
  statusDesc?: string
  description?: string
}

export const listRemotePrinters = () =>
  get<RemotePrinter[]>(`${B}print/printer/list`, {}, { showLoading: true })

export interface PrintTask {
  billNo?: string
  /** The remote print type, not the bill type. */
  billType?: string
  logicPrinterId: string
  taskName: null
}

export const addPrintTask = (task: PrintTask) => ask(`${B}print/task`, task, { showLoading: true })
