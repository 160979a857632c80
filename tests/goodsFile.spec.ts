/*
 * Makes master data as the owner does and then tries it out as the people who work with it: a
 * copied article is sold and made void, a new van and its salesman do business, and lists that
 * fail to load must not wipe out what was saved. `on` and `define` pick a page by its route, as
 * several pages can be in the document at once. A count of 0 for such a page means that it has
 * closed, and the tests wait for this before they rely on a save. Changing sides means signing in
 * anew on the same page.
 */
import type { Page } from '@playwright/test'
import { agree, button, chooseCustomer, findGoods, inTown, openBill, settle, takeGoods, WATER } from './bill'
import { expect, openPage, test } from './company'

test.use(inTown)
const on = (page: Page, name: string) => page.locator(`[data-route="pages/functions/goodsProfile/${name}"]`)
/**
 * The name joins the kind of price and the unit, as in "标准价 箱" for the carton.
 */
const cell = (page: Page, name: string) => on(page, 'addGoods').getByRole('textbox', { name, exact: true })

const define = (page: Page, name: string) => page.locator(`[data-route="pages/define/${name}"]`)

/** A box from the chosen warehouse, to the last tap. */
async function sell(page: Page, goods: string, price: string, { hasFlavours = false } = {}) {
  // Needs an open bill with a customer. It ends with the tap on submit and doesn't wait for the
  // outcome, because one caller expects a receipt and another a refusal.
  await (await findGoods(page, goods)).getByRole('checkbox').tap()
  if (hasFlavours) await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await takeGoods(page)
  await settle(page)
  await expect(page.getByText('货款结算合计')).toContainText(`${price}元`)
  await button(page, '结账').tap()
  await button(page, '提交').tap()
}
/** Saved, it is about to be printed. */
const sold = (page: Page, goods: string) =>
  expect(page.getByRole('region', { name: '小票' })).toContainText(goods)

test('goods of 24 a carton are copied as 12: the bottle keeps its price, the carton costs twelve of them', async ({
  page,
  company,
}) => {
  test.setTimeout(180_000)
  await company.signIn(page, 'boss')
  await page.getByRole('navigation').getByText('工作台').tap()
  await page.getByRole('button', { name: '商品档案' }).tap()
  const list = on(page, 'goodsList')
  await list.getByPlaceholder('请输入商品名称、条码等').fill('可乐熊 汽水 330ml')
  await list.getByRole('button', { name: '搜索' }).tap()
  await list.getByRole('article').first().getByRole('button').first().tap()
  await on(page, 'goodsDetails').getByRole('button', { name: '复制' }).tap()

  // Passing through the cells changes nothing.
  const bottle = cell(page, '标准价 罐')
  // Both prices are read before any cell gets the focus, for comparison afterwards.
  const [price, carton] = [await bottle.inputValue(), await cell(page, '标准价 箱').inputValue()]
  // Moving on takes the focus from the cell before, and this alone must not make the form
  // calculate anew.
  for (const name of ['标准价 箱', '标准价 提', '标准价 罐']) await cell(page, name).focus()
  expect([await bottle.inputValue(), await cell(page, '标准价 箱').inputValue()]).toEqual([price, carton])

  const form = on(page, 'addGoods')
  await form.getByLabel('商品名称').fill('可乐熊试销汽水 330ml')
  await form.getByLabel('转换比 大单位 1箱=').fill('12')
  // Leaves the field of the factor, so that its new value is settled before the prices are
  // compared.
  await form.getByLabel('商品名称').focus()
  // Rounding to four decimals removes the noise of floating point: 12 × 1.1 gives
  // 13.200000000000001, but the cell should say 13.2.
  const dozen = String(Math.round(12 * Number(price) * 10_000) / 10_000)
  await expect(cell(page, '标准价 箱')).toHaveValue(dozen)
  // The bottle is the base here. Only the carton follows the new factor.
  await expect(bottle).toHaveValue(price)
  await form.getByRole('tab', { name: '多口味' }).tap()
  await form.getByRole('button', { name: '新增' }).first().tap()
  await page.getByPlaceholder('请输入').last().fill('青柠味')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  // Saved, though nobody heard of it: the question can be answered, and the list below knows.
  await company.control({ path: 'item/addItemMaster', isLost: true })
  await form.getByRole('button', { name: '提交' }).tap()
  // Checking opens a second goods list above the form, hence `last` in the next line.
  await agree(page, '商品“可乐熊试销汽水 330ml”可能已经保存', '去核对')
  await expect(list.last().getByRole('article').first()).toContainText('可乐熊试销汽水 330ml')
  // The first step back closes the list that was opened for checking, the second the form. Then
  // one list is left, and it has to know the new goods too.
  await button(page, '返回').tap()
  await form.getByRole('button', { name: '返回' }).tap()
  await expect(list).toHaveCount(1)
  await expect(list.getByRole('article').first()).toContainText('可乐熊试销汽水 330ml')

  await company.signIn(page, 'sales')
  await openBill(page)
  await chooseCustomer(page)
  // There is none of it yet, and only this warehouse may owe some.
  await button(page, '出货仓库').tap()
  await page.getByText('同安分仓').tap()
  // The price of the carton goes along with the copy, so one box costs `dozen`.
  await sell(page, '可乐熊试销汽水 330ml', dozen, { hasFlavours: true })
  await sold(page, '可乐熊试销汽水 330ml')

  // Once it is void, nobody finds it.
  await company.signIn(page, 'boss')
  await openPage(page, '/pages/functions/goodsProfile/goodsList')
  // The new goods were at the top of the list when this page was seen last, so the first row is
  // opened.
  await list.getByRole('article').first().getByRole('button').first().tap()
  await on(page, 'goodsDetails').getByRole('button', { name: '作废' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  // The details close when the goods are void, and the list beneath must have dropped them as
  // well.
  await expect(on(page, 'goodsDetails')).toHaveCount(0)
  await expect(list.getByText('可乐熊试销汽水 330ml')).toHaveCount(0)
  await company.signIn(page, 'sales')
  await openBill(page)
  await chooseCustomer(page)
  await button(page, '添加商品').tap()
  await page.getByPlaceholder('搜索').fill('可乐熊试销汽水 330ml')
  await expect(page.getByRole('article')).toHaveCount(0)
})

test('a new van and a salesman for it, who sells from it though it is empty, as long as he may', async ({
  page,
  company,
}) => {
  test.setTimeout(180_000)
  const at = (name: string) => define(page, name)
  await company.signIn(page, 'boss')
  await page.getByRole('navigation').getByText('工作台').tap()
  await page.getByRole('button', { name: '库房档案' }).tap()
  await page.getByRole('button', { name: '添加' }).tap()
  await at('addWarehouse').getByPlaceholder('请输入仓库名称').fill('新车_1')
  await at('addWarehouse').getByPlaceholder('请选择仓库类型').tap()
  await page.getByRole('dialog').getByText('车库', { exact: true }).tap()
  // A tap turns the switch over, so this one allows sales below zero and the same tap further down
  // forbids them.
  await at('addWarehouse').getByRole('checkbox', { name: '允许负库存出库' }).tap()
  await at('addWarehouse').getByRole('button', { name: '提交' }).tap()
  // The van must be saved before a salesman can be given it.
  await expect(at('addWarehouse')).toHaveCount(0)

  await openPage(page, '/pages/define/addSalesman')
  const form = at('addSalesman')
  await form.getByPlaceholder('请输入员工名').fill('周小船')
  await form.getByPlaceholder('请输入登录名').fill('zhouxc')
  await form.getByPlaceholder('请选择账户类型').tap()
  await page.getByRole('dialog').getByText('手机端账号').tap()
  await form.getByPlaceholder('请选择角色').tap()
  await page.getByRole('dialog').getByText('业务员').tap()
  await form.getByPlaceholder('请选择车库').tap()
  // The van made above has to be on offer here.
  await at('correspondSalesman').getByRole('button', { name: '新车_1' }).tap()
  await at('correspondSalesman').getByRole('button', { name: '确定' }).tap()
  await form.getByRole('button', { name: '提交' }).tap()
  await expect(form).toHaveCount(0)

  await openPage(page, '/pages/define/userList')
  await at('userList').getByPlaceholder('搜索').fill('周小船')
  await at('userList').getByRole('button', { name: '搜索' }).tap()
  await at('userList').getByRole('button', { name: '周小船' }).tap()
  await at('salesmanDefine').getByRole('button', { name: '操作' }).tap()
  await page.getByRole('button', { name: '重置密码' }).tap()
  const question = page.getByText(/你的密码将重置为/)
  // The new password is shown only in this question, so its six digits are read before the dialog
  // is confirmed.
  const password = /\d{6}/.exec(await question.innerText())![0]
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await expect(at('salesmanDefine')).toHaveCount(0)

  // Signs in with the password just read, which also shows that the reset worked.
  await company.signIn(page, 'zhouxc', { password })
  await openBill(page)
  await chooseCustomer(page)
  // Nothing was ever loaded into the van. The sale goes through only because its stock may fall
  // below zero.
  await sell(page, WATER, '40')
  await sold(page, WATER)

  await company.signIn(page, 'boss')
  await page.getByRole('navigation').getByText('工作台').tap()
  await page.getByRole('button', { name: '库房档案' }).tap()
  await page.getByRole('button', { name: '新车_1' }).tap()
  await at('warehouseDefine').getByRole('button', { name: '编辑' }).tap()
  await at('addWarehouse').getByRole('checkbox', { name: '允许负库存出库' }).tap()
  await at('addWarehouse').getByRole('button', { name: '提交' }).tap()
  // The card has to say no before the salesman tries again, or the old rule might still hold.
  await expect(at('warehouseDefine')).toContainText('允许负库存出库否')

  // He signs in anew and repeats the very same sale.
  await company.signIn(page, 'zhouxc', { password })
  await openBill(page)
  await chooseCustomer(page)
  await sell(page, WATER, '40')
  // The last tap of `sell` is answered with a shortage this time, as nothing but the switch has
  // changed.
  await expect(page.getByText(/库存不足：/)).toBeVisible()
})

test('lists that fail take no areas from a user, and nobody from a department', async ({ page, company }) => {
  test.setTimeout(120_000)
  await company.signIn(page, 'boss')
  await openPage(page, '/pages/define/userList')
  await define(page, 'userList').getByRole('button', { name: '黄志强' }).tap()
  const card = define(page, 'salesmanDefine')
  const form = define(page, 'addSalesman')
  const areas = define(page, 'correspondDomain')
  // Confirms the areas, submits the user and looks at the card. It serves for the good list and
  // for the failed one, and both times the area must still be there.
  const save = async () => {
    await areas.getByRole('button', { name: '确定' }).tap()
    await form.getByRole('button', { name: '提交' }).tap()
    await expect(form).toHaveCount(0)
    await expect(card).toContainText('思明区')
  }
  await card.getByRole('button', { name: '编辑' }).tap()
  await form.getByRole('textbox', { name: '片区' }).tap()
  // Gives the user an area first, so that there is something to lose.
  await areas.getByRole('button', { name: '思明区' }).tap()
  await save()
  await company.control({ path: 'getDomainListForNewMobile', code: 1, message: '请稍后再试' })
  await card.getByRole('button', { name: '编辑' }).tap()
  await form.getByRole('textbox', { name: '片区' }).tap()
  await expect(areas.getByText('点击重试')).toBeVisible()
  // Confirmed though no list was loaded: what wasn't shown must not count as unticked.
  await save()

  await openPage(page, '/pages/define/departmentDefine?title=部门列表&type=1')
  const sales = define(page, 'departmentDefine').getByRole('button', { name: '业务部' })
  const department = define(page, 'addDepartment')
  await company.control({ path: 'selectDepartmentUserAndBrands', code: 1, message: '请稍后再试' })
  await sales.tap()
  // The form of the department goes another way: as long as its people are unknown, it offers no
  // button to submit.
  await department.getByText('点击重试').waitFor()
  await expect(department.getByRole('button', { name: '提交' })).toHaveCount(0)
  // The error was ordered for one request, so the second one succeeds.
  await department.getByText('点击重试').tap()
  await expect(department).toContainText('林小燕')
  // The whole text is kept, and saving without a change must bring back exactly the same.
  const before = await department.innerText()
  await department.getByRole('button', { name: '提交' }).tap()
  await expect(department).toHaveCount(0)
  await sales.tap()
  // The names load after the page opens. Read too early, the text would differ for that reason
  // alone.
  await expect(department).toContainText('林小燕')
  expect(await department.innerText()).toBe(before)
})
