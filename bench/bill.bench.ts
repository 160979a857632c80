import type { Locator, Page } from '@playwright/test'
import { button, chooseCustomer, inTown, openBill, settle, takeGoods } from '../tests/bill.ts'
import { say, slowDown, test, watchTaps } from './phone.ts'

test.use(inTown)

/** Tells how soon something moves after a tap or a key, and when what was asked for stands. */
async function timer(page: Page) {
  const taps = await watchTaps(page)
  return async (what: string, act: () => Promise<unknown>, shown?: Locator) => {
    await taps.evaluate((seen) => (seen.slowest = 0))
    await act()
    await shown?.waitFor()
    const standing = await taps.evaluate(({ lastTap }) => performance.now() - lastTap)
    // The browser reports an answer some time after it was painted.
    await page.waitForTimeout(500)
    say(what, (await taps.jsonValue()).slowest, 'ms', 100)
    if (shown) say('  … stands', standing, 'ms')
  }
}

/** Scrolls to the end of a list, as fast as it grows, and gives the milliseconds of its slow frames. */
const scrollThrough = (page: Page) =>
  page
    .locator('.scroller')
    .last()
    .evaluate(async (scroller) => {
      const slow: number[] = []
      new PerformanceObserver((list) => {
        for (const entry of list.getEntries()) { slow.push(entry.duration); if (entry.duration > 80) console.log(JSON.stringify(entry)) }
      }).observe({ type: 'long-animation-frame' })
      while (!scroller.textContent.includes('没有更多了')) {
        scroller.scrollTop += 150
        await new Promise(requestAnimationFrame)
      }
      return slow
    })

/** Puts many goods into the stored bill, each like its only line. */
const fillCart = (page: Page, goods: object[]) =>
  page.evaluate((all) => {
    const bill = JSON.parse(localStorage.getItem('entryInfo')!)
    const [line] = bill.saleItemList
    bill.saleItemList = all.map((each, at) => ({ ...line, ...each, keyValue: String(at) }))
    localStorage.setItem('entryInfo', JSON.stringify(bill))
  }, goods)

test('a bill', async ({ page, company }) => {
  test.setTimeout(300_000)
  page.on('console', (m) => console.log(m.text()))
  const goods: object[] = []
  page.on('response', async (response) => {
    if (response.url().endsWith('selectItemListAPP')) goods.push(...(await response.json()).data.itemSearchList)
  })
  await company.signIn(page, 'sales', { isRemembered: true })
  await button(page, '工作台').tap()
  await slowDown(page)
  let time = await timer(page)
  await time('open the cart', () => button(page, '综合开单').tap(), button(page, '添加商品'))
  await chooseCustomer(page)
  const ticks = page.getByRole('checkbox')
  await time('open the goods list', () => button(page, '添加商品').tap(), ticks.first())
  await time('tick a goods', () => ticks.first().tap())

  const frames = await scrollThrough(page)
  say(`frames over 50 ms in a list of ${goods.length} goods`, frames.length, '', 0)
  say('  … the slowest', Math.max(0, ...frames), 'ms')
  await takeGoods(page)

  await fillCart(page, goods.slice(0, 300))
  await company.open(page)
  time = await timer(page)
  await openBill(page)
  const line = page.getByRole('article').first()
  await line.getByRole('heading').tap()
  const quantity = line.getByRole('textbox', { name: '箱数量' })
  await quantity.focus()
  await time('a key in a quantity box of 300 lines', () => quantity.press('5'))
  await time(
    'open the editor',
    () => line.getByRole('button', { name: '箱', exact: true }).first().tap(),
    page.getByRole('dialog'),
  )
  const field = page.getByRole('dialog').getByRole('textbox', { name: '箱数量' })
  await field.focus()
  await time('a key in the editor', () => field.press('5'))
  await button(page, '确定').tap()
  await time('open the settlement', () => settle(page), page.getByText('结算单位'))
})
