/*
 * Measures how quickly the app answers a sales user on a slowed phone while he writes a bill. Both
 * tests sign in at full speed and call slowDown afterwards, so that signing in doesn't count. The
 * first walks once from the tabs to the settlement; the second scrolls far down a long list of
 * goods, then swaps the stored bill for one of 300 lines and times its editor.
 */
import type { Page } from '@playwright/test'
import { boxButton, button, inTown, openBill, SHOP, startBill, takeGoods } from '../tests/bill.ts'
import { say, scrollTo, slowDown, test, timer } from './phone.ts'

test.use(inTown)

/** Puts many goods into the stored bill, each like its only line. */
const fillCart = (page: Page, goods: object[]) =>
  page.evaluate((all) => {
    const bill = JSON.parse(localStorage.getItem('entryInfo')!)
    const [line] = bill.saleItemList
    // The stored line serves as the pattern, so the bill must already hold one. The index replaces
    // its keyValue, or the copies would share one key.
    bill.saleItemList = all.map((each, at) => ({ ...line, ...each, keyValue: String(at) }))
    localStorage.setItem('entryInfo', JSON.stringify(bill))
  }, goods)

test('a first bill after signing in', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await slowDown(page)
  const time = await timer(page)
  await time('open 我的', () => button(page, '我的').tap(), '打印设置', 1000)
  await time('open 工作台', () => button(page, '工作台').tap(), '历史单据', 1000)
  await time('open the cart', () => button(page, '综合开单').tap(), '添加商品')
  await time('open a chooser', () => button(page, '请选择客户').tap(), SHOP, 1000)
  await page.getByRole('article').getByText(SHOP).tap()
  const goods = page.getByRole('article')
  await time('open the goods list', () => button(page, '添加商品').tap(), '1箱=')
  await time('tick a goods', () => goods.first().getByRole('checkbox').tap())
  await time('open the editor', () => boxButton(goods.first()).tap(), '确定')
  await button(page, '确定').tap()
  await takeGoods(page)
  await time('open the settlement', () => button(page, '结账').tap(), '附件选择')
})

test('5,000 goods, and a bill of 300', async ({ page, company }) => {
  test.setTimeout(120_000)
  const goods: object[] = []
  // Listening starts before the sign-in, so that no answer with goods is missed; these rows fill
  // the cart later.
  page.on('response', async (response) => {
    if (response.url().endsWith('selectItemListAPP'))
      goods.push(...(await response.json()).data.itemSearchList)
  })
  await company.signIn(page, 'sales', { isRemembered: true })
  await startBill(page)
  await button(page, '添加商品').tap()
  await page.getByRole('checkbox').first().waitFor()
  // Steps of 2000 pixels at full speed get near the end; the measured part then goes on by 60
  // pixels a frame.
  await scrollTo(page, 4400, 2000)
  await slowDown(page)
  const frames = await scrollTo(page, 4900, 60)
  say('frames over 50 ms among 500 of 5,000 goods', frames.length, '', 0)
  // The 0 gives Math.max a result where no frame was slow; without it that would be -Infinity.
  say('  … the slowest', Math.max(0, ...frames), 'ms')
  await takeGoods(page)

  await fillCart(page, goods.slice(0, 300))
  // The changed storage is read when the app opens again. The timer has to come after this, since
  // a navigation drops what it keeps in the page.
  await company.open(page)
  await openBill(page)
  const time = await timer(page)
  const line = page.getByRole('article').first()
  await line.getByRole('heading').tap()
  const quantity = line.getByRole('textbox', { name: '箱数量' })
  await quantity.focus()
  await time('a key in a quantity box of 300 lines', () => quantity.press('5'))
  await time('open the editor there', () => boxButton(line).tap(), '确定')
})
