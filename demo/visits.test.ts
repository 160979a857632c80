/*
 * Plays a salesman's visits to shops: signing in near the shop, signing out again, and the tasks
 * offered to him there. The calls go through his phone, while customers and settings come straight
 * from the company of one shared server.
 */
import { beforeAll, expect, test } from 'vitest'
import { ACCOUNT } from './route.ts'
import { createDemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

const VISITS = '/Account/signMobile/'

const server = createDemoServer()
// The first look into the book writes two years of bills.
beforeAll(() => void server.company.book, 60_000)

test('a user is at one shop at a time, near it, and leaves it once', async () => {
  const call = await phoneOf(server, 'sales')
  const [shop, other] = server.company.customers
  // `north` shifts the phone by degrees of latitude: 0.01 is about 1.1 km and too far away, 0.001
  // is about 110 m and near enough.
  const signIn = ({ customerID, latitude, longitude }: typeof shop & object, north = 0) =>
    call(`${VISITS}signSubmitMobile.html`, {
      customerID,
      singeLongitude: longitude,
      singeLatitude: latitude + north,
    })

  expect((await signIn(shop!, 0.01)).message).toBe('超出签到偏差距离')
  const { data } = await signIn(shop!, 0.001)
  expect((await signIn(other!)).message).toContain('请先签退')
  const found = await call('mobile/selectCustomerListNew.html', { keyWords: shop!.customerName })
  expect(found.data[0]).toMatchObject({ isVisit: 'Y', lastVisitDays: 0 })
  const signOut = async () => (await call(`${VISITS}signOutMobile.html`, { billNo: data.vehicleNo })).code
  expect([await signOut(), await signOut()]).toEqual([0, 'B0001'])
})

test('display materials are no task where the enterprise has none', async () => {
  const call = await phoneOf(server, 'sales')
  const { settings } = server.company
  const tasks = async (isMaterialManage: string) => {
    Object.assign(settings, { isMaterialManage })
    const rights: { menuID: number; isSelected: string }[] = (await call(`${ACCOUNT}getVisitMenuAuth.html`))
      .data
    return rights.filter(({ isSelected }) => isSelected === 'Y').map(({ menuID }) => menuID)
  }
  const [all, some] = [await tasks('Y'), await tasks('N')]
  // The rights that disappear with the setting are exactly these two, and the other menus are not
  // touched.
  expect(all.filter((id) => !some.includes(id))).toEqual([77, 78])
})
