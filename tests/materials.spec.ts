/*
 * Takes materials through placement with a shop, deposit, return and striking, and empties through
 * their exchange for goods. In the first test sums and bill numbers link the steps: the fridge's
 * share of the deposit comes back in the return, and the placement can be struck once the return
 * has been. The second kills the app and loses an answer, then checks that one bill was saved and
 * that the next sale offers its goods. Pages are found by route, and `last` picks the later one
 * where two of the same route overlap.
 */
import type { Page } from '@playwright/test'
import { agree, button, chooseCustomer, inTown, killApp, openVisit, SHOP, takeGoods } from './bill'
import { expect, openPage, test } from './company'

test.use(inTown)

const at = (page: Page, name: string) => page.locator(`[data-route="pages/material/${name}"]`)
const card = (page: Page, name: string, text: string) =>
  at(page, name).getByRole('article').filter({ hasText: text })

/** Enters how many of a material there are, in the list of all. */
async function take(page: Page, name: string, quantity: number) {
  const field = card(page, 'addMaterial', name).getByRole('textbox')
  await field.fill(String(quantity))
  // Filling leaves the focus in the field; leaving it lets a handler that waits for that take the
  // quantity.
  await field.blur()
}

test('a fridge is placed against a deposit and comes back for an advance, and its placement can only be struck after its return', async ({
  page,
  company,
}) => {
  test.setTimeout(120_000)
  // Bounds actions such as taps, while expectations keep a limit of their own.
  page.setDefaultTimeout(15_000)
  await company.signIn(page, 'boss')
  const shop = { customerID: '300001', customerName: '' }
  // Calls the app's own navigation inside the page and hands the opened page its shop and
  // warehouse as an event. The route lands between single quotes, so it mustn't contain one.
  const open = (route: string) =>
    page.evaluate(
      `navigateTo('${route}').then((opened) => opened.emit('defaultParams', ${JSON.stringify({ ...shop, warehouseID: '401', warehouseName: '鹭岛总仓' })}))`,
    )
  await openPage(page, '/pages/functions/signList?order=12')
  await open('/pages/material/placement/placementIndex')
  // A page that is being replaced is still there for a moment.
  const entry = at(page, 'placement/placementIndex').last()
  await entry.getByRole('button', { name: '添加物料' }).tap()
  await take(page, '单门冷藏展示柜', 1)
  await take(page, '三层陈列货架', 3)
  await at(page, 'addMaterial').getByRole('button', { name: /确定/ }).tap()
  await expect(entry).toContainText('￥1650')
  const shelves = card(page, 'placement/placementIndex', '三层陈列货架')
  // From 1650 to 1620: three shelves at 140 instead of 150 are 30 less, which leaves 1200 for the
  // fridge.
  await shelves.getByRole('textbox', { name: /^投放价/ }).fill('140')
  await entry.getByRole('button', { name: '添加物料' }).tap()
  // What was agreed on outlives a quantity of 0.
  await take(page, '三层陈列货架', 0)
  await take(page, '三层陈列货架', 3)
  await at(page, 'addMaterial').getByRole('button', { name: /确定/ }).tap()
  // Had the price gone back to 150, this would be 1650 again.
  await expect(entry).toContainText('￥1620')
  await card(page, 'placement/placementIndex', '展示柜').getByPlaceholder('请输入编码').fill('BX001')
  await entry.getByRole('button', { name: '保存' }).tap()
  await expect(entry).toContainText('待审核')
  await entry.getByText('更多').tap()
  await page.getByText('历史单据', { exact: true }).tap()
  // One fridge and three shelves make 4.
  await expect(page.getByRole('article').filter({ hasText: '投放数量:4' })).toHaveCount(1)
  // The rights are those of the placement again, not of the list.
  await page.goBack()
  await entry.getByRole('button', { name: '审核' }).tap()
  const deposit = at(page, 'placement/placementSettlement')
  await deposit.getByRole('button', { name: '组合支付' }).tap()
  const amounts = page.getByRole('dialog').getByRole('textbox')
  // Two halves of 810 cover the deposit of 1620.
  await amounts.nth(0).fill('810')
  await amounts.nth(1).fill('810')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await deposit.getByRole('button', { name: '提交' }).tap()
  const placed = at(page, 'placement/placementBillDetail')
  await placed.getByRole('button', { name: '展开' }).tap()
  await expect(placed).toContainText('现金:810 农商银行对公账户:810')

  await open('/pages/material/recyclingRecord/recyclingRecordIndex?type=1')
  const recycling = at(page, 'recyclingRecord/recyclingRecordIndex')
  await recycling.getByText('物料属性').tap()
  await page.getByRole('dialog').getByText('资产').tap()
  await recycling.getByRole('button', { name: '添加物料' }).tap()
  await take(page, '单门冷藏展示柜', 1)
  await at(page, 'addMaterial').getByRole('button', { name: /确定/ }).tap()
  await recycling.getByRole('button', { name: /请选择编码/ }).tap()
  await page.getByRole('button', { name: 'BX001' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  // What is typed counts, not the code that is still ticked.
  for (const code of ['BX002', 'BX001']) {
    await recycling.getByRole('button', { name: /编码：BX/ }).tap()
    await page.getByPlaceholder('请输入内容').fill(code)
    await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
    await expect(recycling.getByRole('button', { name: `编码：${code}` })).toBeVisible()
  }
  await recycling.getByRole('button', { name: '审核' }).tap()
  const settlement = at(page, 'recyclingRecord/recyclingRecordSettlement')
  await settlement.getByText('转预收').tap()
  await settlement.getByText('财务品牌').tap()
  await page.getByRole('dialog').getByText('综合品牌').tap()
  await settlement.getByRole('button', { name: '提交' }).tap()
  // The page replaces itself by the bill it has become.
  await recycling.last().getByRole('button', { name: '展开' }).tap()
  await expect(recycling.last()).toContainText('退押方式:转预收')
  // What the fridge alone accounted for: 1620 − 3 × 140 = 1200.
  await expect(recycling.last()).toContainText('兑换金额:￥1200')

  const strike = async (bill: typeof recycling) => {
    await bill.getByText('更多').tap()
    await page.getByText('红冲', { exact: true }).last().tap()
    await agree(page, '红冲单据')
    // Waits for the question to close, so that later steps don't meet it.
    await expect(page.getByRole('dialog')).toHaveCount(0)
  }
  // Kept because the page is left now; the return is opened again by this number below.
  const [returned] = (await recycling.last().textContent())!.match(/WLHS\d{12}/)!
  await page.goBack()
  await expect(recycling).toHaveCount(0)
  // Refused while the return stands; the same call succeeds further down, once that is struck.
  await strike(placed)
  await expect(page.getByText(/已回收/)).toBeVisible()
  await openPage(page, `/pages/material/recyclingRecord/recyclingRecordIndex?type=2&billNo=${returned}`)
  await strike(recycling)
  await expect(recycling.last()).toContainText('已红冲')
  await page.goBack()
  await expect(recycling).toHaveCount(0)
  await strike(placed)
  await expect(placed.last()).toContainText('已红冲')

  // Lists that show it as a draft still lead to its entry page. A copy is for another fridge.
  const [struck] = (await placed.last().textContent())!.match(/WLTF\d{12}/)!
  await openPage(page, `/pages/material/placement/placementIndex?type=2&billNo=${struck}`)
  await expect(entry).toContainText('已红冲')
  await entry.getByText('更多').tap()
  await page.getByText('复制', { exact: true }).last().tap()
  await expect(entry.getByPlaceholder('请输入编码')).toHaveValue('')
})

test('on a visit empty boxes become goods; a lost answer makes no second bill', async ({ page, company }) => {
  test.setTimeout(120_000)
  // How many empties it has depends on what it bought of late.
  await company.control({ placed: 25, materialName: '饮料空箱', customerName: SHOP })
  await company.signIn(page, 'sales')
  await openVisit(page)
  await button(page, '物料回收').tap()
  page.setDefaultTimeout(15_000)
  // Bound anew after the app is killed, because a locator belongs to the page it was made from.
  let entry = at(page, 'recyclingRecord/recyclingRecordIndex')
  await entry.getByText('入货仓库').tap()
  await page.locator('[data-route="pages/common/wareHouseDetail"]').getByText('鹭岛总仓').tap()
  await entry.getByText('兑换形式').tap()
  await page.getByRole('dialog').getByText('商品').tap()
  await entry.getByRole('button', { name: '添加物料' }).tap()
  await take(page, '饮料空箱', 25)
  await at(page, 'addMaterial').getByRole('button', { name: /确定/ }).tap()
  await expect(entry).toContainText('×4箱')
  // Storage is written a moment later.
  await page.waitForTimeout(500)

  page = await killApp(page, company)
  await openVisit(page)
  await button(page, '物料回收').tap()
  entry = at(page, 'recyclingRecord/recyclingRecordIndex')
  await expect(entry).toContainText('×4箱')
  // Set after the restart, just before the bill is sent: the server saves it, but its answer gets
  // lost.
  await company.control({ path: 'saveMaterialRecovery', isLost: true })
  await entry.getByRole('button', { name: '审核' }).tap()
  await agree(page, '可能已经保存', '去核对')
  const saved = page.getByRole('article').filter({ hasText: '回收数量:25' })
  await expect(saved).toHaveCount(1)
  await saved.tap()
  // The saved bill opens on the same route as the entry page, so there are two, and the last is
  // the bill.
  await expect(entry).toHaveCount(2)
  await expect(entry.last()).toContainText('已审核')

  // The next bill offers what was promised, for nothing.
  await openPage(page, '/pages/functions/entry/orderShopping')
  await chooseCustomer(page)
  await button(page, '添加商品').tap()
  await button(page, '陈列兑付').tap()
  // The offer carries the number of the return it comes from, along with the 25 empties.
  await expect(page.getByRole('heading', { name: /饮料空箱×25 WLHS/ })).toBeVisible()
  await page.getByRole('article').getByRole('checkbox').tap()
  await takeGoods(page)
  // Ticking takes one box of the 4 promised.
  await expect(page.getByRole('article')).toContainText(/陈列兑付.*1箱.*￥0/)
})
