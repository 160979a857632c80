/*
 * Prints bills on a made-up Bluetooth printer or as a remote task, and compares the paper with
 * what the app shows. The helpers build on each other: `sell` leads to the print page, `connect`
 * pairs the printer there, and `print` returns the text of the paper. A printer has to be
 * connected before `print` is called.
 */
import type { Page } from '@playwright/test'
import { madeUpBluetooth, type DemoPrinter } from '../demo/printer/bluetooth.ts'
import { button, inTown, settle, SHOP, startBill, WATER } from './bill.ts'
import { expect, openPage, test } from './company.ts'

test.use(inTown)

/** From the cart to the paper that follows a saved bill. */
async function sell(page: Page) {
  await settle(page)
  await button(page, '结账').tap()
  await button(page, '提交').tap()
}

async function connect(page: Page) {
  await button(page, '连接打印机').tap()
  await button(page, '演示打印机58mm').tap()
  await expect(button(page, '断开链接')).toBeVisible()
}

/** Prints, and takes the paper. */
async function print(page: Page) {
  // Anchored at both ends, so that 远程打印 and 连接打印机 don't match.
  await button(page, /^打印$/).tap()
  const paper = page.getByRole('dialog').filter({ hasText: '撕下小票' })
  await expect(paper).toContainText('打印时间')
  // Read before the tap below takes the paper away.
  const text = await paper.textContent()
  await button(page, '撕下小票').tap()
  return text
}

test('a sold bill is printed on the way that the salesman chooses, and the next bill begins', async ({
  page,
  company,
}) => {
  // The printer that he chose some day.
  await page.addInitScript(() => localStorage.setItem('remotePrint', '{"id":"701"}'))
  await company.signIn(page, 'sales')
  await startBill(page)
  await sell(page)

  await expect(page.getByText('打印选择')).toBeVisible()
  await button(page, '远程打印').tap()
  await expect(page.getByRole('status')).toHaveText('创建打印任务成功，请勿重复提交')
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
})

test('the paper says what the preview said, and a copy is counted when all of it is printed', async ({
  page,
  company,
}) => {
  test.slow()
  // An init script reaches just the documents loaded after it was added, so it comes before the
  // sign-in.
  await page.addInitScript(madeUpBluetooth)
  await company.signIn(page, 'sales')
  await startBill(page)
  // These texts are looked for twice: as whole texts in the preview, then as parts of the paper.
  const said = [`1. ${WATER}(550ml×24瓶)`, '1箱', '40.00元/箱', '小计：40.00']
  await button(page, '打印').tap()
  for (const text of said) await expect(page.getByText(text, { exact: true })).toBeVisible()
  await button(page, '返回').tap()

  await sell(page)
  await connect(page)
  // It vanishes in the middle of the first receipt.
  await page.evaluate(() => {
    const { demoPrinter } = window as unknown as { demoPrinter: DemoPrinter }
    demoPrinter.vanishesAfter = 300
  })
  // `print` would wait for a paper here, but this attempt breaks off.
  await button(page, /^打印$/).tap()
  await expect(page.getByRole('status')).toContainText('已断开')
  await connect(page)
  // The paper still says 第1次打印, so the broken attempt wasn't counted; after this whole one the
  // page moves on to 第2次打印.
  const paper = await print(page)
  for (const text of ['厦门鹭岛食品饮料配送有限公司', '第1次打印', ...said]) expect(paper).toContain(text)
  await expect(page.getByText('第2次打印')).toBeVisible()

  await button(page, '返回').tap()
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
})

test('a bill that was printed says so, and so does the list below it', async ({ page, company }) => {
  // The answer is the number of the new bill, by which its row is found in the list.
  const saleNo = await company.control<string>({ debt: 40, customerName: SHOP })
  await page.addInitScript(madeUpBluetooth)
  await company.signIn(page, 'boss')
  await openPage(page, '/pages/report/visitBillDetail?type=1&title=历史单据')
  await page.getByRole('tab', { name: /^销售类\d/ }).tap()
  const row = page.getByRole('button', { name: saleNo })
  await expect(row).toContainText('未打印')
  await row.tap()
  await expect(page.getByText('未打印').last()).toBeVisible()
  await button(page, /^打印$/).tap()
  await connect(page)
  await print(page)
  await expect(page.getByText('第2次打印')).toBeVisible()
  // The first step back shows the bill and the second one the list; both must have changed from
  // 未打印 to 已打印.
  await page.goBack()
  await expect(page.getByText('已打印').last()).toBeVisible()
  await page.goBack()
  await expect(row).toContainText('已打印')
})
