/*
 * Takes a purchase from choosing supplier and warehouse through the goods list and cart to the
 * saved bill. The helpers each end by waiting for the state the next one needs: begin leaves one
 * goods in the list, add closes its dialog, openCart leaves one visible page. A boss then saves a
 * draft and approves it, while a keeper works without prices. The result is checked in the
 * company's own bills, not just on the page.
 */
import type { Page } from '@playwright/test'
import { agree, button } from './bill.ts'
import { expect, openPage, test, type Company } from './company.ts'

const SUPPLIER = '福建牧云乳业销售有限公司'
const HOUSE = '同安分仓'
const BEEF = '香当当经典手撕牛肉干 多口味 68g'

/**
 * Pages stay in the document one upon another, and the last visible one is taken as the top. Cards
 * are counted within it, so those beneath don't add to the number.
 */
const top = (page: Page) => page.locator('[data-route]:visible').last()
const cards = (page: Page) => top(page).getByRole('article')
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true }).last()
const told = (page: Page, text: string) => expect(page.getByRole('status')).toHaveText(text)
/**
 * The heading alone isn't enough: while pages change, two can be visible. Waiting for a single one
 * keeps the next step off the page that is leaving.
 */
const title = async (page: Page, name: string) => {
  await expect(page.getByRole('heading', { name, exact: true })).toBeVisible()
  await expect(page.locator('[data-route]:visible')).toHaveCount(1)
}

/** Begins a purchase, with one goods in its list. */
async function begin(page: Page) {
  await openPage(page, '/pages/functions/purchase/choosePurchase?type=1')
  await button(page, '供应商').tap()
  await page.getByText(SUPPLIER).last().tap()
  await expect(button(page, `供应商 ${SUPPLIER}`)).toBeVisible()
  await button(page, /仓库/).tap()
  await page.getByText(HOUSE, { exact: true }).last().tap()
  await expect(button(page, new RegExp(`仓库.*${HOUSE}`))).toBeVisible()
  await button(page, '确定').tap()
  await page.getByPlaceholder('请输入商品名称').fill(BEEF)
  // The search must have left one card, because add taps the cards as a single element and two
  // would throw.
  await expect(cards(page)).toHaveCount(1)
}

/**
 * The keys are the exact labels of the quantity fields, the values what is typed. It needs a list
 * of exactly one card and returns once the dialog is closed, so that it can't cover the next tap.
 */
async function add(page: Page, quantities: Record<string, string>) {
  await cards(page).tap()
  for (const [name, value] of Object.entries(quantities)) await field(page, name).fill(value)
  await button(page, '加入购物车').tap()
  await told(page, '加入购物车成功')
  await expect(page.getByRole('dialog')).toHaveCount(0)
}

async function openCart(page: Page) {
  await button(page, /^购物车/).tap()
  await expect(page.getByText('种商品：')).toBeVisible()
  await expect(page.locator('[data-route]:visible')).toHaveCount(1)
}

/**
 * Submitting opens a choice, and way is the name of the button to take there, such as a draft or
 * direct booking.
 */
async function save(page: Page, way: string) {
  await button(page, '提交').tap()
  await button(page, way).tap()
  await told(page, '提交成功')
}

interface SavedPurchase {
  billNo: string
  billStatus: string
  remark: string
  lines: { isLargess: string; salUnitQty: number }[]
}
/**
 * Counts on the newest bill being the last. With no bill saved, the result would be undefined in
 * spite of the type.
 */
const saved = async (company: Company) =>
  (await company.control<SavedPurchase[]>({ savedBills: 'CGD' })).at(-1)!

test('a purchase counts once it is approved, with its gift, its prize and its remark', async ({
  page,
  company,
}) => {
  test.slow()
  // Nothing is printed after a save.
  await company.control({ settings: { enterpriseVersion: 99 } })
  await company.signIn(page, 'boss')
  await begin(page)
  await add(page, { 箱数量: '3', 赠品箱数量: '1' })
  // What is looked for is looked for among the prizes, too.
  await page.getByRole('tab', { name: '兑奖' }).tap()
  await expect(cards(page)).toContainText(BEEF)
  await cards(page).tap()
  await field(page, '箱数量').fill('1')
  await button(page, '加入购物车').tap()
  await openCart(page)
  // The same goods stand in three lines, as bought, as gift and as prize, since each kind is kept
  // apart.
  await expect(cards(page)).toHaveCount(3)
  // 3 bought, 1 gift and 1 prize make the 5 large units; the middle and small ones stay at 0.
  await expect(top(page)).toContainText(/3种商品：5大0中0小，￥\d/)
  await button(page, '提交').tap()
  await title(page, '结算')
  await field(page, '备注').fill('周五到货')
  await field(page, '优惠金额').fill('1.5')
  await field(page, '应付款').fill('20')
  await save(page, '提交草稿')
  await title(page, '采购进货')
  const draft = await saved(company)
  expect([draft.billStatus, draft.remark]).toEqual(['A', '周五到货'])

  // What a report page would hand to the bill's page: the number of the draft, its type and the
  // one operation offered.
  const opened = { billNo: draft.billNo, billType: 'CGD', from: 'purchase', operationMenu: ['审核'] }
  // The script runs as text inside the app, where navigateTo is found. JSON.stringify writes the
  // object into it as a literal, because the test's own variables don't exist there.
  await page.evaluate(
    `navigateTo('/pages/report/salesBillDetail').then((bill) => bill.emit('billDetail', ${JSON.stringify(opened)}))`,
  )
  await button(page, '操作').tap()
  await button(page, '审核').tap()
  await expect(page.getByText('种商品：')).toBeVisible()
  await title(page, '商品展示')
  await cards(page).first().tap()
  // Changed from 3 to 2 during the approval, so the saved bill can show that the approver's number
  // counts and not the draft's.
  await field(page, '箱数量').fill('2')
  await button(page, '确认').tap()
  await expect(cards(page).first()).toContainText('x2箱')
  await button(page, '提交').tap()
  await title(page, '结算')
  // These three were typed before the draft was saved and must come back from it, not from an open
  // page.
  await expect(field(page, '备注')).toHaveValue('周五到货')
  await expect(field(page, '优惠金额')).toHaveValue('1.5')
  await expect(field(page, '应付款')).toHaveValue('20')
  await button(page, '应付款优先').tap()
  await field(page, '兑奖券').fill('100')
  await save(page, '直接记账')
  const bill = await saved(company)
  // The number is still the draft's: approving changes that bill from 'A' to 'B' and doesn't write
  // a second one.
  expect(bill).toMatchObject({ billNo: draft.billNo, billStatus: 'B', remark: '周五到货' })
  // The order of the lines counts here, too: 2 bought after the change, then the untouched gift
  // and prize.
  expect(bill.lines.map(({ isLargess, salUnitQty }) => [isLargess, salUnitQty])).toEqual([
    ['Z', 2],
    ['L', 1],
    ['D', 1],
  ])
})

test('a keeper buys without seeing a price, and goes on with what he left', async ({ page, company }) => {
  await company.signIn(page, 'keeper')
  await begin(page)
  await add(page, { 箱数量: '1' })
  await company.open(page)
  await openPage(page, '/pages/functions/purchase/choosePurchase?type=2')
  await button(page, '供应商').tap()
  // With goods in the cart the supplier can't simply be changed on the other type's page.
  // Cancelling keeps the cart, which the steps below rely on.
  await agree(page, '如需切换仓库，请先清空购物车。', '取消')
  await openPage(page, '/pages/functions/purchase/choosePurchase?type=1')
  await expect(button(page, `供应商 ${SUPPLIER}`)).toBeVisible()
  await button(page, '确定').tap()
  await openCart(page)
  await expect(cards(page)).toContainText('1箱')
  // Checked on the top page after its carton count has appeared, so an empty page can't pass for
  // one without prices.
  await expect(top(page)).not.toContainText('￥')
  await button(page, '提交').tap()
  await agree(page, '你确定要提交么？', '提交')
  await told(page, '提交成功')
  expect((await saved(company)).billStatus).toBe('A')
})
