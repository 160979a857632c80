/*
 * Copies finished bills into new ones and checks that unfinished bills come through unharmed. Each
 * test opens a bill of the past week with openOldBill and remembers its customer and goods, which
 * later tell the copy from the bill that was begun before. Copies open as further pages on top, so
 * the way back with goBack is part of what is tested. Waiting for a single visible page keeps
 * checks from reading one that is still sliding away.
 */
import type { Page } from '@playwright/test'
import {
  agree,
  button,
  chooseCustomer,
  findGoods,
  inTown,
  openBill,
  SHOP,
  startBill,
  takeGoods,
  WATER,
} from './bill.ts'
import { expect, openPage, test } from './company.ts'

test.use(inTown)

/**
 * One day in milliseconds.
 */
const DAY = 86_400_000
/** yyyy-mm-dd */
const daysAgo = (days: number) => new Date(Date.now() - days * DAY).toLocaleDateString('sv')

/** Finds the latest bill of a kind from the week before today. */
async function openOldBill(page: Page, billType: string) {
  // Seven days that end yesterday, so bills made today by the tests themselves are not picked up.
  const range = `beginDate=${daysAgo(7)}&endDate=${daysAgo(1)}`
  await openPage(page, `/pages/report/visitBillDetail?type=1&billType=${billType}&${range}`)
  // The row numbered 1: after the digit comes something that is no digit, which keeps out rows 10
  // to 19.
  await page.getByRole('button', { name: /^1 ?\D/ }).tap()
  await expect(button(page, '操作')).toBeVisible()
  const customer = await page.getByRole('heading', { level: 2 }).first().textContent()
  const goods = await page.getByRole('heading', { level: 3 }).first().textContent()
  return { customer: customer!, goods: goods! }
}

/**
 * Exact, because 复制 is also a part of 红冲并复制. The helper button would accept either.
 */
const word = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
async function operate(page: Page, name: string) {
  await button(page, '操作').tap()
  await word(page, name).tap()
}

/** The page on top, when no other one is still on its way. */
async function top(page: Page) {
  // Two pages are visible while one slides over the other. The locator that is returned looks the
  // page up again at each use.
  const open = page.locator('[data-route]:visible')
  await expect(open).toHaveCount(1)
  return open
}

/** Closes pages, until the one with the last title is on top. */
async function goBack(page: Page, ...titles: string[]) {
  // One page is closed per title, and each title names the page that should appear next, so they
  // are listed from the top down.
  for (const name of titles) {
    await button(page, '返回').tap()
    await expect(page.getByRole('heading', { name, exact: true })).toBeVisible()
    await top(page)
  }
}

test("last week's bill is copied while another one is unfinished, and both survive", async ({
  page,
  company,
}) => {
  test.slow()
  await company.signIn(page, 'sales')
  await startBill(page)
  await expect(page.getByText(WATER)).toBeVisible()
  await goBack(page, '工作台')

  const { customer, goods } = await openOldBill(page, 'ZHD')
  // Makes the query for goods fail, so that the copy opens with its customer but without goods
  // until the retry.
  await company.control({ path: 'selectItemListAPP', code: 500 })
  await operate(page, '复制')
  await expect(button(page, customer)).toBeVisible()
  // Without its goods nobody knows what the copy comes to.
  await button(page, '点击重试').tap()
  // Settling is offered once the goods are there and the total is known.
  await expect(button(page, '结账')).toBeVisible()
  await expect((await top(page)).getByText(goods)).toBeVisible()
  await goBack(page, '综合录单', '单据查询', '工作台')

  await openBill(page)
  // The copy was left unfinished as well, and it is the one that comes back here.
  await expect(button(page, customer)).toBeVisible()
  await expect(page.getByText(goods)).toBeVisible()
  await button(page, '更多').tap()
  await page.getByRole('menu').getByText('清空数据').tap()
  await agree(page, '你确定要清空数据么？')
  await expect(page.getByText(goods)).toBeHidden()
  // The button bears the name of the customer chosen so far, hence the third argument. Going back
  // to the first shop must bring up the bill that was begun there.
  await chooseCustomer(page, SHOP, customer)
  await expect(page.getByText(WATER)).toBeVisible()
})

test('who goes back while a copy is on its way finds none', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await openOldBill(page, 'ZHD')
  // Holds the copy back for 1.5 seconds, so there is time to leave.
  await company.control({ path: 'selectCopyPermission', delay: 1500 })
  await operate(page, '复制')
  // Leaving makes sense only while the copy is under way, so that is made sure of first.
  await expect(page.getByRole('main').locator('[aria-busy]')).toBeVisible()
  await page.goBack()
  // It would be there by now.
  await page.waitForTimeout(2000)
  // The wait was longer than the delay, and still the details are on top: the late answer has not
  // opened the copy.
  await expect(await top(page)).toHaveAttribute('data-route', 'pages/report/compositeBillDetail')
  await goBack(page, '单据查询')
  await button(page, '返回').tap()
  await openBill(page)
  // Nor was the copy kept in secret, for a new bill still asks for its customer.
  await expect(button(page, '请选择客户')).toBeVisible()
})

test('a bill is struck and copied, once', async ({ page, company }) => {
  test.slow()
  await company.signIn(page, 'boss')
  const { goods } = await openOldBill(page, 'XSD')
  // One command does both: it strikes the bill and opens a copy with the same goods.
  await operate(page, '红冲并复制')
  await agree(page, /红冲/)
  await expect(button(page, '添加')).toBeVisible()
  await expect((await top(page)).getByText(goods)).toBeVisible()

  await goBack(page, '销售单')
  await expect((await top(page)).getByText('已红冲')).toBeVisible()
  await button(page, '操作').tap()
  // The exact name matters here, as the combined command would otherwise pass for a plain copy.
  await expect(word(page, '复制')).toBeVisible()
  // The pattern covers striking alone and striking with a copy. Neither may be offered for a bill
  // that has been struck already.
  await expect(page.getByRole('button', { name: /红冲/ })).toBeHidden()
})

test('a copy above a bill can have goods in every part, and below waits the bill of its own customer', async ({
  page,
  company,
}) => {
  test.slow()
  await company.signIn(page, 'sales')
  // This bill stays open underneath while the older one is looked up and copied above it.
  await startBill(page)
  const { customer, goods } = await openOldBill(page, 'ZHD')
  await operate(page, '复制')
  await expect(button(page, customer)).toBeVisible()
  await expect((await top(page)).getByText(goods)).toBeVisible()
  // It has the warehouses of its own lines only; the usual ones come in.
  await page.getByRole('tab', { name: '换货' }).last().tap()
  // Adds goods to a part that the copied bill may not have used.
  await (await findGoods(page, WATER)).getByRole('checkbox').tap()
  await takeGoods(page)
  await expect((await top(page)).getByText(WATER)).toBeVisible()

  await goBack(page, '综合录单', '单据查询')
  // This step has no title to wait for: what lies below is the first bill, known by its shop.
  await button(page, '返回').tap()
  await expect(button(page, SHOP)).toBeVisible()
  // The check needs a single line on the page, so goods of the copy that slipped into this bill
  // would make it fail.
  await expect((await top(page)).getByRole('article')).toContainText(WATER)
})
