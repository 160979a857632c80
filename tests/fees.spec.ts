/*
 * Books fees as a salesman and as a driver would, and checks what is left on server and phone when
 * an answer is lost, two lines look alike or a saved bill is copied. The helpers reach for the
 * last match, because pages further down can hold fields with the same labels. `company` signs
 * users in and steers the server, so a lost answer has to be ordered before the tap that sends the
 * request. After the app was killed, the steps go on with the page that `killApp` returns.
 */
import type { Page } from '@playwright/test'
import { agree, button, killApp, openVisit, SHOP, WATER } from './bill.ts'
import { expect, openPage, test } from './company.ts'

test.use({ permissions: ['geolocation'], geolocation: { latitude: 24.48, longitude: 118.08 } })
// Without rights for each menu nothing is printed after a save.
test.beforeEach(({ company }) => company.control({ settings: { enterpriseVersion: 99 } }))

const title = (page: Page, text: string) => page.getByRole('heading', { name: text, exact: true })
/** The field of a form, on the page on top. */
const field = (page: Page, label: string) => page.getByLabel(label, { exact: true }).last()

/**
 * Taps the field, picks from the list that opens, and waits until the list has gone, so that the
 * next tap can't land on it. The count at the end covers the whole page, so this only works where
 * no other checkbox is left on screen.
 */
async function choose(page: Page, label: string, choice: string) {
  await field(page, label).tap()
  await page.getByRole('checkbox', { name: choice }).tap()
  await expect(field(page, label)).toHaveValue(choice)
  await expect(page.getByRole('checkbox')).toHaveCount(0)
}

async function payFee(page: Page, way: string) {
  await button(page, '费用').tap()
  await button(page, way).tap()
}

/** How many boxes of a goods the vehicle holds, as its row says. */
async function findInVehicle(page: Page, name: string) {
  // The search has to leave a single row before the stock is read, or the number could come from
  // another goods.
  await page.getByPlaceholder('请输入商品名称').fill(name)
  const row = page.getByRole('article')
  await expect(row).toHaveCount(1)
  await expect(row).toContainText(name)
  // "库存:38箱" gives 38. A row without whole boxes in this form makes the match null, and the test
  // stops here.
  return Number(/库存:(\d+)箱/.exec(await row.innerText())![1])
}

/**
 * Needs a list that `findInVehicle` has narrowed to one row, as a tap on several matches is an
 * error.
 */
async function pickGoods(page: Page, boxes: number) {
  await page.getByRole('article').tap()
  const popup = page.getByRole('dialog')
  await popup.getByRole('textbox').first().fill(String(boxes))
  await popup.getByRole('button', { name: '添加商品' }).tap()
  await expect(popup).toBeHidden()
}

/** The latest fee in the bill query. */
async function openLastFee(page: Page) {
  await openPage(page, '/pages/report/visitBillDetail?type=1&title=历史单据')
  await page.getByRole('tab', { name: /^费用/ }).tap()
  // The first entry begins with 1 and something that is no digit, so 10 or 12 isn't taken for it.
  await page.getByRole('button', { name: /^1 ?\D/ }).tap()
  await expect(title(page, '费用单')).toBeVisible()
}
async function copy(page: Page) {
  await button(page, '操作').tap()
  await page.getByRole('button', { name: '复制', exact: true }).tap()
}

/** Saved bills tell from now on that their goods were sold together. */
const asPromotion = (page: Page) =>
  page.route('**/selectBillDetail.html', async (route) => {
    // The real server answers first, and only the detail lines are changed, so the rest of the
    // bill stays as it was saved. The route belongs to this page and has to be set before the bill
    // is opened.
    const response = await route.fetch()
    const { data, ...rest } = await response.json()
    const detailList = data.detailList.map((line: object) => ({ ...line, planID: '7' }))
    await route.fulfill({ response, json: { ...rest, data: { ...data, detailList } } })
  })

test('a shelf is paid for with goods from the van, once', async ({ page, company }) => {
  test.slow()
  await company.signIn(page, 'sales')
  await openVisit(page)
  await payFee(page, '货物冲抵')
  // The stock before the fee, to be compared once the app has been started again.
  const boxes = await findInVehicle(page, WATER)
  await pickGoods(page, 2)
  await button(page, '已选商品(1)').tap()
  await button(page, '确认').tap()
  await choose(page, '费用类型', '陈列费')
  // Two boxes at 40 each.
  await expect(field(page, '金额')).toHaveValue('80')

  // The server has it, but the phone hears nothing, and the app is killed.
  await company.control({ path: 'addFeeBillMobile', isLost: true })
  await button(page, '确定').tap()
  await agree(page, '你确定要提交么', '提交')
  // The page stays, however soon the back key is pressed.
  await page.goBack()
  await expect(page.getByText('提交结果未知')).toBeVisible()
  // The old page is of no use from here on, so the variable takes the new one.
  page = await killApp(page, company)
  await openVisit(page)
  await payFee(page, '货物冲抵')
  // The question comes from the attempt before the app was killed. Choosing anew sends nothing, it
  // only leads back to the goods.
  await agree(page, '单据可能已经保存', '重新选择')
  // The lost answer still cost two boxes, and only once: of 50 there must be 48, not 50 or 46.
  expect(await findInVehicle(page, WATER)).toBe(boxes - 2)

  await asPromotion(page)
  await openLastFee(page)
  await expect(page.getByText(WATER).last()).toBeVisible()
  await copy(page)
  await button(page, '已选商品(1)').tap()
  await expect(page.getByText(SHOP).last()).toBeVisible()
  // The copied line carries a `planID` from the changed answer, and goods that were sold together
  // can't be taken out one by one.
  await expect(button(page, '删除')).toHaveCount(0)
  await button(page, '确认').tap()
  await expect(field(page, '费用类型')).toHaveValue('陈列费')
  await expect(field(page, '金额')).toHaveValue('80')
})

test('of two lines with the same goods only the one that was opened changes', async ({ page, company }) => {
  test.slow()
  await company.signIn(page, 'sales')
  await openVisit(page)
  await payFee(page, '货物冲抵')
  await findInVehicle(page, WATER)
  // Picking the same goods twice makes two lines, not one of three boxes: 1 × 40 + 2 × 40 = 120.
  await pickGoods(page, 1)
  await pickGoods(page, 2)
  await button(page, '已选商品(2)').tap()
  const sum = page.getByText('合计').last()
  await expect(sum).toContainText('120')

  // No page opens this editor yet. What a page stores reaches the device a moment later.
  await page.waitForFunction('JSON.parse(localStorage.storeList).list[1]?.lineNum === 2')
  const query = JSON.stringify({ order: 5, type: 2 })
  // The script plays the page that would open the editor: it hands over the first stored line by
  // the event `goodsInfo`. `query` is JSON already and so can stand in the script as an object.
  await page.evaluate(`navigateTo('/pages/functions/changestore', ${query}).then((editor) => {
    const [item] = JSON.parse(localStorage.storeList).list
    editor.emit('goodsInfo', { item, params: { warehouseID: '458', billType: 'FYD' } })
  })`)
  await expect(title(page, '修改商品')).toBeVisible()
  await expect(button(page, '换货原因')).toBeVisible()
  await page.getByRole('textbox').first().fill('')
  await page.getByRole('textbox').nth(2).fill('3')
  await button(page, '确认').tap()
  await expect(page.getByRole('status')).toHaveText('请填写商品数量')
  // Takes back the emptied number and the 3, so that only the 5 typed next counts.
  await button(page, '还原').tap()
  await page.getByRole('textbox').first().fill('5')
  await button(page, '确认').tap()
  // 5 × 40 for the opened line and 2 × 40 for the other make 280. If both had changed, it would be
  // 400.
  await expect(sum).toContainText('280')
})

test('a driver notes fuel with its receipt, and the next one like it', async ({ page, company }) => {
  test.slow()
  await company.signIn(page, 'driver')
  await openPage(page, '/pages/functions/otherFees')
  await page.getByRole('tab', { name: '车辆费用' }).tap()
  await choose(page, '费用类型', '车辆油费')
  await field(page, '车辆名称').tap()
  await page.getByRole('checkbox').first().tap()
  // The sign is dropped and the third decimal cut off, not rounded: the copy further down shows
  // 320.55, not 320.56.
  await field(page, '金额 ￥').fill('-320.559')
  await field(page, '当前里程(公里)').fill('52810')
  await expect(page.getByRole('status')).toHaveText('不能输入负数')
  await choose(page, '支付方式', '现金')
  // A corner of the screen serves as the photo, so no image has to lie beside the tests.
  const buffer = await page.screenshot({ clip: { x: 0, y: 0, width: 40, height: 40 } })
  // The wait starts before the tap and is awaited after it. Started later it could miss the
  // chooser, awaited sooner it would never end.
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('添加图片').tap()
  await (await chooser).setFiles({ name: 'photo.png', mimeType: 'image/png', buffer })
  await expect(page.getByRole('button', { name: /^查看图片/ })).toBeVisible()
  await button(page, '提交').tap()
  await expect(page.getByRole('status')).toHaveText('提交成功')
  // The emptied form shows that the fee is done with, before the test leaves the page.
  await expect(field(page, '费用类型')).toHaveValue('')

  await openLastFee(page)
  await button(page, '展开').tap()
  await expect(button(page, '附件:(1)')).toBeVisible()
  await copy(page)
  await expect(field(page, '费用类型')).toHaveValue('车辆油费')
  // Whichever vehicle came first was taken, so only the start of its name is known.
  await expect(field(page, '车辆名称')).toHaveValue(/^闽D/)
  await expect(field(page, '金额 ￥')).toHaveValue('320.55')
  await expect(field(page, '当前里程(公里)')).toHaveValue('52810')

  await field(page, '金额 ￥').fill('77')
  await button(page, '提交').tap()
  await expect(page.getByRole('status')).toHaveText('提交成功')
  await button(page, '返回').tap()
  // Both pages have a back button. Without this wait the second tap could hit the one that is just
  // closing.
  await expect(title(page, '其他费用')).toBeHidden()
  await button(page, '返回').tap()
  await expect(page.getByRole('article').first()).toContainText('￥77')
})

test('a fee that may have been saved is not sent again unasked, though its form was closed', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'driver')
  // `open` and `payPostage` look up `page` when they are called, so after the kill they work on
  // the new one.
  const open = () => openPage(page, '/pages/functions/otherFees?payType=D')
  async function payPostage(amount: string) {
    await choose(page, '费用类型', '通讯费')
    await field(page, '金额 ￥').fill(amount)
    await choose(page, '支付方式', '现金')
    await button(page, '提交').tap()
  }
  await open()
  await company.control({ path: 'addFeeBillOfType', isLost: true })
  await payPostage('12')
  await agree(page, '提交结果未知', '确定')
  page = await killApp(page, company)
  await open()
  // The same kind and amount as before, so that it could be the fee whose answer was lost.
  await payPostage('12')
  await agree(page, '可能已经保存：通讯费 ￥12', '取消')
  // Whoever declines keeps a form that can still be sent.
  await expect(button(page, '提交')).toBeEnabled()
})
