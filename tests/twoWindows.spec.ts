/*
 * Checks that just one window of the app works at a time and that the unfinished bill follows
 * whoever takes over. The note about another window marks the one that has to rest.
 */
import type { Page } from '@playwright/test'
import { button, inTown, openBill, settle, startBill, WATER } from './bill.ts'
import { expect, test } from './company.ts'

test.use(inTown)

const goods = (page: Page) => page.getByRole('article').filter({ hasText: WATER })

test('only the window that was opened last works, and finds the bill of the others', async ({
  page,
  context,
  company,
}) => {
  await company.signIn(page, 'sales', { isRemembered: true })
  await startBill(page)
  await settle(page)
  const second = await context.newPage()
  await company.open(second)
  const note = (window: Page) => window.getByText('鹭航通已在另一个窗口中打开')
  await expect(note(page)).toBeVisible()
  await openBill(second)
  await expect(goods(second)).toBeVisible()

  // Taking over works in both directions: the first window goes on, and the second now shows the
  // note.
  await button(page, '在此使用').tap()
  await expect(note(second)).toBeVisible()
  await page.getByRole('navigation').first().waitFor()
  await openBill(page)
  await expect(goods(page)).toBeVisible()

  // Whoever comes back in the same tab is asked nothing.
  await page.goto('about:blank')
  // Going back and reloading start the app afresh in this tab, which must not mistake its former
  // self for another window.
  await page.goBack()
  await page.reload()
  await page.getByRole('navigation').first().waitFor()
  await expect(note(page)).toBeHidden()
})
