/*
 * Drives a sale, a purchase and a stock count by Tab and other keys. The steps rest on `press`,
 * which walks the Tab order from the present focus, so they depend on where the step before left
 * it. `open` adds that the new page has taken the focus; the water helpers lead from the search of
 * the goods list to the finished line. The last test checks that a dialog holds the focus and
 * returns it to its opener.
 */
import type { Page } from '@playwright/test'
import { button, inTown, SHOP, startBill, WATER } from './bill.ts'
import { expect, test } from './company.ts'

test.use(inTown)

/** Goes on to what has this name, as far as Tab leads, and presses a key there. */
async function press(page: Page, name: string | RegExp, key = 'Enter', most = 100) {
  const passed: string[] = []
  // What has the focus at the start isn't looked at until Tab comes round to it again. The limit
  // turns an unreachable name into an error that lists the stops passed.
  while (passed.length < most) {
    await page.keyboard.press('Tab')
    const found = await page.evaluate(() => {
      const { ariaLabel, placeholder, innerText } = document.activeElement as HTMLInputElement
      // The first that isn't empty counts: a field with a label isn't found by its placeholder.
      return (ariaLabel || placeholder || innerText).trim()
    })
    // A string must equal the whole name, while a pattern may match a part of it.
    if (typeof name === 'string' ? found === name : name.test(found)) return page.keyboard.press(key)
    passed.push(found)
  }
  throw new Error(`Tab doesn't lead to ${name}, but to ${passed.join(' | ')}`)
}

/** Opens a page, which then has the focus. */
async function open(page: Page, word: string | RegExp, title: string) {
  await press(page, word)
  const opened = page.getByRole('region', { name: title, exact: true })
  await expect(opened).toBeFocused()
  await expect(opened).toHaveCSS('outline-style', 'none')
}

/** In the goods list, whose search has the focus. */
async function findWater(page: Page) {
  await expect(page.getByPlaceholder('搜索')).toBeFocused()
  await page.keyboard.type(WATER)
  await page.keyboard.press('Enter')
  await expect(page.getByRole('article').first()).toContainText(WATER)
}

/** Opens the line of the bill, and takes seven boxes in place of what stood there. */
async function changeLine(page: Page) {
  await expect(page.getByPlaceholder('搜索')).toBeHidden()
  const line = page.getByRole('article')
  await expect(line).toContainText('12箱')
  await press(page, new RegExp(WATER))
  // Tab selects what a text field holds, so the key 7 replaces the 12 rather than making 127.
  await press(page, '箱数量', '7')
  await expect(line.getByRole('textbox', { name: '箱数量' })).toHaveValue('7')
  // Shift does nothing by itself: the focus reaches the button without deleting the line.
  await press(page, '删除', 'Shift')
  await expect(button(page, '删除')).toBeInViewport()
}

/** From the goods list, whose search has the focus, water goes into the bill. */
async function takeWater(page: Page) {
  await findWater(page)
  await press(page, WATER, 'Space')
  await press(page, '箱数量')
  await page.keyboard.type('12')
  await press(page, /选好了$/)
  await changeLine(page)
}

test('a salesman sells with the keyboard alone', async ({ page, company }) => {
  test.slow()
  // Without rights for each menu nothing is printed after a save.
  await company.control({ settings: { enterpriseVersion: 99 } })
  await company.open(page)
  // The key that `press` ends with is already the first letter; the rest is typed.
  await press(page, '请输入用户名', 's')
  await page.keyboard.type('ales')
  await press(page, '请输入密码', 'd')
  await page.keyboard.type('emo123')
  await press(page, '登录即代表同意', 'Space')
  await press(page, '登录')
  await open(page, '工作台', '工作台')
  await open(page, '综合开单', '请选择客户')
  await open(page, '请选择客户', '客户列表')
  await press(page, new RegExp(SHOP))
  // The list has closed, and its opener, now named after the shop, has the focus again.
  await expect(button(page, SHOP)).toBeFocused()
  await open(page, '添加商品', '选择商品')
  await press(page, '搜索')
  await takeWater(page)
  // Its title comes from the server.
  await open(page, '结账', SHOP)
  await expect(page.getByText('附件选择')).toBeVisible()
  await press(page, '结账')
  await press(page, '提交')
  await expect(page.getByRole('status')).toHaveText('提交成功')
})

test('the owner buys and counts with the keyboard alone', async ({ page, company }) => {
  test.slow()
  await company.control({ settings: { enterpriseVersion: 99 } })
  await company.signIn(page, 'boss')
  await open(page, '工作台', '工作台')
  await open(page, '采购进货', '请选择供应商')
  await open(page, '请选择供应商', '选择供应商')
  await press(page, /泉州乐脆食品有限公司/)
  await expect(button(page, '泉州乐脆食品有限公司')).toBeFocused()
  await open(page, /请选择仓库/, '仓库列表')
  await press(page, /鹭岛总仓/)
  await expect(button(page, /仓库.*鹭岛总仓/)).toBeFocused()
  // This way leads into the search at once.
  await press(page, '搜索')
  await takeWater(page)
  await open(page, '提交', '结算')
  await press(page, '结账')
  await press(page, '提交')
  await expect(page.getByRole('status')).toHaveText('提交成功')
  await expect(button(page, '提交')).toBeFocused()
  await press(page, '返回')
  await expect(button(page, '采购进货')).toBeFocused()

  await open(page, '库房盘点', '仓库列表')
  await open(page, /鹭岛总仓/, '库房盘点')
  await open(page, '开始盘点', '选择商品')
  await press(page, '搜索')
  await findWater(page)
  // The second of its dates.
  await press(page, new RegExp(WATER), 'ArrowDown')
  await page.keyboard.press('Enter')
  await press(page, '箱数量')
  await page.keyboard.type('12')
  // Twenty stops must do here instead of the usual hundred.
  await press(page, /选好了$/, 'Enter', 20)
  await changeLine(page)
  await press(page, '完成盘点')
  await press(page, '确定')
  await press(page, '提交')
  await expect(page.getByText('保存成功')).toBeVisible()
})

test('what lies over a page keeps the focus until Escape, and gives it back', async ({ page, company }) => {
  test.slow()
  await company.signIn(page, 'sales')
  await startBill(page)
  const sheet = page.getByRole('dialog', { name: '总计' })
  await press(page, /^总计/)
  await expect(sheet).toBeFocused()
  await press(page, '关闭', 'Tab')
  // The Tab before went past the close button; finding it again within three stops shows that the
  // focus runs in a circle inside the sheet.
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
  // Escape counted as a no: the line is still there.
  await expect(page.getByRole('article')).toContainText(WATER)
})
