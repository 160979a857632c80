import type { FreightQuery, FreightRow, VehicleModel } from '@/api/freight'
import type { FreightType } from '@/domain/freight'

export interface OfferFilter {
  models: VehicleModel[]
  /** Empty once they have been cleared. */
  start: string | null
  end: string | null
  /** A name or a telephone number. */
  keyWords: string
}
export const NO_FILTER: OfferFilter = { models: [], start: null, end: null, keyWords: '' }

export const offerQuery = ({ models, start, end, keyWords }: OfferFilter, cityName = ''): FreightQuery => ({
  cityName,
  keyWords,
  vehicleModel: models.length ? models.map(({ value }) => value) : null,
  loadingStartTime: start,
  loadingEndTime: end,
})

/** What the list is narrowed down to, in words. */
export const filterText = ({ models, start, end, keyWords }: OfferFilter, colon: string) =>
  [
    models.length ? `车型${colon}${models.map(({ name }) => `${name};`).join('')}` : '',
    start ? `时间${colon}${start}至${end};` : '',
    keyWords ? `联系方式${colon}${keyWords}` : '',
  ].join('')

export const isCargo = (type: unknown) => Number(type) === 1
export const typeOf = (type: unknown): FreightType => (isCargo(type) ? 1 : 2)
export const sizeText = ({ totalWeight, totalVolume }: Pick<FreightRow, 'totalWeight' | 'totalVolume'>) =>
  `${totalWeight ?? 0}吨/${totalVolume ?? 0}方`

type Line = readonly [label: string, value: unknown]

/** What a row tells below its heading; the user's own orders tell less of the goods and more of the time. */
export function linesOf(row: FreightRow, isOwn: boolean): Line[] {
  const size = sizeText(row)
  const about: Line[] = isCargo(row.type)
    ? isOwn
      ? [
          ['出价', `${row.bidPrice}元`],
          ['装货时间', row.loadingStartTime],
          ['总重量/体积', size],
        ]
      : [
          ['货物名称', row.goodsName],
          ['总重量/体积', size],
        ]
    : isOwn
      ? [['可用重量/体积', size]]
      : [['车长车型', row.vehicleModelDesc]]
  return [
    ...about,
    ['始发地', row.origin],
    ['目的地', row.destination],
    ['联系方式', [row.contactsPhone, row.contactsPerson].filter(Boolean).join('/')],
  ]
}
