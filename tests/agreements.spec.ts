/*
 * Follows display agreements that are paid in money or end early. The first test has a salesman
 * and the owner on separate pages: one signs and collects, the other approves and later strikes a
 * payment, so each step relies on what the other page has done before. Failures are staged on the
 * way, and the saved bills tell whether a period was paid twice. The second test replaces a
 * half-filled form by a template, submits a revisit while its photo is uploading and terminates an
 * agreement.
 */
import type { Page } from '@playwright/test'
import type { Bill } from '../demo/company/book.ts'
import { agree, button, chooseCustomer, inTown, openVisit, SHOP } from './bill.ts'
import { expect, openPage, test, type Company } from './company.ts'

test.use(inTown)

const told = (page: Page, text: string) => expect(page.getByRole('status')).toHaveText(text)
const cards = (page: Page) => page.getByRole('article').filter({ visible: true })
const field = (page: Page, name: string) => page.getByLabel(name, { exact: true }).last()
/**
 * Gives the bills saved so far, so a test has to note how many there were before its own.
 */
const paidToday = (company: Company) => company.control<Bill[]>({ savedBills: 'FHD' })

/** Every photo from now on. */
async function loadCamera(page: Page) {
  // A piece of the current screen serves as the photo, which spares a picture file. The listener
  // stays for the life of the page, so this has to run before the first tap that opens a file
  // chooser.
  const buffer = await page.screenshot({ clip: { x: 0, y: 0, width: 390, height: 300 } })
  page.on('filechooser', (chooser) => chooser.setFiles({ name: 'photo.png', mimeType: 'image/png', buffer }))
}

const openList = (page: Page) => button(page, '陈列协议').tap()
/** The one that was signed last, from the list on top. */
async function openLatest(page: Page, sign: string) {
  // Relies on the newest agreement being the first card.
  await cards(page).first().getByRole('button').first().tap()
  await expect(page.getByText(sign).filter({ visible: true })).toBeVisible()
}

/** Three periods of 100, which the owner approves from a visit-sale order for the shop. */
async function sign(page: Page, office: Page) {
  await button(page, '新签协议').tap()
  await field(page, '标题').fill('端架三期')
  await field(page, '陈列形式').tap()
  await page.getByText('堆头费', { exact: true }).last().tap()
  await field(page, '协议周期').fill('3')
  await field(page, '兑付周期').fill('3')
  await field(page, '每期兑付').fill('100')
  // Three periods of 100 make 300.
  await expect(page.getByText('共300元')).toBeVisible()
  await button(page, '添加图片').tap()
  // The picture has to be in the form before it is submitted; the owner later looks for exactly
  // one attachment.
  await expect(page.getByRole('button', { name: /^查看图片/ })).toBeVisible()
  await button(page, '提交').tap()
  await told(page, '提交成功')
  await expect(cards(page).first()).toContainText('待审核')

  await openPage(office, '/pages/newEntry/promotion/promotionShopping?menuID=84')
  await chooseCustomer(office)
  await button(office, '协议兑付').tap()
  // The count of attachments shows that the photo arrived with the agreement.
  await openLatest(office, '点击查看附件(1张)')
  await button(office, '操作').tap()
  await button(office, '审核').tap()
  await agree(office, '确定要审核该单据么？')
  await told(office, '操作成功')
  await expect(cards(office).first()).toContainText('已审核')
}

test('each period of a display agreement is paid once', async ({ page, company, browser }) => {
  test.setTimeout(120_000)
  // Two contexts keep the sessions apart, which also lets both sign in at the same time.
  const office = await (await browser.newContext()).newPage()
  await Promise.all([company.signIn(page, 'sales'), company.signIn(office, 'boss')])
  await loadCamera(page)
  await openVisit(page)
  await openList(page)
  await sign(page, office)
  // The list was loaded before the approval, so it is left and opened again.
  await page.goBack()
  await openList(page)

  // 60 in cash, 40 over an account. Two taps, and the answer is lost: still one period.
  const before = (await paidToday(company)).length
  // Gives the shop something to owe, so that the second period can be set off against a debt.
  await company.control({ debt: 100, customerName: SHOP })
  await openLatest(page, '本次兑付为第1期兑付，共3期')
  await button(page, '支付方式').tap()
  // Of the 100 that are due, 60 are typed as cash; the account chosen next takes the remaining 40.
  await field(page, '现金').fill('60')
  await button(page, '请选择').tap()
  await button(page, '微信').tap()
  await button(page, '确定').tap()
  await expect(page.getByText('详情：现金：60元，微信：40元')).toBeVisible()
  // Stops one request before it leaves the page, so nothing is saved. The user reads the same
  // message as when a saved bill's answer is lost, and the form must cope with both.
  await page.route('**/saveSalDocketHead', (route) => route.abort(), { times: 1 })
  await button(page, '提交').tap()
  await agree(page, '提交结果未知')
  // Nothing has arrived: the period is still due, and what was typed is there.
  await company.control({ path: 'saveSalDocketHead', isLost: true })
  await button(page, '提交').dblclick()
  // After an unknown result the form warns that the bill may exist, and sends it again only when
  // told to.
  await agree(page, '单据可能已经保存：第1期', '再次提交')
  await agree(page, '提交结果未知')
  await expect(page.getByText('本次兑付为第2期兑付，共3期')).toBeVisible()
  // Skips the bills from before this payment. Three attempts and a double tap must leave a single
  // new one, with -60 and -40 as its postings.
  const [first, ...others] = (await paidToday(company)).slice(before)
  expect(first!.postings).toMatchObject([{ amount: -60 }, { amount: -40 }])
  expect(others).toEqual([])

  // The next one lowers what the shop owes. It is asked about on another day, too.
  await page.goBack()
  await openLatest(page, '本次兑付为第2期兑付，共3期')
  await page.getByRole('radio', { name: '挂账' }).tap()
  const debt = page.getByText(/^欠款余额：.*元/)
  // Cuts off the five characters of the label; parseFloat then stops at the unit. 欠款余额：250.5元
  // gives 250.5.
  const owed = parseFloat((await debt.innerText()).slice(5))
  await button(page, '提交').tap()
  await agree(page, '确定要兑付第2期么？')
  await told(page, '提交成功')
  await expect(cards(page).first()).toContainText('已兑付2期，剩余1期')
  await openLatest(page, '本次兑付为第3期兑付')
  await page.getByRole('radio', { name: '挂账' }).tap()
  // The second payment has lowered the debt by 100. Rounding to cents removes the traces of binary
  // fractions: 250.5 owed before gives 150.5.
  await expect(debt).toHaveText(`欠款余额：${Math.round(100 * (owed - 100)) / 100}元`)

  // The owner strikes the first: two periods are open.
  await openPage(office, '/pages/report/visitBillDetail?type=1&title=历史单据')
  await office.getByRole('tab', { name: /^费用\d*$/ }).tap()
  // The number comes from the bill that was read back after the first payment.
  await office.getByText(first!.billNo).tap()
  await expect(office.getByRole('heading', { name: '兑付内容' })).toBeVisible()
  await button(office, '操作').tap()
  await button(office, '红冲').tap()
  await agree(office, '确定要红冲该单据么？')
  await told(office, '操作成功')
  await expect(office.getByText('兑付内容')).toBeHidden()
  await office.goBack()
  // Two of three periods were paid, and the third was opened but not submitted. Striking the first
  // leaves one paid and two open.
  await expect(cards(office).first()).toContainText('已兑付1期，剩余2期未兑付')
})

test('an agreement that ends is shown so at once; a revisit waits for its photo', async ({
  page,
  company,
}) => {
  test.slow()
  await company.signIn(page, 'boss')
  await loadCamera(page)
  await openPage(page, 'pages/functions/signList?order=9')
  await page.getByRole('article').getByText('鹭江顺兴生鲜超市').tap()
  // Looked up by its amount, so it finds the same card again after its state has changed.
  const money = cards(page).filter({ hasText: '￥600元' })

  // A template takes the place of all that was filled in.
  await expect(money).toContainText('正在执行')
  await button(page, '新签协议').tap()
  // Both fields must be overwritten: the title by the template's own, the remark by nothing.
  await field(page, '标题').fill('不要的')
  await field(page, '备注').fill('不要的')
  await button(page, '模板').tap()
  await page.getByText('饮料堆头模板').tap()
  await agree(page, '使用此模板将清空所有已填选项')
  await expect(page.getByText(/等3个商品任选/)).toBeVisible()
  await expect(field(page, '标题')).toHaveValue('夏季饮料堆头')
  await expect(field(page, '备注')).toHaveValue('')
  await page.goBack()

  await money.getByRole('button', { name: '回访' }).tap()
  // Holds the upload for three seconds, long enough to see it under way and to submit in the
  // meantime.
  await company.control({ path: 'AcceptPictureServlet2', delay: 3000 })
  await button(page, '添加图片').tap()
  // Either sign of a running upload will do. Both may be there at once, hence the first.
  await expect(
    page
      .getByRole('img', { name: '正在上传的图片' })
      .or(page.getByLabel(/正在上传/))
      .first(),
  ).toBeVisible()
  await button(page, '提交').tap()
  await told(page, '提交成功')

  await money.getByRole('button').first().tap()
  await page.getByRole('tab', { name: '回访历史' }).tap()
  // The picture next to the newest time shows that submitting waited for the upload and did not
  // drop it.
  await expect(page.locator('time').first().locator('..').getByRole('img')).toBeVisible()
  await button(page, '协议详情').tap()
  await expect(page.getByText('陈列要求')).toBeVisible()
  await button(page, '操作').tap()
  await button(page, '终止并复制').tap()
  await agree(page, '确定要终止该单据么？')
  // The copy opens as a new form that already has the title of the terminated agreement.
  await expect(field(page, '标题')).toHaveValue('收银台端架陈列')
  // The form is left: what was done is done.
  await page.goBack()
  await button(page, '操作').tap()
  await expect(button(page, '复制')).toBeVisible()
  // A name given as a string matches parts of names, so this also rules out 终止并复制, which would
  // have satisfied the line above.
  await expect(button(page, '终止')).toBeHidden()
  // Three steps back: from the open menu, from the details and from the agreement's own page to
  // the list.
  await page.goBack()
  await page.goBack()
  await page.goBack()
  await expect(money).toContainText('已终止')
})
