/*
 * Walks a keeper through the goods file: copying goods, renaming them, giving them bar codes and
 * filtering them. Pages are addressed by their route, since several can be in the document at
 * once, and each step waits for the page that the one before has opened. Failures and lost answers
 * are ordered from the company just before the request they are meant for. What was saved is then
 * read back from the pages, and the filter is checked by the request it sends as well.
 */
import type { Page } from '@playwright/test'
import { expect, openPage, test } from './company'

/**
 * Matches every page of that route in the document, not just the top one. Where a route is open
 * twice, callers must pick with last(), or the locator throws.
 */
const at = (page: Page, route: string) => page.locator(`[data-route="pages/${route}"]`)

test('a keeper copies a carton of 24 as 12 under a new category; its price is typed once', async ({
  page,
  company,
}) => {
  // The copy passes through many pages in one test, so it gets two minutes in place of the
  // configured limit.
  test.setTimeout(120_000)
  await company.signIn(page, 'keeper')
  await page.getByRole('navigation').getByText('工作台').tap()
  await page.getByRole('button', { name: '商品档案' }).tap()
  const list = at(page, 'common/itemDetail')
  await list.getByPlaceholder('请输入商品名称').fill('可乐熊 汽水 330ml')
  await list.getByRole('button', { name: '搜索' }).tap()
  await list
    .getByRole('button', { name: /可乐熊.*330ml/ })
    .first()
    .tap()
  const card = at(page, 'define/itemDefine')
  // The original's ratio is checked first, so that the 12 found on the copy at the end can't have
  // been there before.
  await expect(card).toContainText('1箱=24罐')
  await expect(card).not.toContainText('成本价')
  await card.getByRole('button', { name: '复制' }).tap()

  const form = at(page, 'define/addItem')
  await form.getByLabel('商品名称').fill('试销汽水')
  await form.getByPlaceholder('请选择单位').tap()
  const units = at(page, 'define/item/setUnit')
  await units.getByLabel('转换比（大） 1箱=').fill('12')
  await units.getByRole('button', { name: '确定' }).tap()
  // The copied price doesn't survive the new ratio: the button asks for one again, which is why
  // the price has to be typed below.
  await expect(form.getByRole('button', { name: /标准价/ })).toContainText('点击设置价格')
  await form.getByRole('button', { name: /标准价/ }).tap()
  const price = at(page, 'define/item/setPrice')
  await price.getByLabel('小单位(罐)').fill('1.5')
  // The carton's price follows from the can's: 1.5 for one can times 12 cans is 18. The user types
  // just the small unit.
  await expect(price.getByLabel('大单位(箱)')).toHaveValue('18')
  await price.getByRole('button', { name: '确定' }).tap()
  await expect(form.getByRole('button', { name: /标准价/ })).toContainText('￥18/箱')

  await form.getByPlaceholder('请选择类别').tap()
  const categories = at(page, 'common/brandDetail')
  await categories.getByRole('button', { name: '添加小类别' }).tap()
  await page.getByPlaceholder('请输入小类别').fill('试销品')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await categories.getByRole('button', { name: '试销品' }).tap()
  // Its answer gets lost: the user looks first whether it is there.
  await company.control({ path: 'addItemMaster', isLost: true })
  await form.getByRole('button', { name: '提交' }).tap()
  // With the answer lost, the app can't know whether the goods were added. The dialog leads to a
  // goods list instead of sending them again.
  await page.getByRole('dialog').getByRole('button', { name: '去核对' }).tap()

  // What the keeper never saw is as it was.
  await expect(list).toHaveCount(2)
  // Two lists are in the document now, the one the test began with and the one just opened. The
  // search belongs in the last.
  await list.last().getByPlaceholder('请输入商品名称').fill('试销汽水')
  await list.last().getByRole('button', { name: '搜索' }).tap()
  await list
    .last()
    .getByRole('button', { name: /试销汽水/ })
    .tap()
  // The original's card is still in the document beneath, so the copy's is the last one.
  const copy = card.last()
  await expect(copy).toContainText('1箱=12罐')
  await expect(copy).toContainText('试销品')
  // The whole text of the row must match, so one more amount, a missing one or another order
  // fails. The 18 and the 1.5 are those of the price page.
  await expect(copy.getByRole('row', { name: /标准价/ })).toHaveText('标准价￥18￥1.5￥9')
})

test('no price is lost when a name is changed while the price columns fail', async ({ page, company }) => {
  await company.signIn(page, 'keeper')
  await openPage(page, '/pages/common/itemDetail?type=1')
  const list = at(page, 'common/itemDetail')
  await list.getByPlaceholder('请输入商品名称').fill('麦香村')
  await list.getByRole('button', { name: '搜索' }).tap()
  await list
    .getByRole('button', { name: /麦香村/ })
    .first()
    .tap()
  const card = at(page, 'define/itemDefine')
  const prices = card.getByRole('table')
  // Reading all texts doesn't wait for anything, so a price must be visible before they are kept
  // for the comparison.
  await expect(prices.first()).toContainText('￥')
  const before = await prices.allTextContents()

  // Ordered after the card has its prices and before the form asks for the columns, so that it is
  // the form that meets the failure.
  await company.control({ path: 'selectItemPriceColumnList', code: 1, message: '请稍后再试' })
  await card.getByRole('button', { name: '编辑' }).tap()
  const form = at(page, 'define/addItem')
  await form.getByText('点击重试').waitFor()
  // Without the price columns the form can't be submitted at all; otherwise a save could go out
  // without the prices.
  await expect(form.getByRole('button', { name: '提交' })).toHaveCount(0)
  // The control isn't called again in between, so the failure is counted on to hit one request,
  // and the retry brings the form.
  await form.getByText('点击重试').tap()
  await form.getByLabel('商品名称').fill('麦香村新名')
  // Before the goods is saved it is read once more, and nothing is sent without it.
  await company.control({ path: 'selectItemMasterByID', code: 1, message: '商品正在更新' })
  // This first try ends at the failed read. The form stays open with the new name in it, and the
  // same button then saves it.
  await form.getByRole('button', { name: '提交' }).tap()
  await expect(page.getByText('商品正在更新')).toBeVisible()
  await form.getByRole('button', { name: '提交' }).tap()
  await expect(card).toContainText('麦香村新名')
  // Compared after the card shows the new name, because this check reads once and doesn't retry.
  // Both the texts and their order must be as before.
  expect(await prices.allTextContents()).toEqual(before)
})

test('goods without a bar code get one by the rule, and a label', async ({ page, company }) => {
  await company.signIn(page, 'keeper')
  await openPage(page, '/pages/define/barcodeManagement')
  const menu = at(page, 'define/barcodeManagement')
  const list = at(page, 'common/itemDetail')
  // Begins at the bar code menu and ends with the print dialog submitted. It runs twice for the
  // same goods, before and after codes are made, so the caller must have come back to the menu.
  const print = async () => {
    await menu.getByRole('button', { name: '条码打印' }).tap()
    await list.getByPlaceholder('请输入商品名称').fill('SP00007')
    await list.getByRole('button', { name: '搜索' }).tap()
    // Waits until the search has narrowed the list to one, or the tap after it could meet other
    // goods or several matches.
    await expect(list.getByText(/^规格/)).toHaveCount(1)
    await list.getByText(/^规格/).tap()
    await list.getByRole('button', { name: '开始打印条码' }).tap()
    await page.getByRole('dialog').getByRole('button', { name: '提交' }).tap()
  }
  await print()
  await expect(page.getByText(/条码为空, 无法打印/)).toBeVisible()
  // The dialog has to go before the list can be left, and the menu must be on top for the next
  // step.
  await page.getByRole('dialog').getByRole('button', { name: '取消' }).tap()
  await list.getByRole('button', { name: '返回' }).tap()

  await menu.getByRole('button', { name: '生成条码' }).tap()
  const rule = at(page, 'define/generateBarcode')
  // The rule is saved as the page offers it; nothing is typed into it.
  await rule.getByRole('button', { name: '保存' }).tap()
  await expect(page.getByText('保存成功')).toBeVisible()
  await rule.getByRole('button', { name: '返回' }).tap()
  await print()
  // Eight fixed digits and five more make thirteen. The last five are left open, as the test
  // doesn't say which number these goods get.
  await expect(page.getByText(/69012345\d{5}/)).toBeVisible()
})

test('void goods of two brands are found; the filter still knows them, until it is reset', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'keeper')
  await openPage(page, '/pages/common/itemDetail?type=1')
  const list = at(page, 'common/itemDetail')
  const filter = at(page, 'define/itemDefineScreen')
  const brands = filter.getByRole('textbox', { name: '商品品牌' })
  await list.getByRole('button', { name: '筛选' }).tap()
  await brands.tap()
  for (const name of ['麦香村', '鹭江']) await page.getByRole('checkbox', { name }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await filter.getByRole('radio', { name: '作废' }).tap()
  // The wait is set up before the tap, or the request could be gone before anybody listens.
  // Requests without a body count as no match, and the brand field tells this one from others.
  const asked = page.waitForRequest((request) => request.postData()?.includes('itemBrandID') ?? false)
  await filter.getByRole('button', { name: '确定' }).tap()
  // Only the named fields are compared. The radio for void goods must arrive as 'N', together with
  // the sorting, which the test never touched.
  expect((await asked).postDataJSON()).toMatchObject({
    isEnabled: 'N',
    sortField: 'entryDate',
    sortBy: 'DESC',
  })

  await list.getByRole('button', { name: '筛选' }).tap()
  // The filter opens again with the names in the order they were ticked, joined by a comma.
  await expect(brands).toHaveValue('麦香村,鹭江')
  await filter.getByRole('button', { name: '重置' }).tap()
  await expect(brands).toHaveValue('')
  await expect(filter.getByRole('radio', { name: '正常' })).toBeChecked()
})
