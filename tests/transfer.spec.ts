/*
 * Moves goods between two warehouses through the entry page and compares the stock on both sides,
 * the carts kept on the phone and the bills that the company has stored. A test picks the two
 * warehouses, adds boxes by production date and submits, either as a draft or booked at once. The
 * stock is read from the text of the lines, so a cart must hold goods before there is anything to
 * compare. The stored bills are fetched newest last, and several tests rely on that order.
 */
import type { Locator, Page } from '@playwright/test'
import { agree, button, findGoods, killApp, takeGoods, WATER } from './bill.ts'
import { expect, openPage, test, type Company } from './company.ts'

const ENTRY = '/pages/newEntry/allocate/allocateShopping'
const MAIN = '鹭岛总仓'
/** Of the salesman who signs in as "sales". */
const VAN = '林小燕车仓'

const lines = (page: Page) => page.locator('[data-route]:visible').getByRole('article')
/**
 * The button's name begins with the star of a required field and ends with the chosen warehouse.
 * Without a name this finds the side whatever is chosen; with one it also proves the choice. The
 * name goes into the pattern as it is, so it must not contain signs that a pattern reads
 * specially.
 */
const house = (page: Page, side: string, name = '') => button(page, new RegExp(`^\\* ?${side}仓库.*${name}`))

async function chooseHouse(page: Page, side: '调出' | '调入', name: string) {
  await house(page, side).tap()
  // The same name may already stand on the page beneath for the other side, so the last exact
  // match is taken, which is the one in the list.
  await page.getByText(name, { exact: true }).last().tap()
  await expect(page.getByPlaceholder('请输入仓库名称')).toBeHidden()
}

async function chooseHouses(page: Page, out = MAIN, into = VAN) {
  await chooseHouse(page, '调出', out)
  await chooseHouse(page, '调入', into)
}

/** So many boxes of each production date. */
async function addGoods(page: Page, ...boxes: number[]) {
  const goods = await findGoods(page, WATER)
  await goods.getByRole('checkbox').tap()
  const fields = page.getByRole('dialog').getByRole('textbox', { name: '箱数量' })
  // The position in the arguments is the position of the date: 1, 3 puts one box on the first date
  // and three on the second. Dates beyond the arguments are left as they are.
  for (const [at, qty] of boxes.entries()) await fields.nth(at).fill(String(qty))
  await button(page, '确定').tap()
  // Waits for the dialog to close before the goods are taken over.
  await expect(fields).toHaveCount(0)
  await takeGoods(page)
}

/** Whole boxes on both sides, as a line tells them. */
async function stockOn(line: Locator) {
  const text = await line.innerText()
  // "出仓库存: 26箱" and "入仓库存: 3箱" give [26, 3]. Loose pieces after the boxes are dropped, and a line
  // without one of the two figures makes the test fail here.
  return ['出仓', '入仓'].map((side) => Number(new RegExp(`${side}库存:\\s*(\\d+)箱`).exec(text)![1]))
}
/**
 * all() does not wait for lines to appear, so the caller must have them on the page already.
 */
const stocksOn = async (page: Page) => Promise.all((await lines(page).all()).map(stockOn))

async function submit(page: Page, way?: string) {
  await button(page, '提交').tap()
  await page.getByRole('dialog').getByRole('button', { name: '提交' }).tap()
  // Some users are asked how to save and name their answer here; the salesman in these tests
  // submits without that question.
  if (way) await button(page, way).tap()
}

interface SavedTransfer {
  billNo: string
  billStatus: string
  inWarehouseID: string
  lines: { salUnitQty: number; productionDate: string }[]
}
const savedTransfers = (company: Company) => company.control<SavedTransfer[]>({ savedBills: 'DBD' })

test('a van is loaded by production date, and with what it sold today; both warehouses follow', async ({
  page: opened,
  company,
}) => {
  test.slow()
  // Nothing is printed after the save.
  await company.control({ settings: { enterpriseVersion: 99 } })
  // Gives the van a sale of today, without which 今日销售 below would have nothing to load.
  await company.control({ sold: 2, itemName: WATER, warehouseName: VAN })
  await company.signIn(opened, 'keeper', { isRemembered: true })
  await openPage(opened, ENTRY)
  await chooseHouses(opened)
  await addGoods(opened, 1, 3)
  const before = await stocksOn(opened)
  await button(opened, '调入仓库快速添加').tap()
  await opened.getByText('今日销售').tap()
  await agree(opened, '购物车中已有重复商品')
  // The oldest goods are loaded again.
  const older = lines(opened).filter({ hasText: WATER }).first()
  await expect(older).toContainText(/[3-9]箱|\d\d箱/)

  const page = await killApp(opened, company)
  await openPage(page, ENTRY)
  await expect(house(page, '调入', VAN)).toBeVisible()
  // The number before 箱 and the price sign is the quantity of the line; the stock figures have no
  // price behind them. It is read after the restart, so it also shows what the phone has kept.
  const loaded = await Promise.all(
    (await lines(page).filter({ hasText: WATER }).all()).map(async (line) =>
      Number(/(\d+)箱\s*￥/.exec(await line.innerText())![1]),
    ),
  )
  // Loading the sales again goes to the oldest date, so the three boxes of the second date stay
  // three.
  expect(loaded[1]).toBe(3)
  await submit(page, '直接记账')
  await expect(page.getByRole('navigation').first()).toBeVisible()

  await openPage(page, ENTRY)
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
  await chooseHouses(page)
  // These boxes are not sent. They just bring the lines of both dates back, so that their stock
  // can be read.
  await addGoods(page, 1, 1)
  // What was loaded has left one side and reached the other, date by date: [20, 5] with three
  // boxes loaded becomes [17, 8].
  expect(await stocksOn(page)).toEqual(
    before.map(([out, into], at) => [out! - loaded[at]!, into! + loaded[at]!]),
  )
})

test('the keeper changes what a salesman has asked for, approves it, and loses nothing of his own', async ({
  page,
  company,
}) => {
  test.slow()
  await company.signIn(page, 'sales')
  await openPage(page, ENTRY)
  await chooseHouses(page)
  await addGoods(page, 2)
  await submit(page)
  await expect(page.getByRole('status')).toHaveText('提交成功')
  const [asked] = (await savedTransfers(company)).slice(-1)
  // Both users share one browser here, so whatever the salesman's cart left behind is cleared
  // before the keeper signs in.
  await page.evaluate(() => localStorage.clear())

  await company.signIn(page, 'keeper')
  const openAsked = async (word: string, title: string) => {
    await openPage(page, '/pages/define/invMoveExamine')
    await page.getByRole('button').filter({ hasText: asked!.billNo }).tap()
    await button(page, '操作').tap()
    await button(page, word).tap()
    await expect(page.getByRole('heading', { name: title, exact: true })).toBeVisible()
    await expect(page.locator('[data-route]:visible')).toHaveCount(1)
  }
  await openAsked('编辑', '调拨')
  await expect(page.getByText(`编辑单据 ${asked!.billNo}`)).toBeVisible()
  await lines(page).getByRole('heading').tap()
  // The change is thrown away with 不保留 right after. The stored bill is compared further down and
  // must be as the salesman sent it.
  await lines(page).getByRole('button', { name: '增加' }).first().tap()
  await button(page, '返回').tap()
  await agree(page, '是否保留单据', '不保留')
  await expect(page.getByText('编辑单据')).toBeHidden()

  await openPage(page, ENTRY)
  await expect(page.getByText('编辑单据')).toBeHidden()
  await addGoods(page, 1)
  await submit(page, '提交草稿')
  await expect(page.getByRole('status')).toHaveText('提交成功')
  // The last two bills are the salesman's and the keeper's new draft. Had the entry still been
  // tied to the discarded edit, the draft would have overwritten the first one.
  const [first, second] = (await savedTransfers(company)).slice(-2)
  expect(first).toEqual(asked)
  expect(second!.lines[0]!.salUnitQty).toBe(1)

  await company.open(page)
  await openPage(page, ENTRY)
  await chooseHouses(page)
  // These four boxes are the keeper's own unsent cart. Approving another bill in between must
  // leave them alone, which the last check of the test confirms.
  await addGoods(page, 4)
  await openAsked('审核', '请确认仓库')
  await page.getByRole('textbox', { name: '入货仓库' }).tap()
  await page.getByText('张大勇车仓').last().tap()
  await button(page, '提交').tap()
  await agree(page, '你确定要审核单据么？')
  await expect(page.getByRole('status')).toHaveText('操作成功')
  // Looked up by its number, as its place in the list is not what matters here.
  const approved = (await savedTransfers(company)).find(({ billNo }) => billNo === asked!.billNo)!
  expect(approved.billStatus).toBe('B')
  expect(approved.inWarehouseID).not.toBe(asked!.inWarehouseID)
  await openPage(page, ENTRY)
  await expect(lines(page)).toContainText('4箱')
})

test('after an early warning and a lost answer nothing goes again unasked', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await openPage(page, ENTRY)
  await chooseHouses(page)
  await addGoods(page, 1)
  const before = (await savedTransfers(company)).length
  // Two answers are lined up for the same path. The first sending gets the warning, and the one
  // after 继续 is carried out but loses its answer.
  await company.control({ path: 'saveInvMove', code: 100, message: '库存预警：只剩1箱' })
  await company.control({ path: 'saveInvMove', isLost: true })
  await submit(page)
  await agree(page, '库存预警', '继续')
  await agree(page, '没有收到结果')
  await button(page, '提交').tap()
  await agree(page, '单据可能已经保存', '取消')
  // One bill more: the warned sending stored nothing, the lost one was stored, and the cancelled
  // one did not go out.
  expect(await savedTransfers(company)).toHaveLength(before + 1)
})

test('goods go the other way where they may, with their quantities', async ({ page, company }) => {
  await company.signIn(page, 'keeper')
  await openPage(page, ENTRY)
  await chooseHouses(page, MAIN, '退货仓')
  // Goods of the returns warehouse may not enter the main one, so the exchange is refused and both
  // sides stay as they were.
  await button(page, '交换仓库').tap()
  await expect(page.getByText(`提醒：${MAIN}不能调入退货仓的商品`)).toBeVisible()
  await expect(house(page, '调出', MAIN)).toBeVisible()

  await chooseHouse(page, '调入', VAN)
  await expect(page.getByText('提醒：')).toBeHidden()
  await addGoods(page, 2)
  const [out, into] = (await stocksOn(page))[0]!
  await button(page, '交换仓库').tap()
  await button(page, '切换库房，刷新库存').tap()
  await expect(house(page, '调出', VAN)).toBeVisible()
  await expect(lines(page)).toContainText('2箱')
  // The same figures with the sides changed over: [20, 5] must read [5, 20] afterwards.
  expect(await stocksOn(page)).toEqual([[into, out]])
})

test('whoever leaves out production dates begins anew, and no goods has one', async ({ page, company }) => {
  await company.signIn(page, 'keeper')
  await openPage(page, ENTRY)
  await chooseHouses(page)
  await addGoods(page, 1)
  const goods = await findGoods(page, WATER)
  await button(page, '展示设置').tap()
  await page.getByText('不区分生产日期').tap()
  // The cart was filled by date, so leaving the dates out empties it, and the goods are picked
  // again below.
  await agree(page, '此操作会清空已选商品', '确认')
  await button(page, '关闭').tap()
  await expect(goods).not.toContainText('多日期')

  await goods.getByRole('checkbox').tap()
  await goods.getByText(WATER).tap()
  await expect(goods.getByRole('button', { name: '1箱' })).toHaveText('1箱')
  await takeGoods(page)
  await expect(lines(page)).toHaveCount(1)
  await expect(lines(page)).not.toContainText('生产日期')
})

test('a copy of a transfer has no dates either, and can be posted', async ({ page, company }) => {
  test.slow()
  await company.control({ settings: { enterpriseVersion: 99 } })
  await company.signIn(page, 'keeper')
  await openPage(page, ENTRY)
  await chooseHouses(page)
  await addGoods(page, 1, 3)
  const dated = await stocksOn(page)
  await submit(page, '提交草稿')
  await expect(page.getByRole('navigation').first()).toBeVisible()
  const { billNo } = (await savedTransfers(company)).at(-1)!

  await openPage(page, ENTRY)
  await chooseHouses(page)
  await button(page, '添加商品').tap()
  // No question follows this time, since the cart is empty after the draft was submitted.
  await button(page, '展示设置').tap()
  await page.getByText('不区分生产日期').tap()
  await button(page, '关闭').tap()
  const opened = { billNo, billType: 'DBD', from: 'invMove', operationMenu: ['复制'] }
  // Opens the page of the bill with the app's own navigateTo and hands it the bill by an event.
  // The script is passed as text, so the bill is written into it as JSON.
  await page.evaluate(
    `navigateTo('/pages/report/salesBillDetail').then((bill) => bill.emit('billDetail', ${JSON.stringify(opened)}))`,
  )
  await button(page, '操作').tap()
  await button(page, '复制').tap()
  // The draft had one box and three boxes on two dates. Without dates they become one line of
  // four, whose stock covers the dates together.
  await expect(lines(page)).toHaveCount(1)
  await expect(lines(page)).toContainText('4箱')
  const [[out, into]] = (await stocksOn(page)) as [number[]]
  // There may be more dates than those that were moved.
  expect(out).toBeGreaterThanOrEqual(dated[0]![0]! + dated[1]![0]!)
  expect(into).toBeGreaterThanOrEqual(dated[0]![1]! + dated[1]![1]!)
  await submit(page, '直接记账')
  await expect(page.getByRole('status')).toHaveText('提交成功')
  expect((await savedTransfers(company)).at(-1)).toMatchObject({
    billStatus: 'B',
    lines: [{ salUnitQty: 4 }],
  })
})
