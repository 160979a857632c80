import { ask, get } from '@/common/request'
import type { PrintFlags, PrintSettings } from '@/domain/print/receipt'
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

/** The receipt of a composite bill that isn't saved: its head, then its rows. */
export const previewComposite = (cart: object) =>
  ask<object[]>(`${ERP}print/selectSynthesizeObj.html`, cart, busy)

export const fetchPrintSettings = () =>
  ask<PrintSettings>(`${ERP}print/selectCustPrintParam.html`, { printSetType: 'PUBLIC' })

export const fetchPrintFlags = (billType: string) =>
  ask<PrintFlags>(`${ERP}print/selectCustPrintParam.html`, { printSetType: billType })

/** The enterprise's own layouts for bills of a type; only the first one counts. */
export const listPrintModels = (billType: string) =>
  ask<{ printModel?: string; isMultilayer?: string }[]>(
    `${ERP}print/selectPrintModelList.html`,
    { printSetType: billType, templateId: '' },
    busy,
  )

export const countPrint = (billType: string, billNo: string) =>
  ask(`${ERP}print/updatePrintCount.html`, { printSetType: billType, billNo })
