import type { Locator, Page } from '@playwright/test'
import { expect, openPage, type Company } from './company.ts'

/** Where the salesman stands: the nearest shops come first. */
export const inTown = { permissions: ['geolocation'], geolocation: { latitude: 24.48, longitude: 118.08 } }
export const SHOP = '厦港聚友便利店'
export const OTHER_SHOP = '中华惠民批发部'
/** Sells by the box of 24 for 40; there is plenty of it. */
export const WATER = '鹭岛限定饮用天然水 550ml'

/** On the page on top. */
export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last()

/** Answers a question in its box, over whatever has buttons of the same name. */
export const agree = (page: Page, question: string | RegExp, word = '确定') =>
  page.getByRole('dialog').filter({ hasText: question }).getByRole('button', { name: word }).tap()

/** Signs in at the shop, or goes on with the visit there. */
export async function openVisit(page: Page) {
  await openPage(page, 'pages/functions/signList')
  await page.getByRole('article').getByText(SHOP).tap()
  const begin = button(page, '签到')
  const end = button(page, '签退')
  await begin.or(end).first().waitFor()
  if (await begin.isVisible()) await begin.tap()
  // Some shops have been visited today already.
  const again = button(page, '继续')
  await again.or(end).first().waitFor()
  if (await again.isVisible()) await again.tap()
  await expect(end).toBeVisible()
}

/** From a home tab into the composite bill. */
export async function openBill(page: Page) {
  await button(page, '工作台').tap()
  // The home tab may hold the same button as a shortcut.
  await expect(page.getByRole('heading', { name: '工作台' })).toBeVisible()
  await button(page, '综合开单').tap()
}

export async function chooseCustomer(page: Page, name = SHOP, former = '请选择客户') {
  await button(page, former).tap()
  const shop = page.getByRole('article').getByText(name)
  await shop.tap()
  await expect(shop).toBeHidden()
}

/** Opens the goods list and finds one goods by its whole name. */
export async function findGoods(page: Page, name: string) {
  await button(page, '添加商品').tap()
  await page.getByPlaceholder('搜索').fill(name)
  const found = page.getByRole('article')
  // Both at once: the page below may have one line, and is in sight until the list has slid in.
  await expect(found).toHaveText([new RegExp(name)])
  return found
}

/** The button that opens the editor of a goods or a line. */
export const boxButton = (row: Locator) => row.getByRole('button', { name: '箱', exact: true }).first()

/** Back to the bill, with all that was picked. */
export async function takeGoods(page: Page) {
  await button(page, '选好了').tap()
  await expect(page.getByPlaceholder('搜索')).toBeHidden()
}

/** A new bill over one large unit of a goods. */
export async function startBill(page: Page, goods = WATER) {
  await openBill(page)
  await chooseCustomer(page)
  const found = await findGoods(page, goods)
  await found.getByRole('checkbox').tap()
  await takeGoods(page)
}

/** From the bill to its settlement. */
export async function settle(page: Page) {
  await button(page, '结账').tap()
  await expect(page.getByText('附件选择')).toBeVisible()
  // The bill below has a button of the same name.
  await expect(page.locator('[data-route]:visible')).toHaveCount(1)
}

/** The phone ends the app without a word to it; the user opens it again. */
export async function killApp(page: Page, company: Company) {
  const ended = page.waitForEvent('crash')
  const phone = await page.context().newCDPSession(page)
  phone.send('Page.crash').catch(() => {})
  await ended
  const reopened = await page.context().newPage()
  await company.open(reopened)
  return reopened
}

/** A finger goes that far from there, in some steps. */
async function push(page: Page, from: { x: number; y: number }, by: { x?: number; y?: number }) {
  const phone = await page.context().newCDPSession(page)
  const steps = 14
  for (let step = 0; step <= steps; step++) {
    const [x, y] = [from.x + ((by.x ?? 0) * step) / steps, from.y + ((by.y ?? 0) * step) / steps]
    const type = step ? 'touchMove' : 'touchStart'
    await phone.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x, y }] })
  }
  await phone.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
}

/** Pushes a row aside, to what lies behind it. */
export async function swipe(row: Locator) {
  const { x, y, width } = (await row.boundingBox())!
  await push(row.page(), { x: x + width - 60, y: y + 25 }, { x: -140 })
}

/** Asks for a list anew, with a finger low on the screen. */
export const pullDown = (page: Page) => push(page, { x: 200, y: 600 }, { y: 140 })

/** Takes a row to the place of another one, with a long press. */
export async function drag(rows: Locator, from: number, to: number) {
  const { mouse } = rows.page()
  const topOf = async (row: number) => (await rows.nth(row).boundingBox())!.y + 25
  const x = 100
  let y = 0
  // The list may still be on the move when the finger comes down.
  await expect(async () => {
    y = await topOf(from)
    await mouse.up()
    await mouse.move(x, y)
    await mouse.down()
    await expect(rows.page().locator('.held')).toHaveCount(1, { timeout: 2000 })
  }).toPass()
  const end = await topOf(to)
  await mouse.move(x, (y + end) / 2, { steps: 5 })
  await mouse.move(x, end + Math.sign(to - from) * 5, { steps: 10 })
  await mouse.up()
}
