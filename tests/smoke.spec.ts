/*
 * Checks the shortest way in: after signing in, 首页 is the current tab.
 */
import { expect, test } from './company.ts'

test('a salesman signs in and stands on his home tab', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await expect(page.getByRole('button', { name: '首页' })).toHaveAttribute('aria-current', 'page')
})
