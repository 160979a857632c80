/*
 * Walks through the customer files in the browser: a shop is added, renamed, struck off and taken
 * back, then changed and copied on the older pages, and at last added while the answer gets lost.
 * The small helpers open the list, search it and fill the form. Results are mostly read from the
 * lists, where the number of rows tells whether a shop was added once or twice. For the change by
 * a visitor, what the page sends is compared with what it was given.
 */
import type { Page } from '@playwright/test'
import { agree, button, inTown, killApp, openVisit, SHOP } from './bill.ts'
import { expect, openPage, test } from './company.ts'

test.use(inTown)

/** The field with this label, on the page on top. */
const field = (page: Page, label: string) => page.locator('.van-field:visible').filter({ hasText: label })
const rows = (page: Page) => page.getByRole('article')

/** From the work-bench, as its owner goes there. */
async function openList(page: Page) {
  await button(page, '工作台').tap()
  await button(page, /^客户档案$/).tap()
  await expect(rows(page).first()).toBeVisible()
}

async function search(page: Page, name: string) {
  // Pages below the one on top may hold the same box, so only the visible one is meant.
  const box = page.locator('[placeholder="请输入客户名称"]:visible')
  await box.fill(name)
  await box.press('Enter')
}

async function chooseInSheet(page: Page, label: string, choice: string) {
  await field(page, label).tap()
  await page.getByRole('checkbox', { name: choice }).tap()
  // Waits until the choice has reached the form, so that the next tap does not come too early.
  await expect(field(page, label).locator('textarea')).toHaveValue(choice)
}

test('a shop is added at its door, renamed after a question, struck off and taken back', async ({
  page,
  company,
}) => {
  test.setTimeout(240_000)
  const name = '环岛路海景便利店'
  await company.signIn(page, 'boss')
  // A picture of the page itself serves as the photo, so no image file is needed. The listener
  // stands before the first tap and answers the chooser of either photo.
  const buffer = await page.screenshot()
  page.on('filechooser', (chooser) => chooser.setFiles({ name: 'photo.png', mimeType: 'image/png', buffer }))
  await openList(page)
  await button(page, '添加').tap()

  for (const photo of ['门头照', '营业执照']) await button(page, photo).tap()
  await expect(button(page, '删除图片1')).toHaveCount(1)
  await page.getByLabel('客户名称').fill(name)

  await field(page, '客户类别').tap()
  await button(page, '添加类别').tap()
  await page.getByRole('textbox', { name: '客户类别' }).last().fill('海边小店')
  await agree(page, '新增类别')
  // Adding a category does not choose it; it has to be ticked like the others.
  await page.getByRole('checkbox', { name: '海边小店' }).tap()

  await field(page, '所属片区').tap()
  await button(page, '添加').tap()
  await page.getByRole('textbox', { name: '新增片区' }).fill('环岛片区')
  await agree(page, '新增片区')
  await button(page, '环岛片区').tap()
  await button(page, '确定').tap()
  await expect(field(page, '所属片区').locator('textarea')).toHaveValue('环岛片区')

  await chooseInSheet(page, '建档价', '零售价')
  await button(page, '定位').tap()
  await expect(field(page, '地址').locator('textarea')).toHaveValue(/厦门市/)
  // Two quick taps add one shop.
  await button(page, '提交').dblclick()

  await button(page, /^环岛片区/).tap()
  // The area was made for this shop, so a second shop from the double tap would show up here as a
  // second row.
  await expect(rows(page)).toHaveCount(1)
  await expect(rows(page)).toContainText(name)
  // The open debt is what makes the app ask before the name can be changed.
  await company.control({ debt: 100, customerName: name })

  await rows(page).getByText(name).tap()
  await expect(page.getByText('海边小店')).toBeVisible()
  await button(page, '编辑').tap()
  await field(page, '客户名称').tap()
  await agree(page, '此客户还有欠款或预收未处理，确认要修改客户名称？')
  await page.getByRole('textbox', { name: '客户名称' }).fill(`${name}（新）`)
  await button(page, '提交').tap()
  await search(page, `${name}（新）`)
  await rows(page).getByText(`${name}（新）`).tap()

  await button(page, '作废').tap()
  await agree(page, '确定要作废吗?')
  // The old name is part of the new one. The list is empty because shops that were struck off are
  // left out until the filter asks for them.
  await search(page, name)
  await expect(page.getByText('暂无数据')).toBeVisible()
  await button(page, '筛选').tap()
  await page.getByRole('radio', { name: '作废' }).tap()
  await button(page, '确定').tap()
  await expect(page.getByText('客户状态：作废；')).toBeVisible()
  await rows(page).getByText(name).tap()
  await button(page, '启用').tap()
  await agree(page, '确定要启用吗?')

  // Another page has to offer the shop again, which shows that it is back in use.
  await openPage(page, 'pages/functions/signList')
  await page.getByPlaceholder('请输入客户名称、手机号').fill(name)
  await expect(rows(page).getByText(`${name}（新）`)).toBeVisible()
})

test('on the older pages a visitor changes the telephone and nothing else', async ({ page, company }) => {
  test.setTimeout(180_000)
  // This setting brings up the older pages.
  await company.control({ settings: { enterpriseVersion: 99 } })
  await company.signIn(page, 'sales')
  await openVisit(page)
  // The waiting starts before the tap that causes the answer, as it does for the saving below.
  // What the server gave is kept in known, to be compared with what the page sends back.
  const reading = page.waitForResponse(/pubcustomer\/selectCustomerInfoById/)
  await button(page, '修改').tap()
  const { data: known } = await (await reading).json()
  await page.getByLabel('联系电话').fill('13900008888')
  const saving = page.waitForRequest(/pubcustomer\/updateCustomerInfo/)
  await button(page, '提交').tap()
  const saved = (await saving).postDataJSON()
  // The visitor did not touch these, so they must go back with the values the server gave. One
  // that is lost or emptied on the way fails the comparison.
  const kept = 'classifyID domainID smallDomainID itemcodePriceID remark numberVisit checkArrearDate'.split(
    ' ',
  )
  for (const name of kept) expect(saved[name]).toEqual(known[name])
  await expect(page.getByText('13900008888').last()).toBeVisible()

  // A copy leaves the first shop as it was.
  await openPage(page, 'pages/common/customerDetail?type=1')
  await search(page, SHOP)
  const shop = button(page, SHOP)
  await expect(shop).toBeVisible()
  await button(page, '筛选').tap()
  await page.getByRole('radio', { name: '作废' }).tap()
  await button(page, '确定').tap()
  await expect(page.getByText('暂无数据').last()).toBeVisible()
  await button(page, '筛选').tap()
  // The filter keeps its choice when it is opened again, so it has to be reset before the shop,
  // which is in use, can be found.
  await expect(page.getByRole('radio', { name: '作废' })).toBeChecked()
  await button(page, '重置').tap()
  await button(page, '确定').tap()
  await shop.tap()
  await button(page, '复制').tap()
  await page.getByLabel('客户名称').fill('厦港聚友二店')
  await button(page, '提交').tap()
  // After the copy the app is back at the first shop, whose name and telephone must be the same as
  // before.
  await expect(page.getByRole('heading', { name: SHOP })).toBeVisible()
  await expect(page.getByText('13900008888').last()).toBeVisible()
})

test('a new shop whose answer was lost is not added twice', async ({ page: killed, company }) => {
  test.setTimeout(180_000)
  const name = '鹭江夜市小吃'
  await company.signIn(killed, 'boss', { isRemembered: true })
  await openList(killed)
  await button(killed, '添加').tap()
  await killed.getByLabel('客户名称').fill(name)
  await chooseInSheet(killed, '客户类别', '餐饮店')
  await field(killed, '所属片区').tap()
  await button(killed, '思明区').tap()
  await button(killed, '确定').tap()
  await chooseInSheet(killed, '建档价', '批发价')
  await killed.getByLabel('地址').fill('鹭江道1号')
  // The shop is saved and only the answer is lost, so the app can say no more than that it may
  // have been saved.
  await company.control({ path: 'customer/addCustomerInfo', isLost: true })
  await button(killed, '提交').tap()
  await expect(killed.getByText(`客户“${name}”可能已经保存`)).toBeVisible()

  const page = await killApp(killed, company)
  await openList(page)
  await button(page, '添加').tap()
  // The filled form survives the end of the app, so the same shop could easily be submitted again.
  await expect(page.getByLabel('客户名称')).toHaveValue(name)
  await button(page, '提交').tap()
  // The doubt about the first submit survives too, and the user is asked before anything is sent.
  // He goes to check instead, and the single row shows that the first submit had worked and no
  // second one followed.
  await agree(page, `客户“${name}”可能已经保存`, '去核对')
  await search(page, name)
  await expect(rows(page)).toHaveCount(1)
  await expect(rows(page)).toContainText(name)
})
