/*
 * Follows a prospective shop from its first entry to a confirmed customer who can be sold to, with
 * visits and photos on the way. Uploads, answers and address lookups are broken, lost or delayed
 * through `company.control`, and the tests check that typed answers stay and that the user is
 * asked before anything is left out. `choose` and `loadCamera` do the repeated work on the forms.
 */
import type { Page } from '@playwright/test'
import { agree, button, findGoods, inTown, killApp, settle, takeGoods, WATER } from './bill.ts'
import { expect, openPage, test } from './company.ts'

test.use(inTown)

/** The field with this label, on the page on top. */
const field = (page: Page, label: string) => page.locator('.van-field:visible').filter({ hasText: label })

async function choose(page: Page, label: string, choice: string) {
  await field(page, label).tap()
  // Some lists offer their choices as buttons and others as checkboxes, so either is accepted. The
  // last match is taken because the text may also stand elsewhere on the page.
  const row = page
    .getByRole('button', { name: choice, exact: true })
    .or(page.getByRole('checkbox', { name: choice }))
  await row.last().tap()
  // The value in the field shows that the choice has arrived, so the next step can't run ahead of
  // it.
  await expect(field(page, label).locator('textarea')).toHaveValue(choice)
}

/** Every photo from now on. */
async function loadCamera(page: Page) {
  const buffer = await page.screenshot()
  // This handler stays on the page and answers later choosers too, so a test just taps 添加图片.
  page.on('filechooser', (chooser) => chooser.setFiles({ name: 'photo.png', mimeType: 'image/png', buffer }))
}

test('a new shop is photographed, visited, confirmed and sold to', async ({ page: killed, company }) => {
  test.slow()
  const name = '环岛路新店'
  await company.signIn(killed, 'sales', { isRemembered: true })
  await openPage(killed, 'pages/intention/intentionCustomerDetail')
  await button(killed, '添加').tap()
  await killed.getByLabel('客户名称').fill(name)
  await choose(killed, '客户类别', '便利店')

  // Phones end apps behind the camera: nothing typed is lost.
  await expect.poll(() => killed.evaluate(() => localStorage.prospectDraft)).toContain('便利店')
  // The app goes on in a new page, and `killed` isn't used after this. Handlers belong to one
  // page, so the camera is loaded on the new one.
  const page = await killApp(killed, company)
  await loadCamera(page)
  await openPage(page, 'pages/intention/intentionCustomerDetail')
  await button(page, '添加').tap()
  await expect(page.getByLabel('客户名称')).toHaveValue(name)
  await button(page, '添加图片').tap()
  await expect(button(page, '查看图片1')).toBeVisible()
  await choose(page, '所属片区', '思明区')
  await button(page, '定位').tap()
  await expect(page.getByLabel('地址')).toHaveValue(/厦门市/)
  await button(page, '提交').tap()

  // The new shop is found in the list by the name that was typed before the app was killed.
  await button(page, name).tap()
  await button(page, '开始拜访').tap()
  await page.getByLabel('拜访人').fill('陈老板')
  await choose(page, '意向指数', '很有意向')
  await button(page, '添加图片').tap()
  await expect(button(page, '查看图片')).toBeVisible()
  // The photo may still be on its way: it goes along all the same.
  await button(page, '提交').tap()
  await agree(page, '你确定要提交么？', '提交')
  await button(page, /拜访详情/).tap()
  await expect(page.getByRole('article')).toContainText('陈老板')
  await expect(page.getByRole('article').getByRole('button', { name: '查看图片1' })).toBeVisible()
  await button(page, '返回').tap()

  await button(page, '审核').tap()
  await agree(page, '该意向客户将审核为正式客户')
  await expect(button(page, '开始拜访')).toBeHidden()

  await openPage(page, 'pages/functions/entry/orderShopping')
  await button(page, '请选择客户').tap()
  await page.getByPlaceholder('请输入客户名称、手机号').fill(name)
  const shop = page.getByRole('article').getByText(name)
  await shop.tap()
  // The picker has to be closed before goods are looked for on the page beneath it.
  await expect(shop).toBeHidden()
  await (await findGoods(page, WATER)).getByRole('checkbox').tap()
  await takeGoods(page)
  await settle(page)
})

test('neither a photo nor an answer is lost unasked', async ({ page, company }) => {
  test.slow()
  await company.signIn(page, 'sales')
  await loadCamera(page)
  await openPage(page, 'pages/intention/intentionCustomerDetail')
  await button(page, /鹭江小吃/).tap()
  await button(page, '开始拜访').tap()
  await page.getByLabel('拜访人').fill('陈老板')
  await choose(page, '意向指数', '考虑中')
  // With 99 failures in store, an upload that is tried again fails as well.
  await company.control({ path: 'AcceptPictureServlet2', isBroken: true, times: 99 })
  await button(page, '添加图片').tap()
  // The picture is shown although its upload fails; the failure comes up as a question on
  // submitting.
  await expect(button(page, '查看图片')).toBeVisible()
  await button(page, '提交').tap()
  await agree(page, '你确定要提交么？', '提交')
  await expect(page.getByText('有1张图片上传失败，是否不带这些图片提交？')).toBeVisible()
  // Cancelling sends nothing and leaves the form as it was, so the same visit can be submitted
  // below.
  await button(page, '取消').tap()
  await expect(page.getByLabel('拜访人')).toHaveValue('陈老板')

  // The visit is stored but its answer is lost. The app can't know which, so it offers 去核对, and
  // the visit is found there.
  await company.control({ path: 'addCompetitorVisit', isLost: true })
  await button(page, '提交').tap()
  await agree(page, '你确定要提交么？', '提交')
  await agree(page, '有1张图片上传失败，是否不带这些图片提交？')
  await agree(page, '拜访可能已经保存', '去核对')
  await expect(page.getByRole('article').first()).toContainText('陈老板')
})

test('what is known of a shop can be corrected, also while its place is looked up', async ({
  page,
  company,
}) => {
  // Nobody has taken a picture of it: the server says `null` then.
  await company.control({ isUntidy: true })
  await company.signIn(page, 'sales')
  await openPage(page, 'pages/intention/intentionCustomerDetail')
  await button(page, /渔港海鲜楼/).tap()
  await button(page, '编辑').tap()
  await page.getByLabel('竞品价格').fill('51.5')
  await company.control({ path: 'getAddressByCoordinate', delay: 2000 })
  await button(page, '定位').tap()
  // Typed while the address is still 2000 ms away: the late answer must fill in the address
  // without undoing this note.
  await page.getByLabel('备注').fill('周一休息')
  await expect(page.getByLabel('地址')).toHaveValue(/思明区/)
  await button(page, '提交').tap()
  await expect(page.getByText('51.5元/箱')).toBeVisible()
  await expect(page.getByText('周一休息')).toBeVisible()

  // A refusal leaves the question open.
  await company.control({ path: 'updateConfirmIntentionCustomer', code: 1, message: '客户名称已存在' })
  await button(page, '审核').tap()
  await agree(page, '该意向客户将审核为正式客户')
  await expect(page.getByText('客户名称已存在')).toBeVisible()
  // Agreed to a second time without another tap on 审核, since the dialog stayed open. The refusal
  // was for one call, so this one succeeds.
  await agree(page, '该意向客户将审核为正式客户')
  await expect(button(page, '开始拜访')).toBeHidden()
})
