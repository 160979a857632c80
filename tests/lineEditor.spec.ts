/*
 * Works on one line of a bill in its editor: gifts, returns with a cause, special prices, and the
 * layout with enlarged text. Three tests start from the editor opened on one box of water; the
 * setting or answer that two of them change is put in place before the sign-in. What the editor
 * confirms is then looked up on the bill.
 */
import type { Page } from '@playwright/test'
import {
  boxButton,
  button,
  chooseCustomer,
  findGoods,
  inTown,
  openBill,
  OTHER_SHOP,
  SHOP,
  startBill,
  takeGoods,
  WATER,
} from './bill.ts'
import { expect, test } from './company.ts'

test.use(inTown)

/** The line editor on water for a new bill, of which one box is taken. */
async function openEditor(page: Page) {
  await openBill(page)
  await chooseCustomer(page)
  const water = await findGoods(page, WATER)
  await water.getByRole('checkbox').tap()
  await boxButton(water).tap()
  return page.getByRole('dialog')
}

test('a gift and a return with its cause go into the bill, and the bill to another customer', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'sales')
  const editor = await openEditor(page)
  const more = editor.getByRole('button', { name: '增加' })
  // The kind is chosen first, then the quantity raised, so that the box counts as a gift, and
  // below as a return.
  await editor.getByRole('button', { name: '赠品' }).tap()
  await more.tap()
  await editor.getByRole('tab', { name: '退货' }).tap()
  await editor.getByRole('button', { name: '过期' }).tap()
  await more.tap()
  await editor.getByRole('button', { name: '确定' }).tap()

  await page.getByPlaceholder('搜索').fill('')
  await button(page, '促销').tap()
  const sets = page.getByRole('article').first()
  await sets.getByRole('checkbox').tap()
  await sets.getByRole('button', { name: '增加' }).tap()
  await takeGoods(page)
  const lines = page.getByRole('article')
  // The sold box, the gift and the promotion; the return is listed under its own tab.
  await expect(lines).toHaveCount(3)
  // Ticking takes one set, the button adds the second.
  await expect(lines.last()).toContainText('2组')

  await chooseCustomer(page, OTHER_SHOP, SHOP)
  await button(page, '切换客户，不刷新价格').tap()
  // A promotion belongs to its customer.
  await expect(lines).toHaveCount(2)
  await page.getByRole('tab', { name: '退货' }).tap()
  await expect(lines).toContainText('过期')
  // The box that was sold and the one that came back cost the same; the gift costs nothing.
  await expect(page.getByText('总计')).toContainText('￥0')
})

test('without the right only special prices can be changed', async ({ page, company }) => {
  await company.control({ settings: { isUpdatePirce: 'N' } })
  await company.signIn(page, 'sales')
  const editor = await openEditor(page)
  const price = editor.getByRole('textbox', { name: '箱单价' })
  await expect(price).toBeDisabled()
  await editor.getByRole('button', { name: '特价' }).tap()
  await price.fill('12')
  // 12 / 0.5 = 24 bottles a box: the price of the other unit follows the one typed.
  await expect(editor.getByRole('textbox', { name: '瓶单价' })).toHaveValue('0.5')
})

test('who takes nothing back offers no returns, neither with new goods nor on a line', async ({
  page,
  company,
}) => {
  await page.route(/selectMobileMenuBusiness/, async (route) => {
    const answer = await (await route.fetch()).json()
    // The real answer passes through with just this entry changed, so the other kinds of business
    // stay as they were.
    for (const part of answer.data.businessType) if (part.businessType === 'XST') part.isSelected = 'N'
    await route.fulfill({ json: answer })
  })
  await company.signIn(page, 'sales')
  const editor = await openEditor(page)
  await expect(editor.getByRole('tab')).toHaveText(['销售'])
  await editor.getByRole('button', { name: '确定' }).tap()
  await takeGoods(page)
  const line = page.getByRole('article')
  // Shows that the line's buttons are drawn, without which the missing return button would prove
  // nothing.
  await expect(line.getByRole('button', { name: '历史' })).toBeVisible()
  await expect(line.getByRole('button', { name: '退货' })).toHaveCount(0)
})

test('with large text on a narrow phone a quantity can still be raised', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await startBill(page)
  // Added after the bill is open, since a page load would drop the style.
  await page.addStyleTag({ content: 'html { text-size-adjust: 150% !important }' })
  // Chromium looks at a container's queries again when its width changes.
  await page.setViewportSize({ width: 320, height: 844 })
  const line = page.getByRole('article')
  await line.getByText(WATER).tap()
  await line.getByRole('textbox', { name: '提数量' }).fill('120')
  // A ratio of 1 asks for the whole button inside the 320 pixels, next to a number of three
  // digits.
  await expect(line.getByRole('button', { name: '增加提数量' })).toBeInViewport({ ratio: 1 })
})
