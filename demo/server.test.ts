/*
 * Drives the demo server through its `answer` with the helpers of `testPhone.ts`, and reads the
 * company's records directly where an answer does not show enough. A fresh server is put into
 * `server` before each test, and the short helpers read that variable when they are called, so a
 * test or an inner hook can put another server there. The session and password tests judge by the
 * codes of the answers, the others by amounts, stock and states. Tests that cross midnight set a
 * fake clock first and then create their own company.
 */
import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { now } from './clock.ts'
import { isOpenOrder, statusText } from './company/billKinds.ts'
import { deliver, refuseDelivery } from './company/deliveries.ts'
import { movementsSince } from './company/movements.ts'
import { isToSign } from './company/signing.ts'
import { isIssued } from './company/warehouseBills.ts'
import { ACCOUNT, BUSINESS } from './route.ts'
import { createDemoServer, type DemoServer } from './server.ts'
import { send as sendTo, signIn as signInTo, type Phone } from './testPhone.ts'

const SETTINGS = `${BUSINESS}common/getUserEnterpriseAuth.html`

let server: DemoServer
beforeEach(() => {
  server = createDemoServer({ allowControl: true })
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const send = (path: string, body?: object, phone?: Phone, method?: string) =>
  sendTo(server, path, body, phone, method)
const signIn = (userName = 'sales', former?: Phone) => signInTo(server, userName, former)
/**
 * This is a POST, so the phone's uuid goes along and is compared with the user's current one. The
 * code 0 means that the session still holds.
 */
const codeFor = async (phone?: Phone) => (await send(SETTINGS, {}, phone)).code

describe('sessions', () => {
  it('knows the last phone that signed in by hand, and no other', async () => {
    const first = await signIn()
    const colleague = await signIn('boss')
    const second = await signIn()
    expect(await codeFor(first)).toBe('AUTH_INVALID_UUID')
    expect(await codeFor(second)).toBe(0)
    expect(await codeFor(colleague)).toBe(0)
    // A GET carries no uuid. The server then takes the one stored with the cookie, and for the
    // first phone that one is outdated too.
    expect((await send(`${BUSINESS}print/printer/list`, {}, first, 'GET')).code).toBe('AUTH_INVALID_UUID')
    expect((await send(`${BUSINESS}print/printer/list`, {}, second, 'GET')).code).toBe(0)
  })

  it('lets an automatic login go on with the uuid of the last login by hand', async () => {
    const phone = await signIn()
    const again = await signIn('sales', phone)
    expect(await codeFor(again)).toBe(0)
    // This login by hand gives the user a new uuid. The automatic login after it still gets a
    // working cookie, otherwise the code would be `B1615`, but the phone goes on sending its old
    // uuid and is refused.
    await signIn()
    expect(await codeFor(await signIn('sales', phone))).toBe('AUTH_INVALID_UUID')
  })

  it('lets a remembered login in after the server was started anew', async () => {
    const phone = await signIn()
    // The new server knows neither cookies nor uuids, so the old cookie is unknown. The automatic
    // login then hands in the phone's uuid, which `Sessions.signIn` takes over as the current one.
    server = createDemoServer()
    expect(await codeFor(phone)).toBe('B1615')
    expect(await codeFor(await signIn('sales', phone))).toBe(0)
  })

  it.each([
    ['no cookie', ''],
    ['a forged cookie', 'SESSION=1001'],
  ])('refuses %s', async (_, cookie) => {
    // The uuid is a valid one in both cases. The cookie is looked up first, so the answer is
    // `B1615` and not the one about another phone.
    const { uuid } = await signIn()
    expect(await codeFor({ cookie, uuid })).toBe('B1615')
  })

  it('takes a verification code once', async () => {
    vi.spyOn(console, 'log').mockImplementation(() => {})
    const phone = '13800000004'
    await send(`${ACCOUNT}getVerificationCodeLogin.html`, { phone })
    const { data: smsVerificationCode } = await send('/demo/control', { lastCode: phone })
    const login = () => send(`${ACCOUNT}loginValidate.html`, { loginWay: 1, phone, smsVerificationCode })
    expect(await login()).toMatchObject({ code: 0, data: { accountName: 'driver' } })
    expect((await login()).code).not.toBe(0)
  })
})

it('names a path that it does not know', async () => {
  expect(await send('/Account/nothing.html', {}, await signIn())).toMatchObject({
    code: 404,
    message: expect.stringContaining('/Account/nothing.html'),
  })
})

describe('figures', () => {
  const DAY = { periodType: 'Day', queryDate: now().format('YYYY-MM-DD') }
  const withBook = createDemoServer()
  // The first look into the book writes two years of bills.
  beforeAll(() => void withBook.company.book, 60_000)
  // Outer hooks run before inner ones, so this replaces the fresh server by the shared one, and
  // the book is written once for the tests that use it.
  beforeEach(() => {
    server = withBook
  })

  it('gives the owner what his staff sold today', async () => {
    const own = { sold: 0, returned: 0 }
    for (const { accountName } of server.company.staff) {
      const { data } = await send(`${BUSINESS}business/selectIndexData.html`, {}, await signIn(accountName))
      own.sold += data.indexSaleResponse.todaySalTotalAmt
      own.returned += data.indexReturnResponse.todayReturnTotalAmt
    }
    const { data } = await send(`${BUSINESS}HomeStatistics/queryHomeStatistics`, DAY, await signIn('boss'))
    // Without this, a day without sales would pass by comparing 0 with 0. Sales of 300 and 200
    // with 50 returned must give the owner 450.
    expect(own.sold).toBeGreaterThan(0)
    expect(data.totalSaleMoney).toBeCloseTo(own.sold - own.returned)
  })

  it('adds up the accounts and compares with the period before', async () => {
    const owner = await signIn('boss')
    const capital = async (queryDate: string) =>
      (await send(`${BUSINESS}business/selectCapital.html`, { periodType: 'Month', queryDate }, owner)).data
    const current = await capital(now().format('YYYY-MM'))
    const before = await capital(now().subtract(1, 'month').format('YYYY-MM'))

    const all = (rows: { capitalAccountAmt: number }[]) =>
      rows.reduce((sum, row) => sum + row.capitalAccountAmt, 0)
    expect(all(current.inDetailList)).toBeCloseTo(current.currentPeriodInAmt)
    expect(all(current.inDetailList) - all(current.outDetailList)).toBeCloseTo(current.currentPeriodNetAmt)
    // The change is an amount, not a percentage: 500 now and 400 the month before make 100.
    expect(current.changePeriodInAmt).toBeCloseTo(current.currentPeriodInAmt - before.currentPeriodInAmt)
  })

  it('keeps them from staff', async () => {
    const answer = await send(`${BUSINESS}HomeStatistics/queryHomeStatistics`, DAY, await signIn('sales'))
    expect(answer).toMatchObject({ code: 'B0001', data: null })
  })

  it('tells the same story after midnight, also in a new year', () => {
    vi.useFakeTimers({ now: new Date('2026-12-31T14:00') })
    const { company } = createDemoServer()
    // `flatMap` filters and maps in one go: a bill of another type gives an empty list, which
    // vanishes.
    const salesOf = ({ book }: typeof company) =>
      book
        .between('2026-12-01', '2026-12-31')
        .flatMap((bill) => (bill.billType === 'XSD' ? [[bill.billNo, bill.totalAmt, bill.payAmt]] : []))
    const told = salesOf(company)
    vi.setSystemTime('2027-01-01T14:00')
    // A company created on the next day has to write the same December, while the one from the day
    // before goes on into January.
    expect(salesOf(createDemoServer().company)).toEqual(told)
    expect(company.book.between('2027-01-01', '2027-01-01').length).toBeGreaterThan(0)
  }, 60_000)

  it('leaves users their orders over midnight, and carries on with all others', () => {
    vi.useFakeTimers({ now: new Date('2026-12-31T14:00') })
    const { company } = createDemoServer()
    const { stock, goods, warehouses, warehouseBills, staff } = company
    const open = company.book.between('2026-12-20', '2026-12-31').filter(isOpenOrder)
    const [brought, refused] = open.filter((order) => isToSign(order) && order.billType === 'XSY')
    const issued = open.find((order) => warehouseBills.of(order)?.status === 'A')!
    deliver(company, brought!, staff[3]!, false)
    refuseDelivery(company, refused!)
    warehouseBills.issue([warehouseBills.of(issued)!], staff[2]!)

    const lying = () =>
      warehouses.flatMap(({ warehouseID }) => goods.map((item) => stock.qtyOf(warehouseID, item)))
    // Taken after the three steps by hand and before the clock moves, so that the difference holds
    // only what the company did by itself.
    const before = lying()
    vi.setSystemTime('2027-01-04T14:00')
    const moved = new Map<string, number>()
    for (const { warehouse, goods: item, qty } of movementsSince(company, '2027-01-01')) {
      const place = warehouse.warehouseID + item.itemID
      moved.set(place, (moved.get(place) ?? 0) + qty)
    }
    // Same nesting as in `lying`, so `at` points to the same place in both lists. A place that
    // held 10 and saw movements of +5 and -3 must hold 12.
    const places = warehouses.flatMap(({ warehouseID }) => goods.map(({ itemID }) => warehouseID + itemID))
    expect(moved.size).toBeGreaterThan(100)
    expect(lying()).toEqual(places.map((place, at) => before[at]! + (moved.get(place) ?? 0)))
    expect([brought, refused, issued].map((order) => statusText(order!))).toEqual([
      '已发货',
      '已作废',
      '待装车',
    ])

    const since = company.book.between('2027-01-01', '2027-01-04').filter(isIssued)
    expect(new Set(since.map((order) => order.billStatus))).toEqual(new Set(['A', 'B', 'C', 'D']))
    // The outbound bill is one letter behind its order. Status `A` is not in the table and gives
    // undefined, which matches an order without such a bill; the cast only satisfies the type
    // checker.
    for (const order of since)
      expect(warehouseBills.of(order)?.status).toBe({ B: 'A', C: 'B', D: 'C' }[order.billStatus as 'B'])
  }, 60_000)
})

it('changes a password for who has the code', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  const phone = await signIn('keeper')
  const change = (verificationCode: string) =>
    send(
      `${ACCOUNT}updatePassword.html`,
      { userName: '王德福', newPassWord: 'new1', verificationCode },
      phone,
    )
  await send(`${ACCOUNT}getVerificationCode.html`, { userName: '王德福' }, phone)
  // Codes are drawn from 100000 upwards, so this one can never be right. The failed try must not
  // use up the real code, which the next line needs.
  expect((await change('000000')).code).not.toBe(0)
  expect((await change((await send('/demo/control', { lastCode: '13800000003' })).data)).code).toBe(0)

  const login = (password: string) =>
    send(`${ACCOUNT}loginValidate.html`, { loginWay: 0, userName: 'keeper', password, isAutoLogin: false })
  expect((await login('demo123')).code).not.toBe(0)
  expect((await login('new1')).code).toBe(0)
})
