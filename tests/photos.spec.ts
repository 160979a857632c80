/*
 * Drives a photo field from the file chooser through upload, viewing and removal. One screenshot
 * serves as the picture for both photos, handed over by a helper that taps the tile and answers
 * the chooser. The second upload is made to fail, and the count of picture buttons tells whether
 * it was stored.
 */
import type { Locator } from '@playwright/test'
import { expect, openPage, test } from './company.ts'

test('a photo is marked, stored, looked at and removed; one that fails is sent again', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'sales')
  const buffer = await page.screenshot()
  await openPage(page, 'pages/dev/choosers')
  const field = page.getByTestId('stored')
  const pictures = field.getByRole('button', { name: /^查看图片/ })

  async function take(tile: Locator) {
    // The wait has to start before the tap, or a chooser that opens during the tap would be
    // missed.
    const chooser = page.waitForEvent('filechooser')
    await tile.tap()
    await (await chooser).setFiles({ name: 'photo.png', mimeType: 'image/png', buffer })
  }

  await take(field.getByText('添加图片'))
  await expect(pictures).toHaveCount(1)
  const picture = pictures.getByRole('presentation')
  // As wide as the watermark wants it, and no longer on this phone.
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(780)
  await expect(picture).toHaveAttribute('src', /^http/)

  await company.control({ path: 'AcceptPictureServlet2', isBroken: true })
  await take(field.getByText('添加图片'))
  await expect(page.getByText('上传失败，请稍后再试')).toBeVisible()
  await expect(pictures).toHaveCount(1)
  await field.getByRole('button', { name: '重新上传' }).tap()
  await expect(pictures).toHaveCount(2)

  // The viewer has its own history entry: going back closes it and leaves the field with both
  // pictures.
  await pictures.nth(1).tap()
  await expect(page.getByRole('button', { name: '保存' })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('button', { name: '保存' })).toBeHidden()
  await field.getByRole('button', { name: '删除图片1' }).tap()
  await expect(pictures).toHaveCount(1)
})
