/*
 * Follows a freight order from a driver's offer to its delivery, as the driver and the office see
 * it side by side, and then checks the form when the phone has no position. Places are picked on a
 * map in a frame of its own, times and vehicle in sheets over the form. The order is recognised by
 * the driver's phone number, which therefore has to be filled in before anything is looked for.
 */
import type { Page } from '@playwright/test'
import { button, inTown } from './bill.ts'
import { expect, test, type Company } from './company.ts'

test.use(inTown)

const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true })

/**
 * `missing` is the text of the button while no place is set. The way back to the form is awaited,
 * so that the next step finds it uncovered.
 */
async function choosePlace(page: Page, missing: string, name: string) {
  await button(page, missing).tap()
  await expect(page.frameLocator('iframe').getByText(name).first()).toBeVisible()
  // A box takes no tap at first, and nobody sees from within the map what lies over it.
  await expect(page.locator('section > .shield')).toHaveCount(0)
  await page.frameLocator('iframe').getByText(name).first().tap()
  await expect(page.getByText('选择位置')).toBeHidden()
}

/** The next hour that is offered. */
async function chooseTime(page: Page, label: string) {
  // Takes what the sheet proposes without turning a wheel. The value must be a full hour, such as
  // "2025-03-01 14:00".
  await field(page, label).tap()
  await button(page, '下一步').tap()
  await button(page, '确认').tap()
  await expect(field(page, label)).toHaveValue(/^\d{4}-\d\d-\d\d \d\d:00$/)
}

async function fillInVehicle(page: Page, company: Company, phone: string) {
  await page.getByText('车辆信息').tap()
  await expect(button(page, '小型面包')).toHaveAttribute('aria-pressed', 'true')
  await button(page, '4.2米厢货').tap()
  // 2.567 is cut to 2.56 and not rounded to 2.57, and a volume of 0 is allowed, as the summary at
  // the end shows.
  await field(page, '重量(吨)').fill('2.567')
  await field(page, '体积(方)').fill('0')
  await chooseTime(page, '装货时间')
  await chooseTime(page, '卸货时间')
  await field(page, '联系人').fill('张大勇')
  await field(page, '手机号').fill(phone)
  await button(page, '获取验证码').tap()
  await expect(page.getByRole('status')).toHaveText('验证码已发送')
  // The code exists only once the app has said that it was sent, so it is fetched after that
  // message.
  await field(page, '验证码').fill(await company.control({ lastCode: phone }))
  await button(page, '完成').tap()
  await expect(page.getByText('2.56吨/0方')).toBeVisible()
}

test('a driver offers his free van once, the office finds it, and then it has been taken', async ({
  page,
  company,
  browser,
}) => {
  const phone = '13805920001'
  await company.signIn(page, 'driver')
  await button(page, '共配').tap()
  await expect(button(page, '厦门')).toBeVisible()
  await button(page, '车找货').tap()
  await choosePlace(page, '请选择装货地', '鹭岛总仓')
  await choosePlace(page, '请选择卸货地', '厦门北站')
  await expect(page.getByText(/预计[\d.]+公里/)).toBeVisible()
  await button(page, '添加途径地').tap()
  await choosePlace(page, '请选择途径地', '同安分仓')
  await fillInVehicle(page, company, phone)

  // What he has looked for doesn't hide his own order when he has to know whether it is out.
  await button(page, /^联系方式/).tap()
  // Somebody else's name, so that this filter would hide the driver's own order.
  await page.getByPlaceholder('请输入姓名、电话').fill('蔡秀英')
  await button(page, '确定').tap()
  await expect(page.getByText('联系方式:蔡秀英')).toBeVisible()
  await company.control({ path: 'releaseVehicleOrder', isLost: true })
  await button(page, '发布需求').tap()
  const own = page.getByRole('article').filter({ hasText: phone })
  await expect(own).toHaveCount(1)
  // He goes back and sends the same offer again, as one would who has heard nothing. The app
  // offers to check first.
  await button(page, '车找货').tap()
  await button(page, '发布需求').tap()
  await button(page, '去核对').tap()
  // This fails if `own` matches two rows, so it also shows that the offer exists once.
  await expect(own).toContainText('匹配货物')

  // A context of its own keeps the office signed in beside the driver. Without touch, `tap` would
  // throw.
  const office = await (await browser.newContext({ ...inTown, isMobile: true, hasTouch: true })).newPage()
  await company.signIn(office, 'linsy')
  await button(office, '共配').tap()
  await button(office, /^联系方式/).tap()
  await office.getByPlaceholder('请输入姓名、电话').fill(phone)
  await button(office, '确定').tap()
  const found = office.getByRole('article')
  await expect(found).toHaveCount(1)
  // The office keeps the order open while the driver finishes it, so its list is out of date
  // afterwards.
  await found.tap()
  await expect(office.getByText('联系车主')).toBeVisible()
  await expect(office.getByText('途径地', { exact: true })).toBeVisible()

  await own.getByRole('link').tap()
  const buffer = await page.screenshot({ clip: { x: 0, y: 0, width: 40, height: 40 } })
  const chooser = page.waitForEvent('filechooser')
  await button(page, '签收拍照').tap()
  await (await chooser).setFiles({ name: 'photo.png', mimeType: 'image/png', buffer })
  await expect(page.getByText('签收拍照(1/3)')).toBeVisible()
  await button(page, '订单完成').tap()
  await button(page, '确定').tap()
  await expect(page.getByText('订单已完成').last()).toBeVisible()
  // The photo stays with the order after it is completed.
  await expect(page.getByText('签收拍照(1/3)')).toBeVisible()

  await office.getByRole('button', { name: '返回' }).last().tap()
  // Changing to the other kind and back before looking again. `found` stands for any row, so the
  // list must now be empty.
  await button(office, '车找货').tap()
  await button(office, '货找车').tap()
  await expect(found).toHaveCount(0)
  await office.context().close()
})

test('without a position the city is chosen; each order keeps its own way, however late its length comes', async ({
  page,
  company,
  context,
}) => {
  // Null makes the position unavailable, so the app can't tell the city by itself.
  await context.setGeolocation(null)
  await company.signIn(page, 'driver')
  await button(page, '共配').tap()
  await button(page, '选择城市').tap()
  // The cities are sorted by the first letter of their sound, and 厦门 is under X.
  await page.getByRole('button', { name: 'X', exact: true }).tap()
  await button(page, '厦门').tap()
  await expect(page.getByRole('article').first()).toBeVisible()

  // `answer` gets its real function at once, as a promise runs its executor immediately. Until it
  // is called, requests for the distance are held back.
  let answer = () => {}
  const waits = new Promise<void>((resolve) => (answer = resolve))
  await page.route(/getDistanceByCoordinate/, async (route) => {
    await waits
    await route.continue()
  })
  await choosePlace(page, '请选择装货地', '鹭岛总仓')
  await choosePlace(page, '请选择卸货地', '厦门北站')
  // The form is changed while the length is still on its way. This one is empty and must stay
  // without kilometres when the answer arrives.
  await button(page, '车找货').tap()
  await expect(button(page, '请选择装货地')).toBeVisible()
  answer()
  await expect(page.getByText('公里')).toBeHidden()
  await button(page, '货找车').tap()
  // The map may give the place by its name or by its street, and either will do.
  await expect(page.getByText('鹭岛总仓').or(page.getByText('高崎北三路'))).toBeVisible()
  // The late length has reached the order it was asked for.
  await expect(page.getByText(/预计[\d.]+公里/)).toBeVisible()
})
