/*
 * Tries the sign-in with a user who makes mistakes, one whose session ends, and one who loses the
 * network. Each obstacle has to be named on the screen, and what the user had must still be there
 * when it is gone. The mistakes are put right one by one, so that each message can have only one
 * cause.
 */
import { expect, test } from './company.ts'

test('a clumsy user is told what is missing, keeps what he typed, and gets in', async ({ page, company }) => {
  await company.open(page)
  const told = page.getByRole('status')
  const password = page.getByPlaceholder('请输入密码')
  const signIn = page.getByRole('button', { name: '登录' })

  await page.getByPlaceholder('请输入用户名').fill('sales')
  // The password is wrong from the start, yet the missing consent has to be reported first.
  await password.fill('demo124')
  await signIn.tap()
  await expect(told).toHaveText('请先阅读并同意协议')

  await page.getByRole('checkbox', { name: '登录即代表同意' }).check()
  await signIn.tap()
  await expect(told).toHaveText('用户名或密码错误')

  await password.fill('demo123')
  // By now consent and password are right, so only the network can fail.
  await page.context().setOffline(true)
  await signIn.tap()
  await expect(told).toHaveText('网络异常，请检查网络')

  await page.context().setOffline(false)
  await signIn.tap()
  await expect(page.getByRole('button', { name: '首页' })).toHaveAttribute('aria-current', 'page')
})

/** Sent away with a reason, the user has to type his password again. */
const ENDS = [
  {
    name: 'signed in on another phone',
    order: { signInElsewhere: 'sales' },
    says: '该账号已在别的手机登录，请重新登录，如果不是您本人操作请尽快修改密码',
    password: '',
  },
  {
    name: 'not allowed at this time',
    order: { path: 'getUserMenuAuth', code: 'AUTH_NO_ALLOW' },
    says: '此账号限时登录，请联系管理员',
    password: '',
  },
  {
    name: 'forgotten by the server',
    order: { endSession: 'sales' },
    says: '登录失效，请重新登陆',
    password: 'demo123',
  },
]
// password serves twice: as what the field must show once the user is sent away, and to decide
// whether the test confirms a dialog and types it again.
for (const { name, order, says, password } of ENDS)
  test(`${name}: the user reads why, and signs in again`, async ({ page, company }) => {
    await company.signIn(page, 'sales', { isRemembered: true })
    // The order takes effect on the server; the app learns of it with the next request, which the
    // tap on 工作台 causes.
    await company.control(order)
    await page.getByRole('button', { name: '工作台' }).tap()
    await expect(page.getByText(says).first()).toBeVisible()
    await expect(page.getByPlaceholder('请输入用户名')).toHaveValue('sales')
    await expect(page.getByPlaceholder('请输入密码')).toHaveValue(password)

    if (!password) {
      await page.getByRole('button', { name: '确定' }).tap()
      await page.getByPlaceholder('请输入密码').fill('demo123')
    }
    await page.getByRole('button', { name: '登录' }).tap()
    await page.getByRole('button', { name: '工作台' }).tap()
    await expect(page.getByRole('button', { name: '综合开单' })).toBeVisible()
  })

test('without a network the user is told, keeps what he had, and goes on when it is back', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'sales')
  await page.context().setOffline(true)
  await page.getByRole('button', { name: '工作台' }).tap()
  await expect(page.getByRole('status')).toHaveText('网络异常，请检查网络')
  // The failed tab must not lock the user in: the home tab still shows what it had loaded.
  await page.getByRole('button', { name: '首页' }).tap()
  await expect(page.getByText('今日账单')).toBeVisible()

  await page.context().setOffline(false)
  await page.getByRole('button', { name: '工作台' }).tap()
  await expect(page.getByRole('button', { name: '综合开单' })).toBeVisible()
})
