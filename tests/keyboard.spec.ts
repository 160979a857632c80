import type { Page } from '@playwright/test'
import { button, inTown, SHOP, startBill, WATER } from './bill.ts'
import { expect, test } from './company.ts'

test.use(inTown)

/** Goes on to what has this name, as far as Tab leads, and presses a key there. */
async function press(page: Page, name: string | RegExp, key = 'Enter', most = 100) {
  const passed: string[] = []
  while (passed.length < most) {
    await page.keyboard.press('Tab')
    const found = await page.evaluate(() => {
      const { ariaLabel, placeholder, innerText } = document.activeElement as HTMLInputElement
      return (ariaLabel || placeholder || innerText).trim()
    })
    if (typeof name === 'string' ? found === name : name.test(found)) return page.keyboard.press(key)
    passed.push(found)
  }
  throw new Error(`Tab doesn't lead to ${name}, but to ${passed.join(' | ')}`)
}

const heading = (page: Page, name: string) => expect(page.getByRole('heading', { name })).toBeVisible()

test('a salesman sells with the keyboard alone', async ({ page, company }) => {
  test.slow()
  // Without rights for each menu nothing is printed after a save.
  await company.control({ settings: { enterpriseVersion: 99 } })
  await company.open(page)
  await press(page, '请输入用户名', 's')
  await page.keyboard.type('ales')
  await press(page, '请输入密码', 'd')
  await page.keyboard.type('emo123')
  await press(page, '登录即代表同意', 'Space')
  await press(page, '登录')
  await press(page, '工作台')
  await heading(page, '工作台')
  await press(page, '综合开单')

  await press(page, '请选择客户')
  await expect(page.getByRole('article').first()).toBeVisible()
  await press(page, new RegExp(SHOP))
  await press(page, '添加商品')
  await expect(page.getByRole('article').first()).toBeVisible()
  await press(page, '搜索', 'Enter')
  await page.keyboard.type(WATER)
  await expect(page.getByRole('article')).toHaveCount(1)
  await press(page, WATER, 'Space')
  await press(page, '选好了')
  await press(page, '结账')
  await expect(page.getByText('附件选择')).toBeVisible()
  await press(page, '结账')
  await press(page, '提交')
  await expect(page.getByRole('status')).toHaveText('提交成功')
})

test('what lies over a page keeps the focus until Escape, and gives it back', async ({ page, company }) => {
  test.slow()
  await company.signIn(page, 'sales')
  await startBill(page)
  const sheet = page.getByRole('dialog', { name: '总计' })
  await press(page, /^总计/)
  await expect(sheet).toBeFocused()
  await press(page, '关闭', 'Tab')
  await press(page, '关闭', 'Tab', 3)
  await page.keyboard.press('Escape')
  await expect(sheet).toBeHidden()
  await expect(button(page, /^总计/)).toBeFocused()

  await press(page, '更多')
  await press(page, '清空数据')
  const question = page.getByRole('dialog', { name: '你确定要清空数据么？' })
  await expect(question).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(question).toBeHidden()
  await expect(button(page, '更多')).toBeFocused()
  await expect(page.getByRole('article')).toContainText(WATER)
})
