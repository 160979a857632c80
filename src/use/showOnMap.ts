import { convertPlace, type Shop } from '@/api/entryChoosers'
import { toShopPoint } from '@/api/visits'
import ChoiceSheet from '@/components/ChoiceSheet.vue'
import { isNative } from '@/platform/device'
import { toast } from '@/platform/feedback'
import { mapApps, openApp, openMapPage, type Place } from '@/platform/mapApps'
import { confirm } from '@/runtime/modal'
import { openOverlay } from '@/runtime/overlay'
import type { ChosenPlace } from './choosePlace'

/** Shows a shop in the map app that the user chooses, which leads him there. `lost`: what he reads of one without a place. */
export async function showOnMap(
  { address = '', latitude, longitude }: Pick<Shop, 'address' | 'latitude' | 'longitude'>,
  lost = '该客户没有地址坐标',
) {
  if (!latitude || !longitude) return toast(lost)
  // Without the converted point the other maps still know the way.
  const amap = await convertPlace({ latitude, longitude }).catch(() => undefined)
  await showPlace({ name: address, latitude, longitude, amap })
}

/** The same for a place that was chosen on a map: it counts as Amap does, and the others need it converted. */
export async function showChosenPlace({ address, latitude, longitude }: ChosenPlace) {
  const amap = { latitude: Number(latitude), longitude: Number(longitude) }
  const others = await toShopPoint({ lat: amap.latitude, lng: amap.longitude }).catch(() => amap)
  await showPlace({ name: address, ...others, amap })
}

async function showPlace(place: Place) {
  if (!isNative) {
    if (!openMapPage(place)) toast('浏览器没有打开地图，请允许本网站弹出窗口')
    return
  }
  const apps = mapApps(place)
  const chosen = await openOverlay<string>(ChoiceSheet, {
    title: '选择地图应用',
    choices: apps.map(({ app }) => app),
  })
  const url = apps.find(({ app }) => app === chosen)?.url
  if (url && !(await openApp(url))) await confirm({ text: '本机未安装指定的地图应用', showCancel: false })
}
