/*
 * Writes orders through the entry pages, saves them and compares what the company has on file.
 * `startOrder` leads to an entry page with one line, `addPlan` adds a set, `save` goes through the
 * settlement and `isSaved` waits until that page has closed. To change an order, `openSaved` must
 * come before `edit`. Drafts outlive the page they were written on, and several tests rely on
 * finding them again.
 */
import type { Page } from '@playwright/test'
import type { Bill } from '../demo/company/book.ts'
import {
  agree,
  button,
  chooseCustomer,
  findGoods,
  inTown,
  killApp,
  openVisit,
  takeGoods,
  WATER,
} from './bill.ts'
import { expect, openPage, test, type Company } from './company.ts'

test.use(inTown)

const SODA = '劲能经典苏打水 原味 1.5L'
const lines = (page: Page) => page.getByRole('article')
/**
 * Takes the last order of the type, so it is to be called after `isSaved`, when the new one is on
 * file. FX and DH are the types asked for here.
 */
const savedOrder = async (company: Company, type = 'FX') =>
  (await company.control<Bill[]>({ savedBills: type })).at(-1)!

async function chooseWarehouse(page: Page) {
  await button(page, '仓库').tap()
  await page.getByText('鹭岛总仓').tap()
  // Waits until the button itself shows the warehouse, so that goods aren't looked for before the
  // choice has taken effect.
  await expect(button(page, /仓库.*鹭岛总仓/)).toBeVisible()
}

const start = (page: Page) => openPage(page, '/pages/newEntry/promotion/promotionShopping?menuID=84')

async function startOrder(page: Page, goods = WATER) {
  await start(page)
  await chooseCustomer(page)
  await chooseWarehouse(page)
  await (await findGoods(page, goods)).getByRole('checkbox').tap()
  await takeGoods(page)
}

async function addPlan(page: Page) {
  await button(page, '添加商品').tap()
  await button(page, '促销').tap()
  // Prices per set show that the list of sets has replaced the one of single goods. Without this
  // wait the first checkbox could belong to the old list.
  await expect(page.getByText('/组').first()).toBeVisible()
  await page.getByRole('checkbox').first().tap()
  await takeGoods(page)
}

/** From the entry page through the settlement. */
async function save(page: Page) {
  await button(page, '提交').tap()
  await expect(page.getByText('单据金额')).toBeVisible()
  await button(page, '保存').tap()
  // On the settlement 保存 comes first and then a button named exactly 提交. The result is left to the
  // caller, because one test expects an unknown outcome here.
  await button(page, /^提交$/).tap()
}
async function isSaved(page: Page) {
  await expect(page.getByRole('status')).toHaveText('提交成功')
  // The page closes once the user has read it.
  await expect(page.getByText('单据金额')).toBeHidden()
}

/** Some lists don't tell the type of an order. */
async function openSaved(page: Page, { billNo }: Bill, billType?: string) {
  // `JSON.stringify` leaves out a `billType` that is undefined, so the page gets the number alone,
  // as from a list that doesn't tell the type.
  const payload = JSON.stringify({ billNo, billType })
  await page.evaluate(
    `navigateTo('/pages/report/promotionBillDetail').then((bill) => bill.emit('billDetail', ${payload}))`,
  )
  await expect(page.getByText(billNo).last()).toBeVisible()
}
async function edit(page: Page) {
  await button(page, '操作').tap()
  await button(page, '编辑').tap()
  // The details must be gone before anything is tapped, or a line of the saved bill could be taken
  // for one of the entry page.
  await expect(page.getByRole('heading', { name: '访销单详情' })).toBeHidden()
}

// In editions without rights for each menu, nothing is printed after the save.
test.beforeEach(({ company }) => company.control({ settings: { enterpriseVersion: 99 } }))

test('an order of a visit holds a sale, a set, a gift, a return and an exchange', async ({
  page,
  company,
}) => {
  test.slow()
  await company.signIn(page, 'sales')
  await openVisit(page)

  await button(page, '访销单').tap()
  await chooseWarehouse(page)
  const water = await findGoods(page, WATER)
  await water.getByRole('checkbox').tap()
  // The last 增加 adds to the gift, not to the quantity sold. From this one article come both the
  // line XS Z and the line XS L.
  await water.getByRole('button', { name: '增加' }).last().tap()
  await takeGoods(page)
  await addPlan(page)
  // Each of the two tabs has to start empty, whatever was chosen for the sale.
  for (const name of ['退货', '换货']) {
    await page.getByRole('tab', { name }).tap()
    await expect(page.getByText('您还未添加任何商品')).toBeVisible()
    await (await findGoods(page, SODA)).getByRole('checkbox').tap()
    await takeGoods(page)
  }
  await save(page)
  await isSaved(page)

  const order = await savedOrder(company)
  expect(order.visitNo).toMatch(/^DXD/)
  // A line with a plan counts as a set whatever its part. The `Set` drops repeats and keeps the
  // order of first appearance, so a plan with two lines gives `set` once and five entries remain.
  const parts = order.lines.map(({ part, plan, isLargess }) => (plan ? 'set' : `${part} ${isLargess}`))
  expect([...new Set(parts)]).toEqual(['XS Z', 'XS L', 'set', 'XT Z', 'XH Z'])
})

test('an order is changed under its own number, or not at all', async ({ page, company }) => {
  test.slow()
  await company.signIn(page, 'sales', { isRemembered: true })
  await startOrder(page)
  await addPlan(page)
  await save(page)
  await isSaved(page)
  const order = await savedOrder(company)
  const count = (await company.control<Bill[]>({ savedBills: 'FX' })).length

  // A new order is begun and left as a draft. Editing another order must not touch it, which is
  // checked after the first edit and again at the end.
  await startOrder(page, SODA)
  await openSaved(page, order)
  await edit(page)
  await expect(page.getByText(`修改单据 ${order.billNo}`).last()).toBeVisible()
  // One line is the water and the other is the set. Unticking the set in the list of plans takes
  // its line away and leaves one.
  await expect(lines(page)).toHaveCount(2)
  await button(page, '添加商品').tap()
  await button(page, '促销').tap()
  await page.getByRole('checkbox', { checked: true }).tap()
  await takeGoods(page)
  await expect(lines(page)).toHaveCount(1)
  await button(page, '更多').tap()
  await page.getByText('清空数据').tap()
  await button(page, '确定').tap()
  await expect(lines(page)).toHaveCount(0)
  // Leaves the edit without submitting. The saved order keeps its lines, and the entry page
  // returns to the draft with the soda.
  await page.goBack()
  await start(page)
  await expect(lines(page)).toContainText(SODA)

  await openSaved(page, order)
  await edit(page)
  await lines(page).first().getByRole('heading').tap()
  await page.getByRole('textbox', { name: '箱数量' }).fill('3')
  // The device gets what is typed at the next pause.
  await page.waitForFunction(() => localStorage.promotionInfo.includes('"salUnitQty":3'))
  const reopened = await killApp(page, company)
  await start(reopened)
  await expect(reopened.getByText(`修改单据 ${order.billNo}`).last()).toBeVisible()
  // The change is carried out but its answer is lost, so `save` ends in 提交结果未知 and the user
  // submits a second time.
  await company.control({ path: 'updateOrderPromotion', isLost: true })
  await save(reopened)
  await expect(reopened.getByText('提交结果未知')).toBeVisible()
  await button(reopened, '确定').tap()
  await button(reopened, '保存').tap()
  await button(reopened, '再次提交').tap()
  await isSaved(reopened)

  const orders = await company.control<Bill[]>({ savedBills: 'FX' })
  // Submitting twice must add nothing: the number of orders is what it was before the edit, and
  // the old number now has 3 in its first line.
  expect(orders).toHaveLength(count)
  const changed = orders.find(({ billNo }) => billNo === order.billNo)!
  expect(changed.lines).toHaveLength(order.lines.length)
  expect(changed.lines[0]!.salUnitQty).toBe(3)
  await start(reopened)
  await expect(lines(reopened)).toContainText(SODA)
})

test('an order of exchanges only goes without a settlement', async ({ page, company }) => {
  test.slow()
  await company.signIn(page, 'sales')
  // Differs from the outer `save` by having no settlement: after 保存 the order is sent at once. The
  // hidden button shows that the page has closed, so the saved order can be opened next.
  const submit = async () => {
    await button(page, '提交').tap()
    await button(page, '保存').tap()
    await expect(page.getByRole('status')).toHaveText('提交成功')
    await expect(button(page, '提交')).toBeHidden()
  }
  await start(page)
  await chooseCustomer(page)
  await chooseWarehouse(page)
  await page.getByRole('tab', { name: '换货' }).tap()
  await (await findGoods(page, WATER)).getByRole('checkbox').tap()
  await takeGoods(page)
  await submit()
  const order = await savedOrder(company)
  expect(order.lines).toMatchObject([{ part: 'XH', salUnitQty: 1 }])

  await openSaved(page, order)
  await edit(page)
  await lines(page).getByRole('heading').tap()
  await page.getByRole('textbox', { name: '箱数量' }).fill('3')
  await submit()
  // The same number with a quantity of 3 proves that the order was changed and not written anew.
  expect(await savedOrder(company)).toMatchObject({ billNo: order.billNo, lines: [{ salUnitQty: 3 }] })
})

test('a customer gets what he has paid for, and no more', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  /** For the nearest of the customers who have something to come. */
  async function startBackOrder() {
    await openPage(page, '/pages/newEntry/orderMeetBack/returnShopping')
    await button(page, '请选择客户').tap()
    await lines(page).first().tap()
    await expect(page.getByRole('heading', { name: '客户列表' })).toBeHidden()
  }
  await startBackOrder()
  await chooseWarehouse(page)
  await button(page, '添加商品').tap()
  await page.getByRole('checkbox').first().tap()
  await takeGoods(page)
  const submit = async () => {
    await button(page, '提交').tap()
    await page.getByRole('button', { name: '保存', exact: true }).tap()
    await page.getByPlaceholder('请输入').fill('周五前送到')
    await page.getByRole('dialog').getByRole('button', { name: '提交' }).tap()
  }

  await lines(page).getByRole('heading').tap()
  const quantity = page.getByRole('textbox', { name: '箱数量' })
  // 99 is more than the customer has to come, so the order is refused with 余货不足 and the entry page
  // stays open for a smaller number.
  await quantity.fill('99')
  await submit()
  await expect(page.getByRole('status')).toContainText('余货不足')
  await quantity.fill('1')
  await page.goBack()
  await startBackOrder()
  // The draft was left by going back and is found again when the same customer is chosen, with the
  // 1 typed last and not the 99.
  await expect(lines(page)).toContainText('本次还货:1箱')
  await submit()
  await isSaved(page)
  await expect(page.getByRole('navigation').first()).toBeVisible()
  expect(await savedOrder(company, 'DH')).toMatchObject({ remark: '周五前送到', lines: [{ salUnitQty: 1 }] })
  await startBackOrder()
  // Once the order is saved its draft must be gone, or the same goods could be sent a second time.
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
})

test('an order of owed goods that is edited can go to another customer', async ({ page, company }) => {
  test.slow()
  await company.signIn(page, 'sales')
  await openPage(page, '/pages/newEntry/orderMeetBack/returnShopping')
  // `former` is what the button shows now: the prompt at first, later the name of the customer.
  // Rows are numbered from 1, so `at` 1 looks for `2. ` at the start of the text, which `12. `
  // doesn't match.
  const chooseShop = async (former: string, at: number) => {
    await button(page, former).tap()
    // The bill below has rows, too, until the list covers it.
    await lines(page)
      .filter({ hasText: new RegExp(`^${at + 1}\\. `) })
      .tap()
    await expect(page.getByRole('heading', { name: '客户列表' })).toBeHidden()
  }
  // Hides the outer `save` within this test. An order of owed goods has no settlement and ends in
  // a dialog, where the remark may stay empty.
  const save = async () => {
    await button(page, '添加商品').tap()
    await page.getByRole('checkbox').first().tap()
    await takeGoods(page)
    await button(page, '提交').tap()
    await page.getByRole('button', { name: '保存', exact: true }).tap()
    await page.getByRole('dialog').getByRole('button', { name: '提交' }).tap()
    await isSaved(page)
    await expect(page.getByRole('button', { name: '添加商品' })).toBeHidden({ timeout: 20_000 })
  }
  await chooseShop('请选择客户', 0)
  await chooseWarehouse(page)
  await save()
  const orders = () => company.control<Bill[]>({ savedBills: 'DH' })
  const before = await orders()
  const order = before.at(-1)!
  const { billNo, customerID } = order

  await openSaved(page, order, 'DH')
  // The name is read from the details because the entry page shows it on the button that
  // `chooseShop` has to tap.
  const customer = await page.getByRole('heading', { level: 2 }).last().textContent()
  await edit(page)
  await chooseShop(customer!, 1)
  await agree(page, '更换客户会清空数据', '继续')
  // Owed goods belong to one customer, so the change empties the bill, while the number being
  // edited stays.
  await expect(lines(page)).toHaveCount(0)
  await expect(page.getByText(`修改单据 ${billNo}`).last()).toBeVisible()
  await save()
  const after = await orders()
  expect(after).toHaveLength(before.length)
  // As many orders as before and another customer under the old number: the order was moved, not
  // copied.
  expect(after.find((each) => each.billNo === billNo)!.customerID).not.toBe(customerID)
})

test('no order is saved before it is known or chosen how the customer pays', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await startOrder(page)
  // Both answers are lost before the settlement asks for them, so it opens knowing neither the
  // balance nor a way to pay.
  for (const path of ['selectCustomerSettlementBalance', 'selectPaymentTypePage'])
    await company.control({ path, isLost: true })
  await button(page, '提交').tap()
  await expect(page.getByText('客户余额、付款方式加载失败')).toBeVisible()
  // The order isn't saved while the way to pay is unknown; a message asks for it and the page
  // stays.
  await button(page, '保存').tap()
  await expect(page.getByRole('status')).toHaveText('请选择付款方式')
  await button(page, '付款方式').tap()
  await page.getByText('月结', { exact: true }).tap()
  // What the customer usually does comes too late.
  await button(page, '点击重试').tap()
  await expect(button(page, '点击重试')).toBeHidden()
  await button(page, '保存').tap()
  await button(page, /^提交$/).tap()
  await isSaved(page)
  // The retry brought the customer's usual data, yet the order must be filed with the 月结 chosen by
  // hand.
  expect((await savedOrder(company)).paymentType).toBe('月结')
})
