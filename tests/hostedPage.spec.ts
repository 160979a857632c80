/*
 * Opens the shop in its iframe, hands it two photos through the browser's file chooser, and lets
 * it close itself, which leads back to the workbench.
 */
import { expect, test } from './company.ts'

test('a hosted page gets the photos it asks for, and closes itself', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await page.getByRole('button', { name: '工作台' }).tap()
  await page.getByRole('button', { name: '鹭选微商城' }).tap()
  const shop = page.frameLocator('iframe')
  const choose = shop.getByRole('button', { name: '选三张图片' })
  await expect(choose).toBeVisible()
  // Slid in; the frame itself can't tell that it moves.
  await expect(page.locator('[data-route]:visible')).toHaveCount(1)

  // Listens before the tap, or the event could pass unheard.
  const chooser = page.waitForEvent('filechooser')
  await choose.tap()
  const photo = await page.screenshot()
  await (
    await chooser
  ).setFiles(['1.png', '2.png'].map((name) => ({ name, mimeType: 'image/png', buffer: photo })))
  // Two files must come back as two addresses joined by one comma.
  await expect(shop.getByText(/^收到：.*"url":"[^",]+,[^",]+","image":true/)).toBeVisible()

  await shop.getByRole('button', { name: '关闭' }).tap()
  await expect(page.getByRole('heading', { name: '工作台' })).toBeVisible()
})
