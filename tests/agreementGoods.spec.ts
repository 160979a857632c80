/*
 * Walks through agreements whose periods are paid out in goods, from signing one to handing goods
 * over. Each test signs in, opens a shop's list with openAgreements and works on it with locators
 * that look up the page anew at every use, so the same name still fits after a page was left and
 * reopened. The company fixture stands for the server: through its control method a test arranges
 * faults and reads back the bills that were saved. The first test needs its steps in order,
 * because a later period opens once the former is paid.
 */
import type { Page } from '@playwright/test'
import type { Bill } from '../demo/company/book.ts'
import { agree, button, inTown, OTHER_SHOP } from './bill.ts'
import { expect, openPage, test } from './company.ts'

// Grants geolocation and a fixed position to every test here, so the shop list does not depend on
// where the tests run.
test.use(inTown)
// Triples the time limit of each test in the file.
test.beforeEach(() => test.slow())

/**
 * A string has to match the whole message; a RegExp may match a part of it.
 */
const told = (page: Page, text: string | RegExp) => expect(page.getByRole('status')).toHaveText(text)
/**
 * Pages that were left open underneath may keep cards of their own. Without the filter they would
 * spoil the counts and the positions given to nth.
 */
const cards = (page: Page) => page.getByRole('article').filter({ visible: true })
const field = (page: Page, name: string) =>
  page.getByLabel(name, { exact: true }).filter({ visible: true }).last()

/**
 * Returns once the list can be used, so callers may tap straight away.
 */
async function openAgreements(page: Page, shop: string) {
  await openPage(page, 'pages/functions/signList?order=9')
  await page.getByRole('article').getByText(shop).tap()
  await expect(button(page, '新签协议')).toBeVisible()
}

/** So many boxes of a goods of the list on top. */
async function take(page: Page, at: number, boxes: number) {
  const popup = page.getByRole('dialog')
  // A popup that is still open is used again, and then the position is ignored. That is how a
  // refused amount gets corrected. isVisible does not wait, so between two different goods the
  // caller must first see the popup gone.
  if (!(await popup.isVisible())) await cards(page).nth(at).getByText(/\S/).first().tap()
  await popup.getByLabel('箱数量', { exact: true }).fill(String(boxes))
  await popup.getByRole('button', { name: '确定' }).tap()
}

test('a period takes as many boxes of a pool as it holds, and an order that is refused gives it back', async ({
  page,
  company,
  browser,
}) => {
  await company.signIn(page, 'sales')
  await openAgreements(page, '鹭江顺兴生鲜超市')
  // Found by its text at every use, so it also serves after the payments below have changed the
  // card.
  const pool = cards(page).filter({ hasText: '进场费' })
  await expect(pool).toContainText('已兑付3期')
  await pool.getByRole('button').first().tap()

  await button(page, '选择商品').tap()
  await expect(page.getByText('指定某几类商品')).toBeVisible()
  await take(page, 0, 3)
  await expect(page.getByRole('dialog')).toBeHidden()
  // With 3 boxes taken, 3 more would make 6 where the period holds 5. The popup stays open on the
  // refusal, and the next call fills in 2, which makes 5.
  await take(page, 2, 3)
  await told(page, '本期最多兑付5大')
  await take(page, 2, 2)
  await expect(page.getByRole('dialog')).toBeHidden()
  await button(page, '确定').tap()

  // The answer is lost. The next period begins with nothing.
  await button(page, '提交').tap()
  await expect(page.getByRole('dialog')).toContainText('本期兑付数量5大')
  await company.control({ path: 'saveCommoditySalDocketHead', isLost: true })
  // Two quick taps on top of the lost answer: neither may lead to a second bill.
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).dblclick()
  await agree(page, '提交结果未知')
  // Three periods were paid at the start. The fourth counts although its answer never came, so the
  // form has moved on to the fifth.
  await expect(page.getByText('本次兑付为第5期兑付')).toBeVisible()
  await expect(cards(page)).toHaveCount(0)
  // Bills without lines are left out, so what remains are handovers of goods. A second saved bill
  // would show up as another inner list beside [3, 2].
  const given = (await company.control<Bill[]>({ savedBills: 'FHD' })).filter(({ lines }) => lines.length)
  expect(given.map(({ lines }) => lines.map(({ salUnitQty }) => salUnitQty))).toEqual([[3, 2]])

  await page.getByRole('radio', { name: '订单还货' }).tap()
  // Goods for an order depend on the warehouse, so asking for them before one is chosen gives a
  // message instead of the list.
  await button(page, '选择商品').tap()
  await told(page, '请选择还货仓库')
  await button(page, '请选择仓库').tap()
  await page.getByText('鹭岛总仓').tap()
  await button(page, '选择商品').tap()
  await take(page, 0, 5)
  await button(page, '确定').tap()
  await button(page, '提交').tap()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await agree(page, '确定要兑付第5期么？')
  await told(page, '提交成功')
  // Three at the start, then the fourth and the fifth.
  await expect(pool).toContainText('已兑付5期')

  // The last saved order is the one just submitted; its number leads the driver to it.
  const { billNo } = (await company.control<Bill[]>({ savedBills: 'FOD' })).at(-1)!
  // A context of its own keeps the driver's session apart from the salesman's, whose page stays
  // open on the list of agreements.
  const driver = await (await browser.newContext()).newPage()
  await company.signIn(driver, 'driver')
  await openPage(driver, '/pages/functions/delivery/deliveryList')
  const order = driver.getByRole('article').filter({ hasText: billNo })
  await order.getByRole('checkbox').tap()
  await button(driver, '接单(1)').tap()
  await agree(driver, '你确定要接单么？')
  await expect(order).toHaveCount(0)
  await driver.getByRole('tab', { name: /待配送/ }).tap()
  await order.getByText(billNo).tap()
  await button(driver, '操作').tap()
  await button(driver, '拒收').tap()
  await agree(driver, '你确定要拒收么？')
  await expect(order).toHaveCount(0)

  // Back on the salesman's page: the refusal has opened the fifth period again.
  await pool.getByRole('button').first().tap()
  await expect(page.getByText('本次兑付为第5期兑付')).toBeVisible()
})

test('fixed goods are handed over once they are known, and one of them may be left out', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'sales')
  await openAgreements(page, '鹭江顺兴生鲜超市')
  // They are read at once, and again for the user's own warehouse.
  await company.control({ path: 'mobile/selectItem', code: 1, message: '暂时无法查询', times: 2 })
  await cards(page).filter({ hasText: '堆头费' }).getByRole('button').first().tap()
  await expect(button(page, '点击重试')).toBeVisible()
  // Nobody taps the retry. Submitting alone has to lead from the failed reads to the question with
  // the full amount of 5.
  await button(page, '提交').tap()
  await expect(page.getByRole('dialog')).toContainText('本期兑付数量5大')
  await page.getByRole('dialog').getByRole('button', { name: '取消' }).tap()
  await expect(page.getByRole('dialog')).toBeHidden()

  // With 0 boxes the goods keeps its card, at a total of 0, but gets no line in the bill that is
  // saved.
  await take(page, 1, 0)
  await expect(cards(page).nth(1)).toContainText('合计￥0')
  await button(page, '提交').tap()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await told(page, '提交成功')
  const { lines } = (await company.control<Bill[]>({ savedBills: 'FHD' })).at(-1)!
  expect(lines).toHaveLength(2)
})

test('a template brings its range to another shop, and nothing else stays', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await openAgreements(page, OTHER_SHOP)
  await button(page, '新签协议').tap()
  await field(page, '标题').fill('糖果专架')
  await field(page, '陈列形式').tap()
  await page.getByText('堆头费', { exact: true }).last().tap()
  await field(page, '协议周期').fill('3')
  await page.getByRole('radio', { name: '兑货' }).tap()
  await expect(page.getByText('首次兑付日期')).toBeVisible()
  await field(page, '兑付周期').fill('3')
  await page.getByRole('tab', { name: '指定范围' }).tap()
  await button(page, '选择范围').tap()
  await button(page, '商品类别').tap()
  await button(page, '糖果巧克力').tap()
  await page.getByRole('checkbox', { name: '口香糖' }).tap()
  await button(page, '确定').tap()
  // The first digit must not be 0, so the text is not read before the range has some goods. The
  // locator is used again for the second shop.
  const count = page.getByText(/^已选[1-9]\d*种商品$/)
  const counted = await count.innerText()
  await button(page, '确定').tap()
  await button(page, '确定').tap()
  await field(page, '每期兑付数量').fill('5')
  await field(page, '费用总额').fill('300')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  // Three periods of 5 make 15.
  await expect(page.getByText('共15大')).toBeVisible()
  await page.getByRole('switch').tap()
  await field(page, '模板名称').fill('糖果模板')
  await button(page, '提交').tap()
  await told(page, '提交成功')

  await openAgreements(page, '鹭江顺兴生鲜超市')
  await button(page, '新签协议').tap()
  // Typed so that there is something for the template to wipe out.
  await field(page, '备注').fill('不要的')
  await button(page, '模板').tap()
  await page.getByText('糖果模板').tap()
  await agree(page, '使用此模板将清空所有已填选项')
  await expect(field(page, '标题')).toHaveValue('糖果专架')
  await expect(field(page, '备注')).toHaveValue('')
  // Opens the range that came with the template; it must count as many goods as it did in the
  // first shop.
  await button(page, /共15大/).tap()
  await button(page, '选择范围').tap()
  await expect(count).toHaveText(counted)
})
