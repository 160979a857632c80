import type { Locator, Page } from '@playwright/test'
import type { CompositeBill } from '../demo/company/book.ts'
import { button, findGoods, killApp, OTHER_SHOP, settle, SHOP, takeGoods, WATER } from './bill.ts'
import { expect, openPage, test } from './company.ts'

/** Between two shops, some 250 metres from each. */
const HERE = { latitude: 24.4783, longitude: 118.0835 }
test.use({ permissions: ['geolocation'], geolocation: HERE })

// Each walk has a salesman of its own: a visit stays open when a walk fails.

const openShop = async (page: Page, name = SHOP) => {
  await page.getByRole('article').getByText(name).tap()
  await expect(page.getByRole('heading', { name })).toBeVisible()
}

async function trySigningIn(page: Page, answer: Locator) {
  await button(page, '签到').tap()
  // Some shops have been visited today already.
  const again = button(page, '继续')
  await again.or(answer).first().waitFor()
  if (await again.isVisible()) await again.tap()
  await expect(answer).toBeVisible()
}
const signIn = (page: Page) => trySigningIn(page, button(page, '签退'))

async function signOut(page: Page, question: string) {
  await button(page, '签退').tap()
  await expect(page.getByText(question)).toBeVisible()
  await button(page, '确定').tap()
  await expect(page.getByRole('heading', { name: '客户列表' })).toBeVisible()
}

test('each shop keeps its own bill, and what is sold is filed under the visit', async ({ page, company }) => {
  test.slow()
  await company.signIn(page, 'sales')
  await openPage(page, 'pages/functions/signList')
  await openShop(page)
  await button(page, '综合开单').tap()
  await expect(page.getByRole('status')).toHaveText('请先签到')
  await signIn(page)
  await button(page, '综合开单').tap()
  const found = await findGoods(page, WATER)
  await found.getByRole('checkbox').tap()
  await takeGoods(page)
  await button(page, '返回').tap()
  await signOut(page, '你有未提交的单据，确定要签退吗？')

  await openShop(page, OTHER_SHOP)
  await signIn(page)
  await button(page, '综合开单').tap()
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
  await (await findGoods(page, WATER)).getByRole('checkbox').tap()
  await takeGoods(page)
  await settle(page)
  await button(page, '结账').tap()
  await button(page, '提交').tap()
  await expect(page.getByRole('heading', { name: '蓝牙打印' })).toBeVisible()
  await button(page, '返回').tap()
  await signOut(page, '确定要签退吗？')
  const bills = await company.control<CompositeBill[]>({ savedBills: true })
  expect(bills.at(-1)).toMatchObject({ visitNo: expect.stringMatching(/^DXD/) })

  await openShop(page)
  await signIn(page)
  await button(page, '综合开单').tap()
  await expect(page.getByRole('article')).toContainText(WATER)
})

test('a visit that begins with a photo is offered again after the app was killed', async ({
  page,
  company,
}) => {
  test.slow()
  await company.control({ settings: { isPhotoSignIn: 'Y' } })
  await company.signIn(page, 'huangzq', { isRemembered: true })
  const buffer = await page.screenshot()
  page.on('filechooser', (chooser) => chooser.setFiles({ name: 'photo.png', mimeType: 'image/png', buffer }))
  await openPage(page, 'pages/functions/signList')
  await openShop(page)
  await signIn(page)

  const reopened = await killApp(page, company)
  await button(reopened, '工作台').tap()
  await button(reopened, /^拜访$/).tap()
  await expect(reopened.getByRole('heading', { name: SHOP })).toBeVisible()
  await signOut(reopened, '确定要签退吗？')
})

test('who is too far away, or nowhere, reads why he cannot sign in', async ({ context, page, company }) => {
  await company.signIn(page, 'wuyl')
  await openPage(page, 'pages/functions/signList')
  await openShop(page)
  await context.setGeolocation({ ...HERE, latitude: HERE.latitude + 0.02 })
  await trySigningIn(page, page.getByText('超出签到偏差距离'))
  await context.clearPermissions()
  await trySigningIn(page, page.getByText('是否允许获取您的定位？'))
})

test('lost answers to signing in and out end in one visit that is closed once', async ({ page, company }) => {
  await company.signIn(page, 'caijh')
  await openPage(page, 'pages/functions/signList')
  await openShop(page)
  await company.control({ path: 'signSubmitMobile', isLost: true })
  await signIn(page)
  await company.control({ path: 'signOutMobile', isLost: true })
  await signOut(page, '确定要签退吗？')
  await expect(button(page, '拜访中')).toBeHidden()
})

test('the shops are there although the phone finds no place', async ({ page, company }) => {
  await page.addInitScript(() => (navigator.geolocation.getCurrentPosition = () => {}))
  await company.signIn(page, 'xumf')
  await openPage(page, 'pages/functions/signList')
  await expect(page.getByRole('article').first()).toBeVisible()
})
