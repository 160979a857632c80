/*
 * Plays a salesman's day in a browser: he opens a shop from the list, signs in there, writes
 * bills, takes photos or rates the shop, and signs out. `openShop` leaves the shop's page on
 * screen, which `signIn` needs, and `signOut` ends on the customer list, so another `openShop` can
 * follow directly. The `company` fixture is the other side: it signs users in, hands out saved
 * bills and arranges answers that fail or get lost. Such an answer has to be arranged before the
 * tap that asks for it.
 */
import type { Locator, Page } from '@playwright/test'
import type { CompositeBill } from '../demo/company/book.ts'
import { button, findGoods, killApp, OTHER_SHOP, settle, SHOP, takeGoods, WATER } from './bill.ts'
import { expect, openPage, test } from './company.ts'

/** Between two shops, some 250 metres from each. */
const HERE = { latitude: 24.4783, longitude: 118.0835 }
// Position and permission belong to the browser context. The test about distance changes both
// later through `context`, which leaves the other tests alone.
test.use({ permissions: ['geolocation'], geolocation: HERE })

/**
 * The name is looked for inside the list's articles and then as a heading, so the helper returns
 * when the shop's page is open and later taps can't land on the list.
 */
const openShop = async (page: Page, name = SHOP) => {
  await page.getByRole('article').getByText(name).tap()
  await expect(page.getByRole('heading', { name })).toBeVisible()
}

/**
 * `answer` is whatever the attempt should end in: the sign-out button after a success, or the text
 * of a refusal.
 */
async function trySigningIn(page: Page, answer: Locator) {
  await button(page, '签到').tap()
  // Some shops have been visited today already.
  const again = button(page, '继续')
  // Waits for whichever comes first, the question or the answer. `isVisible` on the next line
  // doesn't wait, so without this it could look too early and leave the question unanswered.
  // `first()` is needed because a locator that matches both would be an error.
  await again.or(answer).first().waitFor()
  if (await again.isVisible()) await again.tap()
  await expect(answer).toBeVisible()
}
/**
 * Being signed in is told by the button 签退, which takes the place of a message.
 */
const signIn = (page: Page) => trySigningIn(page, button(page, '签退'))

/**
 * `question` differs with what is left undone: after a bill that wasn't submitted the app mentions
 * it, otherwise it just asks whether to sign out.
 */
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
  // Before signing in, the tap on 综合开单 brings a message and no entry page, so the same button is
  // tapped again once the visit has begun.
  await expect(page.getByRole('status')).toHaveText('请先签到')
  await signIn(page)
  await button(page, '综合开单').tap()
  const found = await findGoods(page, WATER)
  await found.getByRole('checkbox').tap()
  await takeGoods(page)
  await button(page, '返回').tap()
  // The goods taken here stay unsubmitted on purpose: the last visit of this test expects to find
  // them again.
  await signOut(page, '你有未提交的单据，确定要签退吗？')

  await openShop(page, OTHER_SHOP)
  await signIn(page)
  await button(page, '综合开单').tap()
  // The draft of the first shop must not show up here, although it was left a moment ago.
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
  // The bill just submitted is the last one saved, and it carries the number of a visit, which
  // begins with DXD.
  expect(bills.at(-1)).toMatchObject({ visitNo: expect.stringMatching(/^DXD/) })

  await openShop(page)
  await signIn(page)
  await button(page, '综合开单').tap()
  // Back at the first shop its draft still holds the water, even though a bill for another shop
  // was submitted in between.
  await expect(page.getByRole('article')).toContainText(WATER)

  // `bills` was read before the third visit began, so its last entry is the bill of the second
  // shop.
  const { billNo, visitNo } = bills.at(-1)!
  await company.signIn(page, 'boss')
  // The script is a string because `navigateTo` is a global of the app and unknown to the test's
  // types. The page is given the number of the visit in the field `billNo`, and the number of the
  // bill itself must then appear under the tab 综合单据.
  await page.evaluate(
    `navigateTo('/pages/report/visitBillDetail').then((page) => page.emit('billDetail', { billNo: '${visitNo}' }))`,
  )
  await page.getByRole('tab', { name: '综合单据' }).tap()
  await expect(page.getByText(billNo)).toBeVisible()
})

test('while the page of a shop is on its way no other one is chosen: what is written is for the shop on screen', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'sales')
  await openPage(page, 'pages/functions/signList')
  const other = page.getByRole('article').getByText(OTHER_SHOP)
  // The place is measured while the list is at rest, because the second tap goes to bare
  // coordinates. A tap on the locator would wait until the shop can be tapped and so miss the
  // moment in question.
  const { x, y } = (await other.boundingBox())!
  // Holds back each script by a second, which leaves the shop's page on its way while the second
  // tap lands on the list.
  await page.route('**/assets/*.js', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1000))
    await route.continue()
  })
  await page.getByRole('article').getByText(SHOP).tap()
  await page.touchscreen.tap(x + 5, y + 5)
  await expect(page.getByRole('heading', { name: SHOP })).toBeVisible()
  await page.unroute('**/assets/*.js')
  await signIn(page)
  await button(page, '费用').tap()
  await button(page, '现金').tap()
  await expect(page.getByText(SHOP).last()).toBeVisible()
  // The expense must name the shop on screen. `toBeHidden` also holds when the other name isn't on
  // the page at all.
  await expect(page.getByText(OTHER_SHOP).last()).toBeHidden()
})

/**
 * `kind` plays no part in the tap, which goes to the first free place. It names the photo that
 * must be there afterwards, with its button for deleting. `loadCamera` has to come first, or
 * nobody answers the file chooser.
 */
const takePhoto = async (page: Page, kind: string) => {
  await page.getByRole('button', { name: '添加图片' }).first().tap()
  // Watermarks take their time on a busy machine.
  await expect(button(page, `删除${kind}`)).toBeVisible({ timeout: 20_000 })
}
/** Every photo from now on. */
async function loadCamera(page: Page) {
  // The photo is a piece of the screen as it looks now, so no image file is needed. The listener
  // belongs to this page object and stays, so one call serves all photos taken on it.
  const buffer = await page.screenshot({ clip: { x: 0, y: 0, width: 390, height: 300 } })
  page.on('filechooser', (chooser) => chooser.setFiles({ name: 'photo.png', mimeType: 'image/png', buffer }))
}

test('photos and a rating are sent before the visit ends', async ({ page, company }) => {
  test.slow()
  await page.addInitScript(() => {
    navigator.canShare = () => true
    navigator.share = async (shared) => void (document.title = `shared ${shared!.files![0]!.type}`)
  })
  await company.signIn(page, 'sales')
  await loadCamera(page)
  await openPage(page, 'pages/functions/signList')
  await openShop(page)
  await signIn(page)

  await button(page, '陈列拍照').tap()
  await takePhoto(page, '门头')
  const confirm = page.getByRole('dialog').getByRole('button', { name: '提交' })
  // The anchors keep out the button 提交并分享, whose name begins the same way.
  await button(page, /^提交$/).tap()
  await confirm.tap()
  await expect(page.getByText('带*拍照类型必传图片')).toBeVisible()
  // The box has a button of the same name.
  await expect(confirm).toBeHidden()
  await button(page, '取消').tap()
  await button(page, '签退').tap()
  // Signing out is refused while a photo is unsent, and 确定 leads back to the photos, where the one
  // taken before is still present.
  await expect(page.getByText('你有1张未上传的图片，请先上传后再签退。')).toBeVisible()
  await button(page, '确定').tap()
  await expect(button(page, '删除门头')).toBeVisible()
  await takePhoto(page, '主货架')
  await button(page, '提交并分享').tap()
  await confirm.tap()
  await page.getByRole('checkbox', { name: '照片2' }).tap()
  await button(page, '分享到微信').tap()
  await expect(page).toHaveTitle('shared image/png')
  await button(page, '关闭').tap()

  await button(page, '拜访评分').tap()
  await page.getByText('价格标签').tap()
  await page.getByRole('textbox', { name: '有标签的商品' }).fill('3')
  await takePhoto(page, '图片1')
  await button(page, '保存').tap()
  await expect(page.getByText('3个/0.3分')).toBeVisible()
  await button(page, '取消').tap()
  await button(page, '签退').tap()
  await expect(page.getByText('拜访评分未提交，请先提交再签退~')).toBeVisible()
  await button(page, '确定').tap()
  // The rating arrives but its answer doesn't. The button must show 0.3分 as the last rating all
  // the same, and signing out is then no longer held up.
  await company.control({ path: 'updateVisitRating', isLost: true })
  await button(page, '提交').tap()
  await expect(button(page, /^0.3分\s*上次评分/)).toBeVisible()
  await signOut(page, '确定要签退吗？')
})

test('photos taken at one shop are neither shown nor lost at the next', async ({ page, company }) => {
  test.slow()
  await company.signIn(page, 'sales')
  await loadCamera(page)
  await openPage(page, 'pages/functions/signList?order=3')
  // Unlike `openShop` this doesn't wait for a heading. In this list a tap leads straight to the
  // photos or, if some are left from another shop, to a question.
  const open = (shop: string) => page.getByRole('article').getByText(shop).tap()
  await open(SHOP)
  // A photo that can't be sent waits on the phone, where hundreds have room.
  await company.control({ path: 'AcceptPictureServlet2', isBroken: true, times: 99 })
  await takePhoto(page, '门头')
  await expect(button(page, '重新上传')).toBeVisible()
  await button(page, '取消').tap()
  // The entry has to stay short even with a photo waiting, so it has no room for the picture
  // itself.
  expect(await page.evaluate(() => localStorage.getItem('displayPhotoList')!.length)).toBeLessThan(5000)

  await open(OTHER_SHOP)
  const question = page.getByText(`${SHOP}还有1张照片没有提交`)
  await expect(question).toBeVisible()
  await button(page, '取消').tap()
  await open(SHOP)
  const photo = button(page, '查看门头').getByRole('presentation')
  // An image with a broken source is still an element on the page, but its natural width is 0.
  // Polling gives the picture time to load from where it was kept.
  await expect.poll(() => photo.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)
  await company.control({ mended: true })
  await button(page, '重新上传').tap()
  await expect(button(page, '重新上传')).toBeHidden()
  await button(page, '取消').tap()

  await open(OTHER_SHOP)
  // The first shop's photo has been sent by now but not submitted, so the question comes once
  // more. Going on must start with an empty set for this shop.
  await button(page, '继续拍照').tap()
  await expect(question).toBeHidden()
  await expect(button(page, '删除门头')).toBeHidden()
  await takePhoto(page, '门头')
  await button(page, '取消').tap()
  await open(SHOP)
  // Now the roles are reversed: the photo waiting belongs to the other shop, and the question
  // names that one.
  await expect(page.getByText(`${OTHER_SHOP}还有1张照片没有提交`)).toBeVisible()
})

test('a photo that cannot be loaded is named, and the others are shared', async ({ page, company }) => {
  await page.addInitScript(() => {
    navigator.canShare = () => true
    // Sharing fails by itself here, which tells a refusal by the phone apart from a photo that
    // couldn't be loaded.
    navigator.share = () => Promise.reject(new Error())
  })
  await company.signIn(page, 'sales')
  const visitPics = ['poster-1.svg', 'gone.jpg'].map((name) => `${company.url}android/files/${name}`)
  await page.evaluate(
    `navigateTo('/pages/functions/displayPhotoShare').then((page) => page.emit('params', ${JSON.stringify({ visitPics })}))`,
  )
  await page.getByRole('checkbox', { name: '照片1' }).tap()
  await page.getByRole('checkbox', { name: '照片2' }).tap()
  await expect(page.getByText('照片2加载失败')).toBeVisible()
  await button(page, '分享到朋友圈').tap()
  await expect(page.getByText('分享失败，请稍后再试')).toBeVisible()
})

test('a visit that begins with a photo is offered again after the app was killed', async ({
  page,
  company,
}) => {
  test.slow()
  // The setting is made before signing in, and the camera is loaded before the visit, since
  // signing in now asks for a photo.
  await company.control({ settings: { isPhotoSignIn: 'Y' } })
  await company.signIn(page, 'sales', { isRemembered: true })
  await loadCamera(page)
  await openPage(page, 'pages/functions/signList')
  await openShop(page)
  await signIn(page)

  // From here on `reopened` is the page to use; the old one went with the app. `isRemembered` is
  // what spares another sign-in.
  const reopened = await killApp(page, company)
  await button(reopened, '工作台').tap()
  await button(reopened, /^拜访$/).tap()
  await expect(reopened.getByRole('heading', { name: SHOP })).toBeVisible()
  await signOut(reopened, '确定要签退吗？')
})

test('who is too far away, or nowhere, reads why he cannot sign in', async ({ context, page, company }) => {
  await company.signIn(page, 'sales')
  await openPage(page, 'pages/functions/signList')
  await openShop(page)
  // A degree of latitude is about 111 km, so 0.02 moves the phone some 2.2 km north, far beyond
  // the 250 metres of `HERE`.
  await context.setGeolocation({ ...HERE, latitude: HERE.latitude + 0.02 })
  await trySigningIn(page, page.getByText('超出签到偏差距离'))
  await context.clearPermissions()
  await trySigningIn(page, page.getByText('是否允许获取您的定位？'))
})

test('lost answers to signing in and out end in one visit that is closed once', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await openPage(page, 'pages/functions/signList')
  const shop = page.getByRole('article').filter({ hasText: OTHER_SHOP })
  await openShop(page, OTHER_SHOP)
  // Both requests reach the company and lose their answers. The list must then show the shop as
  // visited and no visit as still running.
  await company.control({ path: 'signSubmitMobile', isLost: true })
  await signIn(page)
  await company.control({ path: 'signOutMobile', isLost: true })
  await signOut(page, '确定要签退吗？')
  await expect(shop).toContainText('今天已拜访')
  await expect(button(page, '拜访中')).toBeHidden()
})

test('what is written at the shop goes under its visit, though its number comes late', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'sales')
  await openPage(page, 'pages/functions/signList')
  await openShop(page)
  await signIn(page)
  // Leaves by going back, not by signing out, so the visit stays open while the app is used
  // elsewhere.
  await button(page, '返回').tap()
  await expect(button(page, '签退')).toBeHidden()
  await button(page, '返回').tap()
  // What is begun there belongs to no visit.
  await button(page, '工作台').tap()
  await expect(page.getByRole('heading', { name: '工作台' })).toBeVisible()
  await openPage(page, 'pages/functions/signList')
  // With this answer failing, the shop's page opens without the number of the running visit.
  await company.control({ path: 'selectSignOutCustomer', code: 'B1', message: '系统繁忙' })
  await openShop(page)
  // The wait begins before the tap, as a request sent earlier would go unseen. It is awaited
  // later, when its body can be read.
  const debts = page.waitForRequest(/selectSalPayList/)
  await button(page, '收欠款').tap()
  expect((await debts).postDataJSON().shopSalesBillNo).toMatch(/^DXD/)
})

test('the shops are there although the phone finds no place', async ({ page, company }) => {
  // Neither callback is ever called. That is harder than a refusal, which would at least be an
  // answer to go on with.
  await page.addInitScript(() => (navigator.geolocation.getCurrentPosition = () => {}))
  await company.signIn(page, 'sales')
  await openPage(page, 'pages/functions/signList')
  await expect(page.getByRole('article').first()).toBeVisible()
})
