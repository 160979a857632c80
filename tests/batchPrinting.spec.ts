/*
 * Prints to made-up printers that are put into the page before the app starts, and reads the
 * result off the paper they give out. The first test breaks off a batch after six receipts and
 * compares three things: the orders that were accepted, the numbers on each paper and the print
 * counts sent to the server. The others print a form over a serial printer and check that one
 * office printer at most stays chosen.
 */
import type { Page } from '@playwright/test'
import { madeUpBluetooth, type DemoPrinter } from '../demo/printer/bluetooth.ts'
import { madeUpSerial } from '../demo/printer/serial.ts'
import { agree, button } from './bill.ts'
import { expect, openPage, test, type Company } from './company.ts'

/**
 * Has the server make the orders and gives their numbers, in the order that the slices below rely
 * on.
 */
const ordersOf = (company: Company, count: number) =>
  company.control<string[]>({ orders: count, state: 'A', billType: 'XSY' })

/** Printers are slow. */
const PATIENTLY = { timeout: 60_000 }

/** Takes the paper; gives the numbers of the bills on it. */
async function tearOff(page: Page, count: number) {
  const paper = page.getByRole('dialog').filter({ hasText: '撕下小票' })
  // The paper is shown whenever the printer rests.
  await expect(paper.getByText('打印时间')).toHaveCount(count)
  // Read before the tap, since tearing off takes the paper away.
  const text = await paper.textContent()
  await button(page, '撕下小票').tap()
  return text!
}

test('of ten orders just taken six are printed when the printer vanishes; going on prints the other four', async ({
  page,
  company,
}) => {
  test.slow()
  const counted: string[][] = []
  page.on('request', (request) => {
    // Keeps one list per request, so the end of the test can tell how many updates were sent and
    // which bills each of them held.
    if (request.url().includes('updateBatchPrintCount'))
      counted.push(request.postDataJSON().billInfoList.map(({ billNo }: { billNo: string }) => billNo))
  })
  // An init script takes effect when a document is created, so it has to be added before signing
  // in opens the app.
  await page.addInitScript(madeUpBluetooth)
  const numbers = await ordersOf(company, 10)
  // Only rows in sight are there.
  await page.setViewportSize({ width: 390, height: 3000 })
  await company.signIn(page, 'driver')
  await openPage(page, '/pages/functions/delivery/deliveryList')
  for (const number of numbers) await page.getByRole('checkbox', { name: number }).tap()
  await page.getByRole('checkbox', { name: '并打印' }).tap()
  await button(page, '接单(10)').tap()
  await agree(page, '你确定要接单么？')
  await expect(page.getByRole('region', { name: '小票' })).toHaveCount(10)

  // Needed twice, as the printer is gone after the sixth receipt and has to be connected again.
  const connect = async () => {
    await button(page, '连接打印机').tap()
    await button(page, '演示打印机58mm').tap()
    await expect(button(page, '断开链接')).toBeVisible()
  }
  await connect()
  // Set on the connected printer inside the page: it gives six receipts and then vanishes, in the
  // middle of the ten.
  await page.evaluate(() => {
    const { demoPrinter } = window as unknown as { demoPrinter: DemoPrinter }
    demoPrinter.receiptsLeft = 6
  })
  await button(page, '打印').tap()
  await expect(page.getByText('已打印6张')).toBeVisible(PATIENTLY)
  const first = await tearOff(page, 6)
  // Keeps the numbers that are found on the paper. They must be the first six, so none was
  // skipped; the order on the paper itself is not compared.
  expect(numbers.filter((number) => first.includes(number))).toEqual(numbers.slice(0, 6))

  await connect()
  await button(page, '继续打印剩余4张').tap()
  await expect(page.getByText('已打印10张')).toBeVisible(PATIENTLY)
  const second = await tearOff(page, 4)
  expect(numbers.filter((number) => second.includes(number))).toEqual(numbers.slice(6))
  // Six bills are counted after the first run and four after the second. A bill counted twice, or
  // one that never came out of the printer, would break this.
  expect(counted).toEqual([numbers.slice(0, 6), numbers.slice(6)])
})

test('a form is printed on the dot-matrix printer that is chosen in the list of paired ones', async ({
  page,
  company,
}) => {
  await page.addInitScript(madeUpBluetooth)
  await page.addInitScript(madeUpSerial)
  const [billNo = ''] = await ordersOf(company, 1)
  // A form comes from elsewhere: nothing of it may load or run.
  const trap = `<img src='/trap'><p style='background:url(/trap)'></p>`
  // Collects the address of every request from here on. A picture or a background that loads from
  // the form would appear in it.
  const loaded: string[] = []
  page.on('request', (request) => loaded.push(request.url()))
  // Lets the real form through with its status and headers, and puts the two probes in front of
  // its first heading.
  await page.route('**/printsetCustomized/**', async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, body: (await response.text()).replace('<h3', `${trap}<h3`) })
  })
  await company.signIn(page, 'sales')
  // As the pages do that have something to print.
  await page.evaluate(
    `navigateTo('/pages/set/needle').then((page) =>
      page.emit('defaultParams', { billType: 'XSY', billNo: '${billNo}' }))`,
  )
  // The form has to be drawn before it can be printed.
  await expect(page.getByRole('cell', { name: '商品名称' })).toBeVisible()

  await button(page, '连接打印机').tap()
  // This paired printer cannot be reached. The list must stay usable, so that another one can be
  // picked right after the failure.
  await button(page, /仓库打印机/).tap()
  await expect(page.getByRole('status')).toHaveText('设备连接失败')
  await button(page, /^演示针式打印机/).tap()
  // Who leaves now still gets the whole paper.
  await expect(page.getByText('打印中')).toBeVisible()
  await page.goBack()
  const paper = page.getByRole('dialog').filter({ hasText: '撕下小票' })
  await expect(paper).toContainText(billNo)
  // The signature line is looked for besides the bill number, to show that printing went on after
  // the page was left.
  await expect(paper).toContainText('客户签字')
  // Checked last, when the form has been both shown and printed.
  expect(loaded.filter((url) => url.includes('trap'))).toEqual([])
})

test('the printer of the office is chosen, and left again', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await openPage(page, '/pages/set/remotePrint')
  const [office, house] = ['办公室打印机', '总仓发货打印机'].map((name) => page.getByRole('switch', { name }))
  await office!.tap()
  // Choosing the second printer must release the first.
  await house!.tap()
  await expect(office!).not.toBeChecked()
  await button(page, '返回').tap()
  // Opened anew, to see that the choice was kept and not just drawn.
  await openPage(page, '/pages/set/remotePrint')
  await expect(house!).toBeChecked()
  await house!.tap()
  await expect(house!).not.toBeChecked()
  await button(page, '返回').tap()
  await openPage(page, '/pages/set/remotePrint')
  // Once the list is there, an unticked switch means that nothing is chosen, and not that the page
  // is still loading.
  await expect(office!).toBeVisible()
  await expect(house!).not.toBeChecked()
})
