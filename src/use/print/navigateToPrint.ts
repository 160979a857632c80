import { listRemotePrinters } from '@/api/printing'
import { isSuccess } from '@/common/request'
import { getPrintType } from '@/domain/printType'
import { navigateTo, pageStack } from '@/runtime/navigation'
import { fetchOverlay } from '@/runtime/overlay'
import { hold } from '@/runtime/waiting'
import { readPower } from '@/store/session'
import { getActiveRemotePrint, printRemotely } from './remotePrint'
import type { PrintRequest, PrintRoute } from './request'
import { readPrinter } from './storedPrinter'

const RECEIPT: PrintRoute = { name: '蓝牙小票打印', value: '1' }
const REMOTE: PrintRoute = { name: '远程打印', value: '2' }
const DOT_MATRIX: PrintRoute = { name: '针式打印', value: '3' }

/** Called after a save, or by a print button: prints, lets the user choose how, or goes back. */
export async function navigateToPrint(request: PrintRequest = {}) {
  const { billNo, delta = 0, printType, isPrintBtn, printPowerList = [] } = request
  // The page of a saved bill lets nobody leave it before this.
  const page = pageStack().at(-1)!
  /** Without a print page, the way back after a save is one page shorter; at least one page closes. */
  const goBack = () => delta && page.close(Math.max(1, delta - 1))
  const isWanted = printType === undefined ? readPower().isPrintPreview !== 'N' : printType !== '0'
  if (!isWanted && !isPrintBtn) return goBack()
  if (!billNo) return openPrintPage('/pages/set/bluetooth', request)

  const btnList = await hold(findRoutes(request))
  if (!btnList) return goBack()
  if (btnList.length === 1 && !printPowerList.length) return openPrintPage('/pages/set/bluetooth', request)

  const full = { ...request, btnList, printPowerList }
  const isSent = await fetchOverlay<boolean>(() => import('@/components/PrintActionSheet.vue'), {
    btnList,
    printPowerList,
    // The sheet stays open under a print page.
    onChoose: (printBtnType: PrintRoute['value'], selection: string[]) =>
      print({ ...full, printBtnType, selection }, goBack),
  })
  // Closed by the user after a save: nothing is left to do on the page of the saved bill.
  if (isSent === false && !isPrintBtn && delta > 1) await page.close(delta - 1)
}

function print(request: PrintRequest, goBack: () => unknown) {
  if (request.printBtnType === '1') return openPrintPage('/pages/set/bluetooth', request)
  if (request.printBtnType === '3') return openPrintPage('/pages/set/needle', request)
  printRemotely(request).catch(() => {})
  return goBack()
}

async function openPrintPage(route: string, request: PrintRequest) {
  const page = await navigateTo(route)
  page.emit('defaultParams', request)
}

async function findRoutes({ billType, isHasData, isLabelBarCode }: PrintRequest): Promise<PrintRoute[]> {
  const routes = [RECEIPT]
  if (isHasData || isLabelBarCode) return routes
  const hasType = getPrintType(billType) !== undefined
  if ((hasType || billType === 'ZHDG') && (await isRemotePrinterListed())) routes.push(REMOTE)
  if (hasType && billType !== 'PHD' && billType !== 'ZHLD' && readPrinter('needle')) routes.push(DOT_MATRIX)
  return routes
}

/** A list that can't be read counts as no printer: the bill is saved, and the user must get on. */
async function isRemotePrinterListed() {
  const { id } = getActiveRemotePrint()
  if (!id) return false
  const answer = await listRemotePrinters().catch(() => undefined)
  return !!answer && isSuccess(answer) && answer.data.some((printer) => printer.id === id)
}
