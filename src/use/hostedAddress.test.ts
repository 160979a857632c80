/*
 * Compares whole addresses, so that the order of the fields, their escaping and their place before
 * or behind "#" are all held fast. Clock, random number and stored user are set before an address
 * is built.
 */
import { expect, test, vi } from 'vitest'
import { writeStored } from '@/platform/storage'
import { customerMapAddress, microShopAddress, salesStatisticsAddress, schoolAddress } from './hostedAddress'

vi.stubGlobal('__APP_VERSION__', '1.2.0')

test.each([
  {
    name: 'a login name arrives whole, as the one value of its field',
    address: schoolAddress,
    expected: '/korvischool/?kv=7#/?userName=a%26b%23c&statusBarHeight=0&appVersion=1.2.0',
  },
  {
    name: 'the changing number of the micro-shop stands before the "#"',
    address: microShopAddress,
    expected: '/korvimallsingle/?kv=7#/?userName=a%26b%23c&statusBarHeight=0',
  },
  {
    name: 'the options of the page follow, escaped',
    // Wrapped in a function, so that it runs only after the test body has set up its values.
    address: () => salesStatisticsAddress({ endDate: '2024-05-01', customerName: '大&小' }),
    expected:
      '/erpReport/#/home?router=reportForms/product/list&kv=99&uuid=u1&statusBarHeight=0&appVersion=1.2.0' +
      '&timesTemp=7&from=menu&endDate=2024-05-01&customerName=%E5%A4%A7%26%E5%B0%8F',
  },
  {
    name: 'the map is told its route by its opener',
    // As a field the route has its "/" escaped to %2F; in the sales address it is part of the path
    // and stays as written.
    address: () => customerMapAddress({ router: 'customer/profileForMap', lng: '118.1' }),
    expected:
      '/erpReport/#/home?kv=99&uuid=u1&statusBarHeight=0&appVersion=1.2.0&timesTemp=7' +
      '&router=customer%2FprofileForMap&lng=118.1',
  },
])('$name', ({ address, expected }) => {
  vi.spyOn(Date, 'now').mockReturnValue(7)
  // Gives the highest number there is: 0.999 * 100 is rounded down to 99.
  vi.spyOn(Math, 'random').mockReturnValue(0.999)
  // Unescaped, "&" would end the field and "#" would begin a new fragment.
  writeStored('userInfo', { accountName: 'a&b#c' })
  writeStored('loginInfo', { uuid: 'u1' })
  expect(address()).toBe(location.origin + expected)
})
