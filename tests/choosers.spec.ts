/*
 * Tries the choosers of customers, goods, categories and departments on a page made for
 * development. Each walk starts there signed in as a salesman, opens a chooser by its button, and
 * in most cases reads what was taken from the element `choice`. Others watch the requests, to tell
 * when a list is asked for again and with which filter.
 */
import { pullDown } from './bill.ts'
import { expect, openPage, test } from './company.ts'

test.beforeEach(async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await openPage(page, 'pages/dev/choosers')
})

test('a customer far down the list is found by a part of its name', async ({ page }) => {
  await page.getByRole('button', { name: '一个客户', exact: true }).tap()
  await page.getByPlaceholder('请输入客户名称').fill('杏滨好邻居')
  await page.getByRole('button', { name: '杏滨好邻居学校小卖部' }).tap()
  await expect(page.getByTestId('choice')).toContainText('杏滨好邻居学校小卖部')
})

test('two goods categories are chosen, come back, and are ticked the next time', async ({ page }) => {
  const open = page.getByRole('button', { name: '商品大类', exact: true })
  // Exact, since a name would otherwise also match longer ones that contain it.
  const row = (name: string) => page.getByRole('button', { name, exact: true })

  await open.tap()
  await row('饮料').tap()
  await page.getByPlaceholder('请输入商品大类').fill('乳')
  // The first category is out of sight by now, yet it must still be among the chosen ones when 确定
  // is tapped.
  await expect(row('饮料')).toBeHidden()
  await row('乳品').tap()
  await row('确定').tap()
  // The class [^] also matches line breaks, so the two names may stand on separate lines.
  await expect(page.getByTestId('choice')).toContainText(/饮料[^]*乳品/)

  await open.tap()
  await expect(row('饮料')).toHaveAttribute('aria-pressed', 'true')
  await expect(row('酒类')).toHaveAttribute('aria-pressed', 'false')
})

test('a goods category changes the list, and is lit, only once its part is chosen', async ({ page }) => {
  // Collects what each request for the list asked for; an empty brandID means that no category
  // narrows it.
  const asked: { page: number; brandID: string }[] = []
  page.on('request', (request) => {
    if (request.url().includes('selectItemInfoDetailList')) asked.push(request.postDataJSON())
  })
  await page.getByRole('button', { name: '商品', exact: true }).tap()
  const category = page.getByRole('button', { name: '饮料', exact: true })
  const lit = page.getByRole('navigation').getByRole('button', { pressed: true })
  await expect(lit).toHaveText('全部')
  await category.tap()
  await expect(page.getByRole('button', { name: '茶饮料', exact: true })).toBeVisible()
  // With the category open but no part chosen, neither 全部 nor 饮料 is lit.
  await expect(lit).toHaveCount(0)
  const before = asked.length
  // The wheel acts where the mouse is, so it has to be over the list first.
  await page.getByText('规格:').first().hover()
  await page.mouse.wheel(0, 3000)
  await expect.poll(() => asked.length).toBeGreaterThan(before)
  // Even the further goods loaded by scrolling were asked for without a category.
  expect(asked.filter(({ brandID }) => brandID)).toEqual([])

  await page.getByRole('button', { name: '茶饮料', exact: true }).tap()
  // The first request with a category begins at page 1, so the list starts over instead of going
  // on from where it was scrolled to.
  await expect.poll(() => asked.find(({ brandID }) => brandID)?.page).toBe(1)
  await expect(lit).toHaveText('饮料')
})

test('a new customer category can be chosen at once, and a known one is refused', async ({ page }) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await button('一个客户类别').tap()
  await button('添加').tap()
  const name = page.getByRole('textbox', { name: '客户类别' })
  await name.fill('便利店')
  await button('确定').tap()
  await expect(page.getByText('客户类别“便利店”已存在').first()).toBeVisible()

  // The refusal leaves the field open, and a new name replaces the old one there.
  await name.fill('自动售货机')
  await button('确定').tap()
  await button('自动售货机').tap()
  await expect(page.getByTestId('choice')).toContainText('自动售货机')
})

test('a list that could not be read is read again', async ({ page, company }) => {
  // The failure is not lifted by hand, so the retry itself must get a good answer.
  await company.control({ path: 'selectDepartmentInfoComboList', code: 500, message: '系统繁忙' })
  await page.getByRole('button', { name: '部门', exact: true }).tap()
  await page.getByRole('button', { name: '点击重试' }).tap()
  await expect(page.getByRole('button', { name: '仓储部' })).toBeVisible()
})

test('an empty list is pulled down, too', async ({ page }) => {
  await page.getByRole('button', { name: '一个客户', exact: true }).tap()
  await page.getByPlaceholder('请输入客户名称').fill('没有这家店')
  await expect(page.getByText('暂无数据')).toBeVisible()
  // The wait begins after the empty result is shown, when the search itself has been answered, so
  // it takes the request that pulling down sends.
  const isAsked = page.waitForRequest((request) => !!request.postData()?.includes('没有这家店'))
  await pullDown(page)
  await isAsked
})
