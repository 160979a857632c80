/*
 * Checks two ways of choosing goods categories: a picker that takes several, and a list that is
 * filtered by category and part. The first test reads the choice back from the page, the second
 * one from the requests that the list sends.
 */
import { expect, test } from './company.ts'

test('two goods categories are chosen, come back, and are ticked the next time', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'sales')
  await page.evaluate("void navigateTo('pages/dev/choosers')")
  const open = page.getByRole('button', { name: '商品大类', exact: true })
  const row = (name: string) => page.getByRole('button', { name, exact: true })

  await open.tap()
  await row('饮料').tap()
  await page.getByPlaceholder('请输入商品大类').fill('乳')
  // Once this row is gone the search has worked; the choice of 饮料 must survive being filtered out.
  await expect(row('饮料')).toBeHidden()
  await row('乳品').tap()
  await row('确定').tap()
  // The pattern also spans line breaks, and wants the two in the order they were chosen.
  await expect(page.getByTestId('choice')).toContainText(/饮料[^]*乳品/)

  await open.tap()
  await expect(row('饮料')).toHaveAttribute('aria-pressed', 'true')
  await expect(row('酒类')).toHaveAttribute('aria-pressed', 'false')
})

test('a goods category changes the list only once its part is chosen', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await page.evaluate("void navigateTo('pages/common/itemDetail')")
  const asked: { page: number; brandID: string }[] = []
  page.on('request', (request) => {
    if (request.url().includes('selectItemInfoDetailList')) asked.push(request.postDataJSON())
  })
  await page.getByRole('button', { name: '饮料', exact: true }).tap()
  await expect(page.getByRole('button', { name: '茶饮料', exact: true })).toBeVisible()
  await page.getByText('规格:').last().scrollIntoViewIfNeeded()
  await expect.poll(() => asked.at(-1)?.page).toBeGreaterThan(1)
  expect(asked.at(-1)!.brandID).toBe('')

  await page.getByRole('button', { name: '茶饮料', exact: true }).tap()
  // A new filter starts the list over, so the page falls back from above 1 to 1.
  await expect.poll(() => asked.at(-1)).toMatchObject({ page: 1, brandID: expect.stringMatching(/./) })
})
