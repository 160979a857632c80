import type { Page } from '@playwright/test'
import { madeUpBluetooth, type DemoPrinter } from '../demo/printer/bluetooth.ts'
import { madeUpSerial } from '../demo/printer/serial.ts'
import { button } from './bill.ts'
import { expect, openPage, test, type Company } from './company.ts'

interface Bill {
  billNo: string
  billType: string
}

const ordersOf = async (company: Company, count: number) =>
  (await company.control<Bill[]>({ savedBills: 'XSD' }))
    .slice(0, count)
    .map(({ billNo, billType }) => ({ billNo, billType }))

/** Printers are slow. */
const PATIENTLY = { timeout: 60_000 }

/** As the pages do that have something to print. */
async function openPrintPage(page: Page, route: string, request: object) {
  await page.evaluate(
    `navigateTo('${route}').then((page) => page.emit('defaultParams', ${JSON.stringify(request)}))`,
  )
  await expect(page.locator('[data-route]:visible')).toHaveCount(1)
}

/** Takes the paper; gives the numbers of the bills on it. */
async function tearOff(page: Page, count: number) {
  const paper = page.getByRole('dialog').filter({ hasText: '撕下小票' })
  // The paper is shown whenever the printer rests.
  await expect(paper.getByText('打印时间')).toHaveCount(count)
  const text = await paper.textContent()
  await button(page, '撕下小票').tap()
  return text!
}

test('of ten bills six are printed when the printer vanishes; going on prints the other four', async ({
  page,
  company,
}) => {
  test.slow()
  const counted: string[][] = []
  page.on('request', (request) => {
    if (request.url().includes('updateBatchPrintCount'))
      counted.push(request.postDataJSON().billInfoList.map(({ billNo }: Bill) => billNo))
  })
  await page.addInitScript(madeUpBluetooth)
  await company.signIn(page, 'driver')
  const billList = await ordersOf(company, 10)
  const numbers = billList.map(({ billNo }) => billNo)
  await openPrintPage(page, '/pages/set/bluetooth', { isBatch: true, isPrintBtn: true, billList })
  await expect(page.getByRole('region', { name: '小票' })).toHaveCount(10)

  const connect = async () => {
    await button(page, '连接打印机').tap()
    await button(page, '演示打印机58mm').tap()
    await expect(button(page, '断开链接')).toBeVisible()
  }
  await connect()
  await page.evaluate(() => {
    const { demoPrinter } = window as unknown as { demoPrinter: DemoPrinter }
    demoPrinter.receiptsLeft = 6
  })
  await button(page, '打印').tap()
  await expect(page.getByText('已打印6张')).toBeVisible(PATIENTLY)
  const first = await tearOff(page, 6)
  expect(numbers.filter((number) => first.includes(number))).toEqual(numbers.slice(0, 6))

  await connect()
  await button(page, '继续打印剩余4张').tap()
  await expect(page.getByText('已打印6张')).toBeHidden(PATIENTLY)
  const second = await tearOff(page, 4)
  expect(numbers.filter((number) => second.includes(number))).toEqual(numbers.slice(6))
  expect(counted).toEqual([numbers.slice(0, 6), numbers.slice(6)])
})

test('a form is printed on the dot-matrix printer that is chosen in the list of paired ones', async ({
  page,
  company,
}) => {
  await page.addInitScript(madeUpBluetooth)
  await page.addInitScript(madeUpSerial)
  await company.signIn(page, 'sales')
  const [bill] = await ordersOf(company, 1)
  await openPrintPage(page, '/pages/set/needle', bill!)
  await expect(page.getByRole('cell', { name: '商品名称' })).toBeVisible()

  await button(page, '连接打印机').tap()
  await button(page, /仓库打印机/).tap()
  await expect(page.getByRole('status')).toHaveText('设备连接失败')
  await button(page, /^演示针式打印机/).tap()
  const paper = page.getByRole('dialog').filter({ hasText: '撕下小票' })
  await expect(paper).toContainText(bill!.billNo)
  await expect(paper).toContainText('客户签字')
})

test('the printer of the office is chosen, and left again', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await openPage(page, '/pages/set/remotePrint')
  const [office, house] = ['办公室打印机', '总仓发货打印机'].map((name) => page.getByRole('switch', { name }))
  await office!.tap()
  await house!.tap()
  await expect(office!).not.toBeChecked()
  await button(page, '返回').tap()
  await openPage(page, '/pages/set/remotePrint')
  await expect(house!).toBeChecked()
  await house!.tap()
  await expect(house!).not.toBeChecked()
  await button(page, '返回').tap()
  await openPage(page, '/pages/set/remotePrint')
  await expect(office!).toBeVisible()
  await expect(house!).not.toBeChecked()
})
