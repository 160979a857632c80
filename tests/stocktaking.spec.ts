/*
 * Plays stock counts through in the browser as keeper, boss and salesman, both on the sheet with
 * one article per line and on the older pages, and checks what ends up in the books. The helpers
 * build on one another: a warehouse is chosen, a goods is searched, a difference from the book
 * figure is entered, and the count is submitted. An unfinished sheet lives in localStorage under
 * 'invInfo', so a test can kill the app and expect the count to go on. What the server answers is
 * steered through company.control, which has to be called before the step that sends the request.
 */
import type { Locator, Page } from '@playwright/test'
import { agree, button, killApp, WATER } from './bill.ts'
import { expect, openPage, test } from './company.ts'

// Called outside a test, this triples the timeout for the whole file, whose tests walk through
// many pages in a row.
test.slow()

const HOUSE = '鹭岛总仓'
const BEER = '鹭江啤酒 精酿白啤 330ml'

// Without the rights of the larger edition nothing is printed after a save.
test.beforeEach(({ company }) => company.control({ settings: { enterpriseVersion: 99 } }))

/** On the page on top. */
const rows = (page: Page) => page.locator('[data-route]:visible').getByRole('article')
/**
 * A row may hold the same step button for several units. The first one moves the boxes, as texts
 * such as 盘盈:1箱 confirm later.
 */
const boxes = (row: Locator, step: '增加' | '减少') => row.getByRole('button', { name: step }).first()

/**
 * Ends with the tap on the warehouse. Whether a fresh count is offered or a running one is asked
 * about is left to the caller, since that depends on the state of the warehouse.
 */
async function chooseHouse(page: Page, name = HOUSE) {
  await button(page, '工作台').tap()
  await expect(page.getByRole('heading', { name: '工作台' })).toBeVisible()
  await button(page, '库房盘点').tap()
  await page.getByText(name).tap()
}

/** The search of the goods list waits for its key. */
async function find(page: Page, name: string) {
  const field = page.getByPlaceholder('搜索').last()
  await field.fill(name)
  await field.press('Enter')
  // Waits for the result of the search. Without it the next tap could hit a row of the list as it
  // was before.
  await expect(rows(page).first()).toContainText(name)
  // A locator is looked up anew at each use, so this means whatever row is first at that moment.
  // It is good until the next search.
  return rows(page).first()
}

/** As much as the books say, and a box more or less. */
async function count(page: Page, name: string, step: '增加' | '减少') {
  const row = await find(page, name)
  await row.getByRole('heading').tap()
  // Nobody has counted it so far, which is not to say that there is none.
  await expect(row).toContainText('请输入')
  // 盘平 sets the count to the book figure, so the single step after it makes a difference of
  // exactly one box: 盘盈:1箱 upwards, 盘亏:1箱 downwards.
  await row.getByRole('button', { name: '盘平' }).tap()
  await boxes(row, step).tap()
  await row.getByRole('heading').tap()
  return row
}

/** Older than all goods that the books know. */
const oldYear = () => String(new Date().getFullYear() - 2)

/** What the keeper does to find the same goods of a date that nobody knew. */
async function addOldBox(page: Page, row: Locator) {
  await row.getByRole('button', { name: '追加' }).tap()
  await button(page, /生产日期/).tap()
  // Just the year is picked and the rest of the date stays as the picker offers it. That is why
  // later checks look for the year and a dash, not for a whole date.
  await button(page, oldYear()).tap()
  await button(page, '确认').tap()
  // The quantity is typed on keys of the page, so "2" is a button here. As the books know nothing
  // of this date, two boxes show as 盘盈:2箱.
  await button(page, '追加箱数量').tap()
  await button(page, '2').tap()
  await button(page, '确定').tap()
}

/**
 * Ends the count for good. The question says that goods which were not loaded stay uncounted, so a
 * short sheet does not empty the rest of the warehouse.
 */
async function complete(page: Page) {
  await button(page, '完成盘点').tap()
  await agree(page, '未加载商品默认未盘')
  await page.getByRole('button', { name: '提交' }).tap()
  await expect(page.getByText('保存成功')).toBeVisible()
  // It was taken up in the list of warehouses.
  await expect(page.getByPlaceholder('请输入仓库名称')).toBeVisible()
  await button(page, '返回').tap()
}

test('a count outlives a killed app, and the books follow it', async ({ page, company }) => {
  await company.signIn(page, 'keeper', { isRemembered: true })
  await chooseHouse(page)
  await button(page, '开始盘点').tap()
  await count(page, BEER, '增加')
  await addOldBox(page, await count(page, WATER, '减少'))
  await button(page, '选好了').tap()
  // Beer, water, and the water of the old date, which stands last.
  await expect(rows(page)).toHaveCount(3)
  await expect(rows(page).nth(2)).toContainText(`${oldYear()}-`)
  await expect(rows(page).nth(2)).toContainText('盘盈:2箱')
  await rows(page).first().getByRole('heading').tap()
  // Raises the beer from one box over to two. This last change is the one that a killed app would
  // most easily lose.
  await boxes(rows(page).first(), '增加').tap()

  // The book figure depends on the stock of the demo company, so it is read from the row. With 26
  // boxes booked, the stored sheet has to contain "28箱, and the quote before the number keeps 128箱
  // from passing.
  const [, booked] = /账面数:(\d+)箱/.exec((await rows(page).first().textContent())!)!
  const stored = () => page.evaluate(() => localStorage.getItem('invInfo'))
  await expect.poll(stored).toContain(`"${Number(booked) + 2}箱`)

  // From here on the page that killApp returns is used, not the old one.
  const phone = await killApp(page, company)
  await chooseHouse(phone)
  await agree(phone, '当前库房正在盘点中', '继续盘点')
  // A list of patterns checks the number of rows and their order as well as their texts.
  await expect(rows(phone)).toHaveText([/盘盈:2箱/, /盘亏:1箱/, /盘盈:2箱/])
  await complete(phone)

  await openPage(phone, '/pages/report/inventoryReport')
  await expect(phone.getByText('盘亏商品数').locator('..')).toContainText('1')
  await button(phone, '按单据汇总').tap()
  await button(phone, '按商品汇总').tap()
  await expect(rows(phone).filter({ hasText: BEER })).toContainText('+2箱')
  await expect(rows(phone).filter({ hasText: WATER })).toContainText('-1箱')
  await button(phone, '返回').tap()

  // The warehouse is free, and its books say what was counted.
  await chooseHouse(phone)
  await button(phone, '开始盘点').tap()
  await expect(rows(phone).first()).toBeVisible()
  await find(phone, WATER)
  // These two boxes were a surplus that the books did not know. Now that the count is booked, they
  // appear as the book figure of their date.
  await expect(rows(phone).filter({ hasText: `${oldYear()}-` })).toContainText('账面数:2箱')
})

test('who goes back while a warehouse is asked about its count finds no sheet opening by itself', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'keeper')
  // The delay leaves time to go back before the answer is there. The wait of 2000 ms further down
  // outlasts these 1500 ms, so a late sheet would have opened by then.
  await company.control({ path: 'invCheck/selectWarehouse', delay: 1500 })
  await chooseHouse(page)
  // Makes sure the question to the server is under way; going back sooner would prove nothing.
  await expect(page.locator('[aria-busy]').last()).toBeVisible()
  await page.goBack()
  // What was given up would be there by now.
  await page.waitForTimeout(2000)
  await expect(button(page, '开始盘点')).toBeHidden()
  await page.getByText(HOUSE).tap()
  await expect(button(page, '开始盘点')).toBeVisible()
})

test('two phones count one warehouse: no line is lost, not even when one of them ends the count', async ({
  page: keeper,
  company,
  browser,
}) => {
  // A context of its own has its own localStorage, so the two phones share nothing but the server.
  const boss = await (await browser.newContext({ ...test.info().project.use })).newPage()
  // Opens the app anew and joins the count under way. It fails on a warehouse without a running
  // count, because the question with 继续盘点 would not come.
  const goOn = async (phone: Page) => {
    await company.open(phone)
    await chooseHouse(phone)
    await agree(phone, '当前库房正在盘点中', '继续盘点')
  }
  // Kept apart from save, because after the end of the count the same tap is answered by a
  // question and not by 保存成功.
  const send = async (phone: Page) => phone.getByRole('button', { name: '提交' }).tap()
  const save = async (phone: Page) => {
    await button(phone, '保存').tap()
    await send(phone)
    await expect(phone.getByText('保存成功')).toBeVisible()
  }

  await company.signIn(keeper, 'keeper', { isRemembered: true })
  await chooseHouse(keeper)
  await button(keeper, '开始盘点').tap()
  await count(keeper, BEER, '增加')
  await button(keeper, '选好了').tap()
  await expect(rows(keeper)).toHaveText([/盘盈:1箱/])

  await company.signIn(boss, 'boss', { isRemembered: true })
  await goOn(boss)
  await button(boss, '添加商品').tap()
  await count(boss, WATER, '减少')
  await button(boss, '选好了').tap()
  // The boss saves the water first, then the keeper saves a sheet that has just the beer. Both
  // lines are expected afterwards, so a save must add its own lines and not replace the sheet.
  await save(boss)
  await save(keeper)
  await goOn(boss)
  await expect(rows(boss)).toHaveText([/盘盈:1箱/, /盘亏:1箱/])

  await goOn(keeper)
  await rows(keeper).first().getByRole('heading').tap()
  await boxes(rows(keeper).first(), '增加').tap()
  await rows(keeper).first().getByRole('heading').tap()
  // The count ends with the beer one box over, while the keeper's second box is still unsaved on
  // his phone.
  await complete(boss)
  await button(keeper, '保存').tap()
  await send(keeper)
  // The unsaved line moves into a new count and is measured against the new books. With 10 boxes
  // booked at first the keeper has 12; the boss's end of the count makes the books 11, which
  // leaves one box over.
  await agree(keeper, '盘点已经结束，本机还有1行没有保存', '转入新盘点')
  // The books have taken one of the two boxes.
  await expect(rows(keeper)).toHaveText([/账面已变动[^]*盘盈:1箱/])
  await save(keeper)
})

test('while the dates of a goods are unknown none is taken, and a long sheet is searched', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'keeper', { isRemembered: true })
  await chooseHouse(page, '退货仓')
  await button(page, '开始盘点').tap()
  await expect(rows(page).first()).toBeVisible()
  await rows(page).first().getByRole('heading').tap()
  // 盘空 counts the goods as none, which is enough to put one line on the sheet.
  await rows(page).first().getByRole('button', { name: '盘空' }).tap()
  await button(page, '选好了').tap()
  // Has to be set before 追加 is tapped, as the dates are asked for from there on. The failure does
  // not last, so the retry below gets them.
  await company.control({ path: 'productionDateListAPP', code: 500 })
  await rows(page).first().getByRole('button', { name: '追加' }).tap()
  await button(page, /^生产日期 /).tap()
  await expect(page.getByText('选择日期')).toBeHidden()
  await button(page, '点击重试').tap()
  // The retry button goes once the dates have come; a tap on the date before that would open
  // nothing.
  await expect(button(page, '点击重试')).toBeHidden()
  await button(page, /^生产日期 /).tap()
  await expect(page.getByText('选择日期')).toBeVisible()
  await button(page, '取消').tap()
  await button(page, '关闭').tap()

  // Builds a long sheet from the one real line, because counting forty goods by hand would take
  // too long. The ids run from 0 and the names from 1, so 商品35号 has the id 34 and stands in row
  // 35, the number that the message tells.
  await page.evaluate(() => {
    const sheet = JSON.parse(localStorage.getItem('invInfo')!)
    const [line] = sheet.list
    sheet.list = Array.from({ length: 40 }, (_, at) => ({
      ...line,
      itemID: `${at}`,
      itemName: `商品${at + 1}号`,
    }))
    localStorage.setItem('invInfo', JSON.stringify(sheet))
  })
  // The running page still holds the short sheet. Opening the app again makes it read the changed
  // one from storage.
  await company.open(page)
  await chooseHouse(page, '退货仓')
  await agree(page, '当前库房正在盘点中', '继续盘点')
  await page.getByPlaceholder('商品名称、编码、条码').fill('35号')
  await button(page, '定位').tap()
  // A row far below the screen counts as visible for Playwright, so only the check of the viewport
  // proves that the list has scrolled.
  await expect(page.getByText('商品35号')).toBeInViewport()
  await expect(page.getByText('商品在第35行存在')).toBeVisible()
})

/** Takes up the saved count of the van, on the pages that the company uses. */
async function editVan(page: Page, name: string) {
  await openPage(page, '/pages/report/inventoryReport?type=1&title=盘点查询')
  await button(page, /盘点单.*车仓/).tap()
  await button(page, '操作').tap()
  await button(page, '编辑').tap()
  // The heading tells which pages took the bill: 库房盘点 for the newer sheet, 商品展示 for the older
  // list.
  await expect(page.getByRole('heading', { name })).toBeVisible()
  // While one page gives way to the next, two routes can be visible. Rows are looked up in visible
  // routes, so this waits until one is left.
  await expect(page.locator('[data-route]:visible')).toHaveCount(1)
}

test('a van is counted on the older pages; the keeper goes on with it on either, and it is booked once', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'sales')
  await button(page, '工作台').tap()
  await button(page, '库房盘点').tap()
  await button(page, '确定').tap()
  // Sets the goods not yet counted to their book figures in one go, so that one box more on the
  // first row is a difference that can be recognised on either kind of page.
  await button(page, '批量盘点').tap()
  await agree(page, '个商品未盘', '继续')
  await page.getByRole('radio', { name: '盘平' }).tap()
  await button(page, '确定').tap()
  // Holds no element, just the way to find it, so it also serves after the later sign-ins and on
  // both kinds of pages.
  const first = rows(page).first()
  await expect(first).toContainText('盘平')
  await first.tap()
  await button(page, '增加').tap()
  await button(page, '确定').tap()
  await expect(first).toContainText('盘盈')
  await button(page, '提交').tap()
  await button(page, '提交草稿').tap()
  await expect(page.getByText('提交成功')).toBeVisible()
  await expect(page.getByRole('heading', { name: '商品展示' })).toBeHidden()

  await company.signIn(page, 'keeper')
  await editVan(page, '库房盘点')
  await expect(first).toContainText('盘盈')
  await first.getByRole('heading').tap()
  await boxes(first, '增加').tap()
  await button(page, '保存').tap()
  await page.getByRole('button', { name: '提交' }).tap()
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(page.getByRole('heading', { name: '盘点单' })).toBeVisible()

  // With this setting the same bill opens on the older pages. It is changed before the sign-in
  // that follows.
  await company.control({ settings: { checkOptimize: 'N' } })
  await company.signIn(page, 'keeper')
  await editVan(page, '商品展示')
  await expect(first).toContainText('盘盈')
  // The bill is booked but its answer gets lost. The keeper is warned before sending again, and
  // the second try ends with 已审核, which shows that the first one arrived and was not booked twice.
  await company.control({ path: 'updateRecordCheck', isLost: true })
  await button(page, '提交').tap()
  await button(page, '直接记账').tap()
  await agree(page, '没有收到结果')
  await button(page, '提交').tap()
  await agree(page, '没有收到结果', '再次提交')
  await button(page, '直接记账').tap()
  await expect(page.getByText(/已审核，不能修改/)).toBeVisible()
})

test('an older count that waited tells which books have moved, and corrections are kept for their bill', async ({
  page,
  company,
}) => {
  await company.control({ settings: { unCheckItem: 'B', checkOptimize: 'N' } })
  await company.signIn(page, 'sales', { isRemembered: true })
  const openVan = async (phone: Page) => {
    await button(phone, '工作台').tap()
    await button(phone, '库房盘点').tap()
    await button(phone, '确定').tap()
  }
  await openVan(page)
  const field = page.getByPlaceholder('请输入商品名称')
  await field.fill(WATER)
  await field.press('Enter')
  // It lies there of two dates; the older one is sold first.
  await expect(rows(page)).toHaveCount(2)
  await rows(page).first().tap()
  await button(page, '确定').tap()
  await expect(page.getByRole('tab', { name: '已盘 1' })).toBeVisible()
  // Emptied with the keys, not with the "×".
  await field.fill('')
  await expect(rows(page)).not.toHaveCount(2)

  // What a page stores reaches the device a moment later.
  await page.waitForFunction((name) => localStorage.inventoryList?.includes(name), WATER)
  const phone = await killApp(page, company)
  // Sold after the count, while the app is closed. The books sink and the counted figure stays, as
  // with 10 counted against 8 still booked, so the line turns into 盘盈.
  await company.control({ sold: 2, itemName: WATER, warehouseName: '林小燕车仓' })
  await openVan(phone)
  await agree(phone, '上次盘点了1行', '继续上次盘点')
  await phone.getByRole('tab', { name: '已盘' }).tap()
  await expect(rows(phone)).toContainText(/账面已变动.*盘盈/)
  await button(phone, '提交').tap()
  await button(phone, '直接记账').tap()
  // The question names both dangers: goods that were not loaded would be booked as none, and one
  // line was counted against older books. Cancelling books nothing, so the same count can go off
  // as a draft.
  await agree(phone, /未加载商品默认盘空\s+有1行商品的账面数在盘点后有变动/, '取消')
  await button(phone, '提交').tap()
  await button(phone, '提交草稿').tap()
  await expect(phone.getByText('提交成功')).toBeVisible()
  await expect(phone.getByRole('heading', { name: '商品展示' })).toBeHidden()

  await editVan(phone, '商品展示')
  await rows(phone).tap()
  await button(phone, '盘空').tap()
  await button(phone, '确定').tap()
  await expect(rows(phone)).toContainText('盘亏')
  await button(phone, '返回').tap()
  // Keeps the correction on the phone without sending it. Opening the same bill again must then
  // offer to go on with it, and the line must still show 盘亏.
  await button(phone, '保留').tap()
  await button(phone, '操作').tap()
  await button(phone, '编辑').tap()
  await agree(phone, '是否在这张盘点单中继续', '继续')
  await expect(phone.getByRole('heading', { name: '商品展示' })).toBeVisible()
  await expect(rows(phone).last()).toContainText('盘亏')
})

test('a whole warehouse is counted at once, and a correction shows at once', async ({ page, company }) => {
  await company.signIn(page, 'keeper')
  await openPage(page, '/pages/functions/inventory/chooseInventory')
  await button(page, /^仓库/).tap()
  await page.getByText(HOUSE).last().tap()
  await expect(page.getByRole('button', { name: `仓库 销售库 ${HOUSE}` })).toBeVisible()
  await button(page, '确定').tap()
  await button(page, '批量盘点').tap()
  await agree(page, '个商品未盘', '继续')
  await button(page, '确定').tap()
  // Counting a whole warehouse takes longer than the usual wait allows.
  await expect(rows(page).first()).toContainText('盘亏', { timeout: 20_000 })
  // A value far beyond the height is cut to the end of the list by the browser, so no height has
  // to be known.
  await page.locator('[data-route]:visible .scroller').evaluate((box) => (box.scrollTop = 1e6))
  const last = rows(page).last()
  await expect(last).toContainText('盘亏')
  await last.tap()
  await button(page, '盘平').tap()
  await button(page, '确定').tap()
  await expect(last).toContainText('盘平')
})

test('another period never stands under the sums of the former one', async ({ page, company }) => {
  await company.signIn(page, 'keeper')
  await openPage(page, '/pages/report/invMoveReport')
  const sum = page.getByRole('definition').first()
  // A figure has to be there first, or the dash below would not show that an old sum was taken
  // away.
  await expect(sum).toHaveText(/\d/)
  // The failure is made to last over many requests, because reaching the end of the list asks for
  // the sums again and a single failure would be used up.
  await company.control({ path: 'selectMoveBillHeaderSum', code: 500, times: 99 })
  await button(page, '昨天').tap()
  await expect(sum).toHaveText('–')
  // The last page asks for the sums, too.
  await expect(page.getByText('没有更多了')).toBeAttached()
  await company.control({ mended: true })
  await button(page, '点击重试').tap()
  await expect(sum).toHaveText(/\d/)
})
