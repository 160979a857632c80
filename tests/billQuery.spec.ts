/*
 * Finds saved bills in the history and opens them from there. A walk either saves a sale through
 * the pages, has the control make one with a debt, or takes what the company already has. It then
 * goes to a tab, perhaps narrows the list by number or customer, and opens a card. Where a bill is
 * struck, by the owner or behind the page's back, the same card in the list must show its new
 * status afterwards.
 */
import type { Page } from '@playwright/test'
import { button, inTown, settle, SHOP, startBill, WATER } from './bill.ts'
import { expect, openPage, test, type Company } from './company.ts'

test.use(inTown)
// Without rights for each menu nothing is printed after a save.
test.beforeEach(({ company }) => company.control({ settings: { enterpriseVersion: 99 } }))

interface Saved {
  billNo: string
  bills: { billNo: string; billType: string; billStatus: string }[]
}
/** The latest composite bill with an approved sale. */
async function lastSale(company: Company) {
  // A composite bill without an approved sale gives an empty array, which flatMap drops. The
  // others give two numbers, because the history lists the composite bill and its sale under
  // separate ones.
  const sales = (await company.control<Saved[]>({ savedBills: true })).flatMap(({ billNo, bills }) => {
    const sale = bills.find(({ billType, billStatus }) => billType === 'XSD' && billStatus === 'B')
    return sale ? { billNo, saleNo: sale.billNo } : []
  })
  // The last in the list counts as the latest. With no such sale this is undefined, and the caller
  // fails as it takes it apart.
  return sales.at(-1)!
}

const HISTORY = '/pages/report/visitBillDetail?type=1&title=历史单据'
/**
 * A count may follow the name, as in 销售类 12 or 销售类 99+, while the anchors keep out longer names.
 * The name goes into the pattern as it is, so it must not hold special characters.
 */
const tab = (page: Page, name: string) => page.getByRole('tab', { name: new RegExp(`^${name}( ?[\\d+]+)?$`) })
/** The card that stands first under a tab. */
const first = (page: Page) => page.getByRole('button', { name: /^1 ?\D/ })
const title = (page: Page, text: string) => page.getByRole('heading', { name: text, exact: true })

test('a salesman finds the bill that he has just saved, with its goods, payment and photo', async ({
  page,
  company,
}) => {
  test.slow()
  await company.signIn(page, 'sales')
  await startBill(page)
  await settle(page)
  await button(page, '现款').tap()
  await page.getByRole('textbox', { name: '现款' }).fill('40')
  // A small one is stored quickly.
  const buffer = await page.screenshot({ clip: { x: 0, y: 0, width: 40, height: 40 } })
  // The listener has to be there before the tap that opens the chooser.
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('附件选择').tap()
  await (await chooser).setFiles({ name: 'photo.png', mimeType: 'image/png', buffer })
  // The photo must have been taken over before the bill is submitted, or it would not be among the
  // attachments below.
  await expect(page.getByRole('button', { name: /^查看图片/ })).toBeVisible()
  await button(page, '结账').tap()
  await button(page, '提交').tap()
  // The emptied bill tells that the save is through; asking for the latest sale earlier could give
  // an older one.
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
  const { billNo, saleNo } = await lastSale(company)

  await button(page, '更多').tap()
  await page.getByRole('menu').getByText('历史单据').tap()
  await tab(page, '综合单据').tap()
  // Under this tab the card bears the number of the composite bill, and under 销售类 that of the
  // sale.
  await expect(first(page)).toContainText(billNo)
  await first(page).tap()
  await expect(title(page, '综合录单')).toBeVisible()
  await expect(page.getByText(WATER)).toBeVisible()
  await page.goBack()

  await tab(page, '销售类').tap()
  await expect(first(page)).toContainText(saleNo)
  await first(page).tap()
  await expect(title(page, '销售单')).toBeVisible()
  await expect(page.getByText(WATER)).toBeVisible()
  await button(page, '展开').tap()
  await expect(button(page, '附件:(1)')).toBeVisible()
  await page.getByRole('tab', { name: '收款详情' }).tap()
  await expect(page.getByText(/^实收：/)).toContainText('40元')
})

test('the owner finds a bill by customer or number, strikes it, and the list says so where it stands', async ({
  page,
  company,
}) => {
  test.slow()
  // The control makes a sale of 40 that is still owed and returns its number.
  const saleNo = await company.control<string>({ debt: 40, customerName: SHOP })
  await company.signIn(page, 'boss')
  await openPage(page, HISTORY)
  await tab(page, '销售类').tap()
  const panel = page.getByRole('button', { name: /^更多筛选/ })
  await panel.tap()
  await button(page, '单号').tap()
  // Six characters from the end are enough, so the search goes by a part of the number.
  await page.getByPlaceholder('请输入').fill(saleNo.slice(-6))
  // The first tap confirms the number, the second the filters as a whole.
  await button(page, '确定').tap()
  await button(page, '确定').tap()
  await expect(page.getByText('单据：1条')).toBeVisible()
  const card = page.getByRole('button', { name: saleNo })
  await expect(card).toContainText(SHOP)

  await panel.tap()
  // The number is cleared, so that the customer alone has to find the bill.
  await button(page, '清除').tap()
  await panel.tap()
  await button(page, '客户名称').tap()
  await page.getByPlaceholder('请输入搜索内容').fill(SHOP)
  await button(page, '搜索').tap()
  await page.getByRole('checkbox', { name: SHOP }).tap()
  await button(page, '确定').tap()
  await expect(page.getByText(`客户名称：${SHOP}`)).toBeVisible()
  await expect(card).toContainText('已审核')

  await card.tap()
  await button(page, '操作').tap()
  await page.getByRole('button', { name: '红冲', exact: true }).tap()
  await button(page, '确定').tap()
  await expect(title(page, '历史单据')).toBeVisible()
  // The card is looked up by its number in the list as it was filtered, without opening the
  // history anew.
  await expect(card).toContainText('已红冲')
})

test('what somebody else has struck is struck no more, and the list says so', async ({ page, company }) => {
  const billNo = await company.control<string>({ debt: 40, customerName: SHOP })
  await company.signIn(page, 'boss')
  // The app's own request is caught for its headers, which the direct request below needs to act
  // for the same session. The wait must start before the page is opened.
  const asked = page.waitForRequest(/\/erpnew\//)
  await openPage(page, HISTORY)
  await tab(page, '销售类').tap()
  const card = page.getByRole('button', { name: billNo })
  await expect(card).toContainText('已审核')
  const { 'auth-uuid': uuid = '', 'x-cookie': cookie = '' } = (await asked).headers()
  // The bill is struck past the page, so the list still shows it as approved when the card is
  // tapped.
  const answer = await page.request.post('/Account/vehicleMobile/updateRedStrikVehicleMobile.html', {
    headers: { 'auth-uuid': uuid, 'x-cookie': cookie },
    form: { billNo, billType: 'XSD' },
  })
  expect((await answer.json()).code).toBe(0)
  await card.tap()
  await expect(page.getByText('已红冲').last()).toBeVisible()
  await button(page, '操作').tap()
  // The menu must be open before the strike is counted, or zero would be found too early.
  await expect(button(page, '复制')).toBeVisible()
  await expect(page.getByRole('button', { name: '红冲', exact: true })).toHaveCount(0)
  await button(page, '取消').tap()
  await page.goBack()
  // Going back is enough for the card to take over the status found on the bill.
  await expect(card).toContainText('已红冲')
})

test('bills are found without the order, the kinds and the numbers of the tabs', async ({
  page,
  company,
}) => {
  // These four fail repeatedly, and from before the sign-in on, so that no good answer can be had
  // beforehand. The cards must come regardless, and the totals alone offer another try.
  for (const path of ['selectBillTypeList', 'selectUserMenu', 'CountReport', 'ReportTotal'])
    await company.control({ path, code: 1, message: '暂时无法查询', times: 9 })
  await company.signIn(page, 'boss')
  await openPage(page, HISTORY)
  await tab(page, '销售类').tap()
  await expect(first(page)).toContainText('销售单')
  await expect(page.getByText('合计加载失败')).toBeVisible()
  // Ends the failures, so that the retry below can succeed.
  await company.control({ mended: true })
  await button(page, '点击重试').tap()
  await expect(page.getByText(/^单据：\d+条/)).toBeVisible()
})

test('a run from a vehicle leads to its bills', async ({ page, company }) => {
  await company.signIn(page, 'boss')
  await openPage(page, HISTORY)
  await tab(page, '车销').tap()
  await first(page).tap()
  await expect(title(page, '车销单')).toBeVisible()
  // The first sale among the bills of the run.
  await page.getByRole('button', { name: /^1 销售单/ }).tap()
  await expect(title(page, '销售单')).toBeVisible()
})
