import { ask, get } from '@/common/request'
import type { PrintFlags, PrintSettings } from '@/domain/print/receipt'
import type { BillName } from './billData'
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

/** One more copy of each of these bills. */
export const countBatch = (billInfoList: readonly BillName[]) =>
  ask(`${ERP}print/updateBatchPrintCount.html`, { billInfoList })

/** Where the server fills in the templates for dot-matrix printers, by remote print type. */
const TEMPLATES: Record<string, string> = {
  OI: 'orderManagementPrintset',
  SIN: 'marketPrintset',
  HH: 'marketPrintset',
  PIN: 'purchaseStockPrintset',
  PON: 'purchaseReturnPrintset',
  SON: 'salReturnExPrintset',
  CK: 'InvCheckVuePrintset',
  SKDN: 'printArrears',
  SKD: 'printPrePay',
  MV: 'InvMovePrintset',
  OO: 'salOrderReturnPrintset',
  HHD: 'purchasingOrderPrintset',
  EHD: 'printExchangeSalOrderBatch',
  CHDN: 'salExchangePrintset',
  ZHLD: 'salSynthesizePrint',
  DH: 'salOrderMeetNewPrintset',
  JHD: 'salLendPrintset',
  JRD: 'salStillPrintset',
  BSD: 'purchaseLossesPrintset',
}

/** Undefined for types whose pages have to name the path themselves. */
export const templatePath = (printType: string): string | undefined =>
  TEMPLATES[printType] && `${ERP}printsetCustomized/${TEMPLATES[printType]}`

/** The bill on the enterprise's own form. */
export interface PrintTemplate {
  /** HTML */
  printTemplate: string
  /** Of the paper, in millimetres. */
  width: number
}

export const fetchTemplate = (path: string, billNos: string, billType: string) =>
  ask<PrintTemplate>(path, { billNos, billType, id: '' })
