/*
 * Times the history of bills for the owner on a slowed phone: changing tabs, opening and applying
 * the filters, and scrolling through 400 rows. The date filter is cleared at full speed first, and
 * a tab that reads 999+ must stand before anything is measured, so that the figures belong to a
 * long list.
 */
import { button } from '../tests/bill.ts'
import { say, scrollTo, slowDown, test, timer } from './phone.ts'

test('a year of bills', async ({ page, company }) => {
  test.setTimeout(120_000)
  await company.signIn(page, 'boss')
  await button(page, '工作台').tap()
  await button(page, '历史单据').tap()
  await button(page, '日期').tap()
  await button(page, '清除').tap()
  await button(page, '确认').tap()
  await page.getByRole('tab', { name: /999\+/ }).first().waitFor()
  await slowDown(page)
  const time = await timer(page)
  await time('turn to the composite bills', () => page.getByRole('tab', { name: /^综合单据/ }).tap(), 'ZHD')
  await time('and to the sales', () => page.getByRole('tab', { name: /^销售类 ?\d/ }).tap(), 'XSD')
  await time('open the filters', () => button(page, /^更多筛选/).tap(), '清欠情况')
  await time('apply them', () => button(page, '确定').tap(), 'XSD')
  const frames = await scrollTo(page, 400, 60)
  say('frames over 50 ms among 400 of all bills', frames.length, '', 0)
  say('  … the slowest', Math.max(0, ...frames), 'ms')
})
