/*
 * Sells goods from a salesman's vehicle and checks that the stock list, the flow of the goods and
 * the printed slip agree. The count is read before the sale, and later steps expect two boxes
 * less. The flow then leads to the bill and back, and a made-up printer shows the slip as a
 * dialog.
 */
import type { Page } from '@playwright/test'
import { madeUpBluetooth } from '../demo/printer/bluetooth.ts'
import { button, WATER } from './bill.ts'
import { expect, test } from './company.ts'

const VAN = '林小燕车仓'

/** How many boxes of a goods the list tells. */
async function boxesOf(page: Page) {
  // Searches anew at each call, so that polling sees fresh stock.
  await button(page, '查询').tap()
  const row = page.getByRole('button', { name: WATER })
  await expect(row).toBeVisible()
  // Only full boxes count: "12箱3瓶" gives 12.
  return Number(/(\d+)箱/.exec((await row.textContent())!)![1])
}

test('what a salesman sells leaves his vehicle, and its flow leads to the bill', async ({
  page,
  company,
}) => {
  test.slow()
  // Has to be added before the page loads, since init scripts run ahead of the page's own.
  await page.addInitScript(madeUpBluetooth)
  await company.signIn(page, 'sales')
  await button(page, '工作台').tap()

  // The totals keep failing until mended is sent. Meanwhile a dash must stand in their place, not
  // a 0 that could be taken for empty stock.
  await company.control({ path: 'selectMasterSumByParam', times: 99, code: 500, message: '合计暂不可用' })
  await button(page, '车辆库存').tap()
  await expect(page.getByText('合计加载失败')).toBeVisible()
  await expect(page.getByRole('button', { name: '有货商品 –' })).toBeVisible()
  await expect(page.locator('dl').filter({ hasText: '货值' })).toContainText(/货值\s*–/)
  await company.control({ mended: true })

  await page.getByPlaceholder('请输入商品').fill(WATER)
  const before = await boxesOf(page)
  await expect(page.getByRole('button', { name: '有货商品 1' })).toBeVisible()
  await company.control({ sold: 2, itemName: WATER, warehouseName: VAN })
  await expect.poll(() => boxesOf(page)).toBe(before - 2)

  await page.getByRole('button', { name: WATER }).tap()
  await expect(page.getByRole('article').filter({ hasText: '期末' })).toContainText(`${before - 2}箱`)
  await page.getByRole('tab', { name: '库存明细' }).tap()
  const sale = page.getByRole('article').filter({ hasText: '销售单' }).first()
  await expect(sale).toContainText('-2箱')
  // The number is kept to prove that the page opened next is this very bill.
  const [billNo] = /XSD\d+/.exec((await sale.textContent())!)!
  await sale.tap()
  await expect(page.getByRole('heading', { name: '销售单' })).toBeVisible()
  await expect(page.getByText(billNo).last()).toBeVisible()
  await button(page, '返回').tap()
  await expect(page.getByRole('heading', { name: '商品库存详情' })).toBeVisible()
  await button(page, '返回').tap()
  await expect(page.getByRole('heading', { name: '车辆库存' })).toBeVisible()

  await button(page, '打印').tap()
  await button(page, '连接打印机').tap()
  await button(page, '演示打印机58mm').tap()
  await button(page, /^打印$/).tap()
  const paper = page.getByRole('dialog').filter({ hasText: '撕下小票' })
  await expect(paper).toContainText(`${VAN}库存`)
  await expect(paper).toContainText(WATER)
})
