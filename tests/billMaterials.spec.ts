/*
 * Carries materials through bills beside the goods: crates that go out with beer against a
 * deposit, crates that come back, and racks or cabinets placed with a shop. The company's control
 * first gives a shop its crates where a walk needs some to take back. The bill is then filled on
 * its tabs or on the page of a line, and settled as one sum of goods and deposits. What came of it
 * is read from the saved bills, the request sent, the crates that the shop holds, or the history.
 */
import type { Page } from '@playwright/test'
import type { Bill } from '../demo/company/book.ts'
import {
  agree,
  button,
  chooseCustomer,
  findGoods,
  inTown,
  killApp,
  openBill,
  openVisit,
  OTHER_SHOP,
  settle,
  SHOP,
  takeGoods,
} from './bill.ts'
import { expect, openPage, test, type Company } from './company.ts'

test.use(inTown)
// Without rights for each menu nothing is printed after a save.
test.beforeEach(({ company }) => company.control({ settings: { enterpriseVersion: 99 } }))

/** By the box for 75, in a crate for 20. */
const BEER = '老榕树量贩装啤酒 纯生 330ml'
const CRATE = '塑料周转箱'

/**
 * The name matches as a part of the label. Of several such fields the one latest in the document
 * is taken, since earlier pages may still stand in it.
 */
const field = (page: Page, name: string) => page.getByRole('textbox', { name }).last()
/**
 * Asked with a kind of bill such as 'XSD', the control gives the bills of that kind in one flat
 * list.
 */
const savedBills = (company: Company, savedBills: string) => company.control<Bill[]>({ savedBills })
/**
 * The number of crates that the shop holds. It may not start at zero, so the walks compare it with
 * an earlier reading.
 */
const cratesAt = (company: Company, customerName: string) =>
  company.control<number>({ held: CRATE, customerName })

/**
 * Goods are taken with one box to begin with, so '1' needs no edit. For another count the line is
 * opened by its heading and left open, which lets the caller go on with its materials.
 */
async function addBeer(page: Page, boxes = '1') {
  const beer = await findGoods(page, BEER)
  await beer.getByRole('checkbox').tap()
  await takeGoods(page)
  if (boxes === '1') return
  await page.getByRole('article').getByRole('heading').tap()
  await field(page, '箱数量').fill(boxes)
}
/** On a tab of the bill, or on the page that takes back what belongs to a line. */
async function addMaterials(page: Page, name: string, count: string) {
  await button(page, '添加物料').tap()
  await field(page, name).fill(count)
  await button(page, /^确定/).tap()
  // The chooser must be gone before the caller taps anything on the page beneath.
  await expect(page.getByPlaceholder('请输入物料名称')).toBeHidden()
}
async function takeBack(page: Page, attribute: string) {
  // The label may begin with an asterisk.
  await button(page, /^\*?物料属性/).tap()
  await page.getByText(attribute, { exact: true }).last().tap()
}
async function submit(page: Page) {
  await button(page, '结账').tap()
  await button(page, /^提交$/).tap()
}

test('beer leaves in crates, and its empties come back: one sum, one save', async ({ page, company }) => {
  test.slow()
  await company.control({ placed: 10, materialName: CRATE, customerName: SHOP })
  // Read after the crates were placed, so the ten that come back are among them.
  const before = await cratesAt(company, SHOP)
  await company.signIn(page, 'sales')
  await openBill(page)
  await chooseCustomer(page)
  await addBeer(page, '12')
  await button(page, /^物料投放.*20元×12个/).tap()
  await button(page, '添加物料').tap()
  await button(page, '礼品').tap()
  await button(page, /^请选择物料$/).tap()
  await button(page, /三层陈列货架/).tap()
  await field(page, '数量：三层陈列货架').fill('1')
  await button(page, '确定').tap()
  await expect(button(page, /^物料投放/)).toContainText(`${CRATE}(20元×12个)、三层陈列货架(150元×1个)`)
  await page.getByRole('tab', { name: '物料投放' }).tap()
  await addMaterials(page, '单门冷藏展示柜', '1')
  await page.getByRole('tab', { name: '物料回收' }).tap()
  await takeBack(page, '周转')
  await addMaterials(page, CRATE, '10')

  await settle(page)
  // 12 boxes at 75 make 900. The deposits are 240 for the crates, 150 for the rack and 1200 for
  // the cabinet, less 200 for ten crates that come back: 1390. Together that is 2290.
  await expect(page.getByText('应收金额')).toContainText('2290元')
  await expect(page.getByText('物料押金')).toContainText('1390元')
  await button(page, '2.投放').tap()
  await button(page, '组合支付').tap()
  // The two payments of 600 make up the 1200 of the cabinet, which is the second part of the bill.
  await field(page, '收款￥现金').fill('600')
  await field(page, '收款￥农商银行对公账户').fill('600')
  await button(page, '确定').tap()
  await button(page, '提交').tap()
  await expect(button(page, '2.投放')).toContainText('现金600元，农商银行对公账户600元')
  await expect(button(page, '3.回收')).toContainText('现金200元')

  const types = ['XSD', 'WLTF', 'WLHS']
  // The company may have bills of these kinds already, so the counts are taken before the save and
  // compared after it. Promise.all keeps the order of `types`.
  const countAll = () => Promise.all(types.map(async (type) => (await savedBills(company, type)).length))
  const counts = await countAll()
  await button(page, '现款').tap()
  await field(page, '优惠金额').fill('10')
  // The save is carried out but its answer is lost, so the page can't know the result.
  await company.control({ path: 'saleRecordSave', isLost: true })
  await submit(page)
  await expect(page.getByText('提交结果未知')).toBeVisible()
  await button(page, /^确[定认]$/).tap()
  await button(page, '结账').tap()
  // Settling again warns of the bill that may have been saved, with its total after the discount:
  // 2290 less 10. The walk cancels here, so the counts below come from one save.
  await expect(page.getByRole('dialog')).toContainText(`可能已经保存：${SHOP} ￥2280`)
  await button(page, '取消').tap()
  // One sale, two placements and one recovery: what went with the beer makes one placement, and
  // the cabinet from the tab makes the other.
  expect(await countAll()).toEqual([counts[0]! + 1, counts[1]! + 2, counts[2]! + 1])
  // Twelve crates went out and ten came back.
  expect(await cratesAt(company, SHOP)).toBe(before + 2)
  await openPage(page, '/pages/report/visitBillDetail?type=1&title=历史单据&billType=WLTF')
  const placed = page.getByRole('article').filter({ hasText: SHOP })
  // Twelve crates and one rack on the placement that belongs to the beer.
  await expect(placed.filter({ hasText: '投放数量:13' })).toBeVisible()
})

test('crates come back once, from the shop that the bill is for in the end', async ({ page, company }) => {
  // Both shops hold three crates, because the bill changes its shop after the crates were taken
  // back.
  for (const customerName of [SHOP, OTHER_SHOP])
    await company.control({ placed: 3, materialName: CRATE, customerName })
  await company.signIn(page, 'sales')
  await openBill(page)
  await chooseCustomer(page)
  await addBeer(page)
  await button(page, '物料回收').tap()
  await takeBack(page, '周转')
  await addMaterials(page, CRATE, '3')
  await button(page, '确定').tap()
  await expect(button(page, /^1\./)).toHaveText(`1.退押60元(${CRATE}x3个)`)
  // The copy doubles the beer and the crate it goes out in, but not the three crates that come
  // back. Were those doubled too, the sum below would be 150 + 40 - 120 = 70.
  await button(page, '复制').tap()
  await expect(page.getByRole('article')).toHaveCount(2)
  await chooseCustomer(page, OTHER_SHOP, SHOP)
  await button(page, '切换客户，不刷新价格').tap()

  await settle(page)
  // Two boxes in two crates, less three crates.
  await expect(page.getByText('应收金额')).toContainText('130元')
  await button(page, '现款').tap()
  // The wait starts before the submission, or the request could be gone before anybody listens.
  const sent = page.waitForRequest('**/saleRecordSave')
  await submit(page)
  const { customerID, materialRecoveryList } = (await sent).postDataJSON()
  // An array must match in length too, so this also proves that there is a single recovery. Its
  // customer is the one the bill was changed to.
  expect(materialRecoveryList).toMatchObject([{ customerID, customerName: OTHER_SHOP, billStatus: 'REVIEW' }])
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
})

test('a bill of materials alone outlives the app, and is settled without goods', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'sales', { isRemembered: true })
  await openVisit(page)
  await button(page, '综合开单').tap()
  await page.getByRole('tab', { name: '物料投放' }).tap()
  await addMaterials(page, '三层陈列货架', '2')
  // From here on the walk uses the page that killApp returns.
  page = await killApp(page, company)
  await openVisit(page)
  await button(page, '综合开单').tap()
  await page.getByRole('tab', { name: '物料投放' }).tap()
  await expect(page.getByRole('article')).toContainText('三层陈列货架')
  await settle(page)
  // Two racks at 150.
  await expect(page.getByText('应收金额')).toContainText('300元')
  // The total for goods has no place on a bill that has none.
  await expect(page.getByText('货款结算合计')).toBeHidden()
  await submit(page)
  await expect(page.getByRole('status')).toHaveText('提交成功')
})

test('another shop takes its bill of materials, but not unasked the place of its own', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'sales')
  await openBill(page)
  await chooseCustomer(page, OTHER_SHOP)
  await addBeer(page)
  // The beer stays behind as the unsubmitted bill of the other shop, which the change of customer
  // below runs into.
  await page.goBack()
  await openBill(page)
  await chooseCustomer(page, SHOP, OTHER_SHOP)
  await button(page, '切换客户，清空商品').tap()
  await page.getByRole('tab', { name: '物料投放' }).tap()
  await addMaterials(page, '三层陈列货架', '2')

  // The bill in hand would take the place of the one with the beer, so the page asks. Cancelling
  // keeps both the customer and the materials.
  await chooseCustomer(page, OTHER_SHOP, SHOP)
  await expect(page.getByRole('dialog')).toContainText(`${OTHER_SHOP}有未提交的单据`)
  await button(page, '取消').tap()
  await expect(button(page, SHOP)).toBeVisible()
  await expect(page.getByRole('article')).toContainText('三层陈列货架')
  await button(page, '更多').tap()
  await page.getByRole('menu').getByText('清空数据').tap()
  await agree(page, '你确定要清空数据么？')
  // Now that the bill in hand is empty there is nothing to take along, and the other shop's own
  // bill comes up with its beer.
  await chooseCustomer(page, OTHER_SHOP, SHOP)
  await page.getByRole('tab', { name: '销售' }).tap()
  await expect(page.getByRole('article')).toContainText(BEER)
})

test('at the door crates go with the boxes that are signed for, and empties into the van', async ({
  page,
  company,
}) => {
  // Each call of openOrder asks for a fresh order of this make, so the second signing doesn't
  // depend on the first.
  const order = { orders: 1, state: 'D', boxes: 6, itemName: BEER, customerName: OTHER_SHOP } as const
  await company.control({ placed: 4, materialName: CRATE, customerName: OTHER_SHOP })
  const before = await cratesAt(company, OTHER_SHOP)
  await company.signIn(page, 'driver')
  await openPage(page, '/pages/manage/orderReceipt')
  const openOrder = async () => {
    const [billNo = ''] = await company.control<string[]>(order)
    await page.getByPlaceholder('请输入搜索内容').fill(billNo)
    await page.getByPlaceholder('请输入搜索内容').press('Enter')
    // The list must have shrunk to the order searched for before it is tapped.
    await expect(page.getByRole('article')).toHaveCount(1)
    await page.getByRole('article').getByText(billNo).tap()
    await page.getByText('出库数量：6箱').tap()
  }
  const sign = async () => {
    // The debt has to be on the page before the signing is sent.
    await expect(page.getByText('欠款: ')).toBeVisible()
    await button(page, /^签收$/).tap()
    await agree(page, '你确定要提交么？', '提交')
    await expect(page.getByRole('heading', { name: '订单签收' })).toBeVisible()
  }

  await openOrder()
  // One box of six is turned down, and the crates follow the count signed for: five, not six.
  await field(page, '箱数量').fill('5')
  await expect(button(page, /^物料投放/)).toContainText(`${CRATE}(20元×5个)`)
  await button(page, '物料回收').tap()
  await takeBack(page, '周转')
  await addMaterials(page, CRATE, '4')
  await button(page, '确定').tap()
  await expect(button(page, /^1\./)).toHaveText(`1.退押80元(${CRATE}x4个)`)
  await button(page, '确认签收').tap()
  // Five boxes make 375, their crates add 100, and the four that come back take off 80.
  await expect(page.getByText('应收金额')).toContainText('395元')
  await sign()
  // Five crates out and four back.
  expect(await cratesAt(company, OTHER_SHOP)).toBe(before + 1)
  const [sale, recycling] = await Promise.all(['XSD', 'WLHS'].map((type) => savedBills(company, type)))
  // The latest recovery goes into the same warehouse that the latest sale came out of.
  expect(recycling!.at(-1)!.inWarehouseID).toBe(sale!.at(-1)!.outWarehouseID)

  await openOrder()
  await button(page, '更多操作').tap()
  await button(page, '整单拒收').tap()
  await agree(page, '拒收会清空已录入的物料数据', '是')
  // The character before the zero must not be a digit, so 80元 or 100元 doesn't pass for nothing
  // owed.
  await expect(page.getByText('物料押金')).toContainText(/\D0元/)
  await sign()
  // The order turned down as a whole has moved no crates.
  expect(await cratesAt(company, OTHER_SHOP)).toBe(before + 1)
})

test('the cart of an older bill tells how many crates went with the beer', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await openPage(page, '/pages/functions/signList?order=6')
  await page.getByRole('article').getByText(OTHER_SHOP).tap()
  await button(page, '鹭岛总仓').tap()
  await page.getByPlaceholder('请输入商品名称').fill(BEER)
  await expect(page.getByRole('article')).toHaveCount(1)
  await page.getByRole('article').tap()
  await field(page, '箱数量').fill('12')
  await page.getByRole('button', { name: '加入购物车', exact: true }).tap()
  await button(page, '购物车（1）').tap()
  await button(page, '物料明细').tap()
  // Twelve boxes suggest twelve crates. The count is then set to 10 by hand, and the saved bill
  // must keep that number rather than the suggestion.
  await expect(field(page, `数量：${CRATE}`)).toHaveValue('12')
  await field(page, `数量：${CRATE}`).fill('10')
  await button(page, '确定').tap()

  await button(page, '结算').tap()
  // A number must stand in the balance, which shows that it has been loaded before the payment is
  // chosen.
  await expect(page.getByText(/^预收余额：[\d.]+元/)).toBeVisible()
  await button(page, '现款优先').tap()
  await button(page, '提交').tap()
  await agree(page, '你确定要提交么？', '提交')
  await expect(page.getByRole('heading', { name: '选择仓库' })).toBeVisible()
  await openPage(page, '/pages/report/visitBillDetail?type=1&title=历史单据&billType=XSD')
  await page.getByRole('article').filter({ hasText: OTHER_SHOP }).first().tap()
  // The search is bound to the page of the sale by its route, since the list may still be in the
  // document.
  await page.locator('[data-route$="salesBillDetail"]').getByRole('tab', { name: '物料投放' }).tap()
  await expect(page.getByRole('row').filter({ hasText: CRATE })).toContainText('10个')
})
