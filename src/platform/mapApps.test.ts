/*
 * Takes each link apart again and compares the decoded fields. The space and the & in the name
 * test the encoding: a bare & would cut the name short.
 */
import { expect, test } from 'vitest'
import { mapApps } from './mapApps'

const shop = { name: '中山路 8号&旁', latitude: 24.46, longitude: 118.08 }
const linksOf = (place: Parameters<typeof mapApps>[0], isApple: boolean) =>
  mapApps(place, isApple).map(({ app, url }) => {
    const [start, query] = url.split('?')
    return [app, start, Object.fromEntries(new URLSearchParams(query))]
  })

test('each map app gets the place as it counts it', () => {
  // The two points differ, so that a link with the wrong one shows: Apple and Baidu get the
  // place's own, Amap the converted one.
  const links = linksOf({ ...shop, amap: { latitude: 24.45, longitude: 118.07 } }, true)
  expect(links).toEqual([
    ['Apple地图', expect.any(String), { q: shop.name, ll: '24.46,118.08', spn: '0.008766,0.019441' }],
    [
      '百度地图',
      'baidumap://map/marker',
      { location: '24.46,118.08', title: shop.name, content: shop.name, src: expect.any(String) },
    ],
    [
      '高德地图',
      'iosamap://viewMap',
      { sourceApplication: expect.any(String), poiname: shop.name, lat: '24.45', lon: '118.07', dev: '0' },
    ],
  ])
})

test('without the converted point Amap searches by name', () => {
  // Without Apple's entry the list begins with Baidu.
  const [baidu, amap] = linksOf(shop, false)
  expect(baidu![2]).not.toHaveProperty('content')
  // A missing coordinate has to come out as empty text, not as the word "undefined".
  expect(amap).toEqual(['高德地图', 'androidamap://viewMap', expect.objectContaining({ lat: '', lon: '' })])
})
