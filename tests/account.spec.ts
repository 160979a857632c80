/*
 * Signs users in and out in a browser and checks what is still there for the same user or the next
 * one. The helpers find their way by the names of buttons, and `openPersonalPage` has to come
 * before `logOut`, whose button is tapped from there. `company` opens the app, signs users in and
 * tells the code that was sent to a phone.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './company.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name })

async function openPersonalPage(page: Page, userName: string) {
  await button(page, '我的').tap()
  await button(page, userName).tap()
}

async function logOut(page: Page) {
  await button(page, '退出登录').tap()
  await button(page, '确定').tap()
  // The next sign-in may start only when the login form is back.
  await page.getByPlaceholder('请输入用户名').waitFor()
}

test('after a logout nobody is signed in by himself, and the next user gets a home of his own', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'sales', { isRemembered: true })
  await openPersonalPage(page, '林小燕')
  await logOut(page)
  // The user signed in with `isRemembered`, so both fields come back filled although he logged
  // out.
  await expect(page.getByPlaceholder('请输入用户名')).toHaveValue('sales')
  await expect(page.getByPlaceholder('请输入密码')).toHaveValue('demo123')

  await company.signIn(page, 'boss')
  await expect(page.getByText('总销售额')).toBeVisible()
  await openPersonalPage(page, '陈建国')
})

test('shortcuts and settings are as the user left them when he signs in again', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await button(page, '常用功能').tap()
  await button(page, '重置').tap()
  await button(page, '综合开单').tap()
  await button(page, '商品档案').tap()
  await button(page, '确认').tap()
  // A locator is looked up anew at each use, so this one serves after the second login too.
  const shortcuts = page.getByRole('main').getByRole('navigation').getByRole('button')
  await expect(shortcuts).toHaveText(['综合开单', '商品档案'])

  const pictures = page.getByRole('switch', { name: '开单展示商品图片' })
  await button(page, '我的').tap()
  await button(page, '系统设置').tap()
  await pictures.tap()
  await expect(page.getByRole('status')).toHaveText('保存成功')
  // Read once the save is confirmed, not assumed: the tap turns the switch round from whatever it
  // was.
  const isOn = await pictures.isChecked()
  await button(page, '返回').tap()

  await openPersonalPage(page, '林小燕')
  await logOut(page)
  await company.signIn(page, 'sales')
  await expect(shortcuts).toHaveText(['综合开单', '商品档案'])
  await button(page, '我的').tap()
  await button(page, '系统设置').tap()
  await expect(pictures).toBeChecked({ checked: isOn })
})

test('who forgot his password signs in by code and sets a new one', async ({ page, company }) => {
  const phone = '13800000012'
  const fillInCode = async () => {
    await button(page, '发送验证码').tap()
    // The button changes its name once sending has begun; only then is the last code for this
    // phone asked for.
    await expect(page.getByRole('button', { name: /^正在发送|后重发$/ })).toBeVisible()
    await page.getByPlaceholder('请输入验证码').fill(await company.control({ lastCode: phone }))
  }
  await company.open(page)
  await page.getByRole('tab', { name: '验证码登录' }).tap()
  await page.getByPlaceholder('请输入手机号').fill(phone)
  await fillInCode()
  await page.getByRole('checkbox', { name: '登录即代表同意' }).check()
  await button(page, '登录').tap()

  await openPersonalPage(page, '叶水中')
  await button(page, '修改密码').tap()
  await fillInCode()
  // The time makes it differ from run to run.
  const password = `new${Date.now()}`
  await page.getByPlaceholder('请输入新密码').fill(password)
  await page.getByPlaceholder('请再次输入新密码').fill(password)
  await button(page, '保存新密码').tap()

  await logOut(page)
  await page.getByPlaceholder('请输入用户名').fill('yesz')
  await page.getByPlaceholder('请输入密码').fill(password)
  // `exact`, since a name otherwise matches any button that contains it.
  await page.getByRole('button', { name: '登录', exact: true }).tap()
  await expect(page.getByText('HI,欢迎登录鹭航通')).toBeVisible()
})
