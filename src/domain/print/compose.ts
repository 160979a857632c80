import { encode } from 'uqr'
import { getNowFormatDate } from '../dates'
import { fullHead } from './fullHead'
import type { PrintModel } from './models/model'
import { printModel } from './models/print'
import { Printer } from './printer'
import type { Receipt } from './receipt'
import { RECEIPTS } from './receipts'
import { printRows, SIGNATURE } from './receipts/rows'
import { signedFoot } from './sharedRows'

/** Whether anybody knows how such a bill looks on paper. */
export const hasLayout = (billType: string, model?: PrintModel) => !!(model ?? RECEIPTS[billType])

/** The whole receipt of a bill: by the enterprise's own model, else by the layout in `RECEIPTS`. */
export function compose(receipt: Receipt, model?: PrintModel): Printer {
  const { billType, settings, language, os } = receipt
  const printer = new Printer(language, os).setPaperWidth(settings.printspecs)
  const bill = { ...receipt, head: fullHead(receipt) }
  const printTime = `打印时间：${getNowFormatDate(receipt.now, 'yyyy-MM-dd hh:mm:ss')}`

  if (model) {
    printModel(printer, receipt, model)
    printer.newLine().printText(printTime)
  } else {
    RECEIPTS[billType]?.(printer, bill)
    if (billType === 'SPDA') return feed(printer)
    const foot = [printTime, '[billRemark]整单备注：{billRemark?}', '*', '{publicRemark}']
    printRows(printer, bill, [...signedFoot(billType, SIGNATURE), ...foot], bill.head)
  }
  if (os === 'iOS') printPictures(printer, receipt)
  return feed(printer)
}

const feed = (printer: Printer) => printer.newLine().newLine().newLine()

/** The enterprise's seal, and a code that tells where the goods come from. */
function printPictures(printer: Printer, { language, seal, serverOrigin, power }: Receipt) {
  if (seal) {
    if (language === 'ESC') feed(printer)
    else printer.newLine()
    printer.printImage(seal)
  }
  const { enterpriseCode, qualityEnterpriseCode, traceCustomerNo } = power
  const isTraced = power.isTrace === 'Y' && power.isPrintTraceQR === 'Y'
  if (isTraced && serverOrigin && enterpriseCode && qualityEnterpriseCode && traceCustomerNo) {
    const link = `${serverOrigin}/phoneViewIndex.html?a=${enterpriseCode}&b=${qualityEnterpriseCode}&c=${traceCustomerNo}`
    feed(printer).printQRCode(Math.min(10, widestModule(link, printer.width)), link)
  }
}

/** In dots: a code that is wider than the paper can't be read. */
function widestModule(content: string, columns: number) {
  const paper = columns === 32 ? 384 : 576
  return Math.floor(paper / encode(content, { ecc: 'M', border: 0 }).size)
}
