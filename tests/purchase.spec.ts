/*
 * Buys goods from suppliers, returns them, and adds a new supplier. `start` opens either form and
 * picks supplier and warehouse, which the goods search after it builds on; from there goods go
 * into a cart that is kept for its supplier, and on to the checkout. The tests cover a reloaded
 * app, a user who sees no prices, split payment with a lost answer, too little stock, and a code
 * fetched from the server.
 */
import type { Page } from '@playwright/test'
import { boxButton, button, findGoods, inTown, takeGoods, WATER } from './bill.ts'
import { expect, openPage, test } from './company.ts'

test.use(inTown)

const SUPPLIER = '泉州乐脆食品有限公司'
const OTHER = '闽南饮料有限公司'

/** Opens a purchase, or the return of one, for a supplier and the main warehouse. */
async function start(page: Page, route = 'purchase/purchaseShopping') {
  // Purchase and return share this way in; `route` is the part of the path in which they differ.
  await openPage(page, `/pages/newEntry/${route}`)
  await chooseSupplier(page, SUPPLIER)
  await button(page, '仓库').tap()
  await page.getByText('鹭岛总仓').tap()
  await expect(button(page, /仓库.*鹭岛总仓/)).toBeVisible()
}

/**
 * `former` is what the supplier button says now: the placeholder at first, later the name of the
 * supplier chosen before.
 */
async function chooseSupplier(page: Page, name: string, former = '请选择供应商') {
  await button(page, former).tap()
  await page.getByRole('button', { name }).last().tap()
  await expect(page.getByRole('heading', { name: '选择供应商' })).toBeHidden()
}

test('what is bought is kept for its supplier, with its gifts, until it is saved', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'boss', { isRemembered: true })
  await start(page)
  const goods = await findGoods(page, WATER)
  await goods.getByRole('checkbox').tap()
  // Below the three units of the goods stand the gifts.
  await goods.getByRole('button', { name: '增加' }).last().tap()
  await takeGoods(page)
  const lines = page.getByRole('article')
  // One box ticked and one gift added make two lines, with the gift last and free.
  await expect(lines).toHaveCount(2)
  await expect(lines.last()).toContainText(/赠品.*￥0/)

  await company.open(page)
  await openPage(page, '/pages/newEntry/purchase/purchaseShopping')
  // After the reload the form is empty until a supplier is chosen, which then brings back the two
  // lines kept for him.
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
  await chooseSupplier(page, SUPPLIER)
  await expect(lines).toHaveCount(2)
  // The other supplier has a cart of his own, still empty, while the warehouse stays chosen.
  await chooseSupplier(page, OTHER, SUPPLIER)
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
  await expect(button(page, /仓库.*鹭岛总仓/)).toBeVisible()
})

test('a keeper buys without seeing a price', async ({ page, company }) => {
  // Without rights for each menu, nothing is printed after the save.
  await company.control({ settings: { enterpriseVersion: 99 } })
  await company.signIn(page, 'keeper')
  await start(page)
  const goods = await findGoods(page, WATER)
  await goods.getByRole('checkbox').tap()
  await expect(goods).not.toContainText('￥')
  await takeGoods(page)
  await expect(page.getByRole('article')).toContainText('1箱')
  await expect(page.locator('[data-route]:visible')).not.toContainText('￥')
  await button(page, '提交').tap()
  // Looked for inside the dialog, since the page behind it has a button of the same name.
  await page.getByRole('dialog').getByRole('button', { name: '提交' }).tap()
  await expect(page.getByRole('status')).toHaveText('提交成功')
  await expect(page.getByRole('navigation').first()).toBeVisible()
})

test('a purchase is paid from two accounts and partly later, and not sent again unasked', async ({
  page,
  company,
}) => {
  await company.control({ settings: { enterpriseVersion: 99 } })
  await company.signIn(page, 'boss')
  await start(page)
  await (await findGoods(page, WATER)).getByRole('checkbox').tap()
  await takeGoods(page)
  const field = (name: string) => page.getByRole('textbox', { name })
  const figure = async (text: string) => {
    // Finds a label followed by its amount and returns the number: "应付 ￥30.00" gives 30.
    const shown = page.getByText(new RegExp(`^\\s*${text}\\s*￥`))
    return Number(/￥([\d.]+)/.exec(await shown.innerText())![1])
  }

  await button(page, '提交').tap()
  // What was owed before this purchase, to compare with after the lost answer.
  const owed = await figure('应付')
  const total = await figure('单据金额')
  await button(page, '抹元').tap()
  // 抹元 drops what is above a full ten, and 10 of the rest is paid now. A total of 43 becomes 40,
  // which leaves 30 for later.
  const later = Math.floor(total / 10) * 10 - 10
  await field('现款').fill('10')
  // One too little: in the example 10 + 29 is 39 and not 40, so the checkout must refuse it.
  await field('挂账金额').fill(String(later - 1))
  await button(page, '结账').tap()
  await expect(page.getByRole('status')).toContainText('与收款合计金额不等')
  await field('挂账金额').fill(String(later))
  await button(page, '组合支付').tap()
  // 4 and 6 replace the single payment of 10, so the sum stays the same.
  await field('收款￥微信').fill('4')
  await field('收款￥现金').fill('6')
  await button(page, '确定').tap()
  await expect(page.getByText('微信: ￥4')).toBeVisible()

  await company.control({ path: 'savePurReceive', isLost: true })
  await button(page, '结账').tap()
  await button(page, /^提交$/).tap()
  await expect(page.getByText('提交结果未知')).toBeVisible()
  await button(page, '确定').tap()
  // As long as the box is there, the back key belongs to it.
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.goBack()

  await button(page, '提交').tap()
  // The debt has grown by the part to be paid later, which proves that the purchase was saved
  // although its answer was lost. The sum is compared loosely because of binary fractions.
  expect(await figure('应付')).toBeCloseTo(owed + later)
  await button(page, '保存').tap()
  await expect(page.getByRole('dialog')).toContainText('可能已经保存')
  // The warning doesn't forbid a second purchase; it asks first, and the form is empty after the
  // save.
  await button(page, '再次提交').tap()
  await expect(page.getByRole('status')).toHaveText('提交成功')
  await expect(button(page, '请选择供应商')).toBeVisible()
})

test('no more goes back to a supplier than there is', async ({ page, company }) => {
  await company.signIn(page, 'boss')
  await start(page, 'purchaseReturn/purchaseReturnShopping')
  const goods = await findGoods(page, WATER)
  await goods.getByRole('heading').tap()
  await boxButton(goods).tap()
  // Nothing is given back for a cause alone.
  const editor = page.getByRole('dialog')
  await editor.getByRole('button', { name: '破损' }).tap()
  await editor.getByRole('button', { name: '确定' }).tap()
  // The editor is still open after 确定, because a cause was chosen but no quantity. One box makes
  // the return complete.
  await editor.getByRole('button', { name: '增加' }).tap()
  await editor.getByRole('button', { name: '确定' }).tap()
  await expect(goods).toContainText(/破损\s*1箱/)
  await takeGoods(page)
  const line = page.getByRole('article')
  await line.getByRole('heading').tap()
  // Far more than the warehouse holds. The refusal comes after the last 提交, and going back must
  // still find the line in the cart.
  await page.getByRole('textbox', { name: '箱数量' }).fill('99999')
  await button(page, '提交').tap()
  await button(page, '结账').tap()
  await button(page, /^提交$/).tap()
  await expect(page.getByRole('status')).toContainText('库存不足')
  await page.goBack()
  await expect(line).toContainText(WATER)
})

test('a supplier who is saved right after his name was typed has its code', async ({ page, company }) => {
  await company.signIn(page, 'boss')
  await openPage(page, '/pages/common/supplierListDetail?title=供应商列表&type=1')
  await button(page, '添加').tap()
  const name = page.getByLabel('供应商名称')
  await name.fill('鼓浪屿-饼厂')
  // Tapped straight from the name field. The hyphen makes the name invalid, yet the code is filled
  // in all the same.
  await button(page, '提交').tap()
  await expect(page.getByRole('status')).toHaveText('请输入正确的供应商名称')
  await expect(page.getByLabel('助记码')).not.toHaveValue('')
  // A code that didn't come is asked for again when the name is left once more.
  await company.control({ path: 'getHelpCode', code: 1 })
  await name.fill('鼓浪屿糕饼厂')
  // Leaving the name asks for the code, and this request fails. Going back to the name lets the
  // tap on 提交 leave it once more, which repeats the request.
  await page.getByLabel('联系人').tap()
  await name.tap()
  await button(page, '提交').tap()
  await button(page, '鼓浪屿糕饼厂').tap()
  // A letter for each character.
  await expect(page.getByRole('definition').nth(1)).toHaveText(/^[A-Z]{6}$/)
})
