/*
 * Checks the choosers and filters with which lists are narrowed: customers by distance, areas and
 * categories, and a range of dates. The first test runs once with and once without the right to
 * know the place. The results are read from the lists themselves or from the texts that the trial
 * page `choosers` shows.
 */
import { expect, openPage, test } from './company.ts'

for (const isPlaceKnown of [true, false])
  test(`a customer is chosen ${isPlaceKnown ? 'nearby' : 'though the phone may not tell its place'}`, async ({
    context,
    page,
    company,
  }) => {
    if (isPlaceKnown) await context.grantPermissions(['geolocation'])
    // The position is set in both runs, so only the permission makes the difference.
    await context.setGeolocation({ latitude: 24.48, longitude: 118.09 })
    await company.signIn(page, 'sales')
    await openPage(page, 'pages/dev/choosers')
    await page.getByRole('button', { name: '综合开单' }).tap()
    if (!isPlaceKnown) await page.getByRole('button', { name: '取消' }).tap()

    const nearest = page.getByRole('article').first()
    const way = nearest.getByRole('button', { name: '导航' })
    // The nearest shop shows its distance in whole metres, such as "350m". Without a place there
    // is no such button.
    await (isPlaceKnown ? expect(way).toHaveText(/^\d+m$/) : expect(way).toBeHidden())
    const shop = nearest.getByRole('button').first()
    // Read before the tap, which may close the list.
    const text = await shop.innerText()
    await shop.tap()
    const { data: name } = JSON.parse(await page.getByTestId('new-choosers').innerText())
    expect(text).toContain(name)
  })

test('a list is narrowed down, and widened again', async ({ page, company }) => {
  await company.signIn(page, 'boss')
  await openPage(page, 'pages/functions/customerListNew?isSettlement=1&menuID=49')
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const shops = page.getByRole('article')
  const others = shops.filter({ hasNotText: '便利店' })
  // There must be other shops at first, or finding none later would prove nothing.
  await expect(others).not.toHaveCount(0)

  await button('片区').tap()
  await page.getByRole('checkbox', { name: '思明区' }).tap()
  await button('筛选').tap()
  await button('类别').tap()
  await page.getByRole('checkbox', { name: '便利店' }).tap()
  // Two sheets lie on each other: the last button closes the categories, then the first one
  // applies the whole filter.
  await button('确定').last().tap()
  await button('确定').first().tap()
  await expect(page.getByText('片区：思明区；类别：便利店')).toBeVisible()
  await expect(shops.first()).toContainText('思明区')
  await expect(others).toHaveCount(0)

  await page.getByRole('button', { name: '更多筛选' }).tap()
  await button('清除').tap()
  await expect(others).not.toHaveCount(0)
})

test('a range of dates reaches over the end of a year', async ({ page, company }) => {
  await company.signIn(page, 'boss')
  // With the clock held in January, the start of the range lies in the year before.
  await page.clock.setFixedTime('2025-01-10T10:00')
  await openPage(page, 'pages/dev/choosers')
  // The later day is tapped first, yet the summary has to name the earlier one first.
  for (const name of ['日期范围', '2025-01-05', '2024-12-30', '确认'])
    await page.getByRole('button', { name }).tap()
  await expect(page.getByTestId('summary')).toHaveText('日期范围：2024-12-30 至 2025-01-05')
})
