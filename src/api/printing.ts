import { ask, get } from '@/common/request'
import { busy, ERP } from './calls'

export interface RemotePrinter {
  id: string
  name?: string
  /** "ONLINE", or what else the server says. */
  status?: string
  statusDesc?: string
  description?: string
}

export const listRemotePrinters = () => get<RemotePrinter[]>(`${ERP}print/printer/list`, {}, busy)

export interface PrintTask {
  billNo?: string
  /** The remote print type, not the bill type. */
  billType?: string
  logicPrinterId: string
  taskName: null
}

export const addPrintTask = (task: PrintTask) => ask(`${ERP}print/task`, task, busy)
