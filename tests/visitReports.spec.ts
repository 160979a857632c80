/*
 * Lets the owner like and comment on a visit, then signs in as its salesman, who finds the comment
 * as unread and no longer has the notice after going back.
 */
import { button } from './bill.ts'
import { expect, openPage, test } from './company.ts'

test('the owner praises a visit, and its salesman reads it once', async ({ page, company }) => {
  test.slow()
  await company.signIn(page, 'boss')
  await openPage(page, 'pages/report/customerVisit')
  await button(page, /^吴雅丽/).tap()
  const visit = page.getByRole('article').first()
  await visit.getByRole('button', { name: '点赞' }).tap()
  await expect(visit.getByRole('button', { name: '点赞', pressed: true })).toBeVisible()
  await visit.getByRole('button', { name: '评论' }).tap()
  await button(page, '发送').tap()
  await expect(page.getByText('请输入评论内容')).toBeVisible()
  await button(page, '干的不错').tap()
  await button(page, '加油').tap()
  // Its answer is lost, and a second tap, while the box closes, sends nothing.
  await company.control({ path: 'commitComment', isLost: true })
  // Stretches the closing of the box to three seconds, so that the second tap surely falls into
  // it.
  await page.addStyleTag({ content: ':root { --van-duration-base: 3s }' })
  // The place is taken while the box is open. Taps on coordinates don't wait for the button to be
  // ready, so the second one hits whatever is there.
  const { x, y, height } = (await button(page, '发送').boundingBox())!
  await page.touchscreen.tap(x + height, y + height / 2)
  await expect(page.getByText('评论成功')).toBeVisible()
  await page.touchscreen.tap(x + height, y + height / 2)
  // The two ready phrases are joined by a comma into one comment.
  await expect(visit).toContainText('陈建国：干的不错，加油')

  await company.signIn(page, 'wuyl')
  await openPage(page, 'pages/report/customerVisit')
  await button(page, /条信息$/).tap()
  await expect(page.getByRole('heading', { name: '拜访详情(未读)' })).toBeVisible()
  const read = page.getByRole('article').filter({ hasText: '干的不错，加油' })
  // Exactly one match shows that the second tap left no second comment.
  await expect(read.getByText('干的不错')).toHaveCount(1)
  await expect(read.getByRole('button', { name: '评论' })).toBeHidden()
  await button(page, '返回').tap()
  await expect(button(page, /^吴雅丽/)).toBeVisible()
  await expect(button(page, /条信息$/)).toBeHidden()
})
