import { computed, ref, watch } from 'vue'
import {
  addGoods,
  fetchFirstBrand,
  fetchGoodsFile,
  listPriceColumns,
  updateGoods,
  type GoodsFile,
} from '@/api/goodsFile'
import { priceInfo, priceRows, type PriceRow } from '@/business/goodsFile/prices'
import { convertedPrices } from '@/domain/unitPrices'
import { showLoading, toast } from '@/platform/feedback'
import { navigateTo } from '@/runtime/navigation'
import { usePage } from '@/runtime/page'
import { openFreshList } from '@/use/freshList'
import { useLoaded } from '@/use/loaded'
import { useNewRecord } from '@/use/newRecord'
import type { Photo } from '@/use/previewPhotos'
import { useRights } from '@/use/rights'
import { useSend } from '@/use/send'
import { useUploads } from '@/use/upload'

/** A goods as it is filled in: pictures may still be on the phone, and its labels are ticked one by one. */
export type GoodsForm = Omit<GoodsFile, 'label' | 'imgUrlList'> & { label: string[]; pictures: Photo[] }

const TEXTS =
  'itemName itemSpec itemCode itemBrandID itemBrandName brandID brandName itemTypeID itemTypeName invUnitName ' +
  'salUnitName midUnitName invBarCode salBarCode midBarCode salDefaultUnit giftDefaultUnit returnDefaultUnit'
const EMPTY = {
  ...Object.fromEntries(TEXTS.split(' ').map((name) => [name, ''])),
  ...{ itemWeight: null, weightUnitCode: 'KG', validDays: null, validName: '天' },
  ...{ visitAlert: null, safetyPeriod: null, conversion: 1, midConversion: null },
  ...{ flavorInfoList: [], isMoreCodeManagerInv: 'N', label: [], pictures: [] },
} as unknown as GoodsForm

const LIST = '/pages/functions/goodsProfile/goodsList'

export type GoodsFormState = ReturnType<typeof useGoodsForm>

export function useGoodsForm() {
  const page = usePage()
  const { type, id = '' } = page.query
  const mode = id && (type === 'copy' || type === 'edit') ? type : 'add'
  const isEdit = mode === 'edit'

  const goods = ref<GoodsForm>(EMPTY)
  const prices = ref<PriceRow[]>([])
  /** What an edit may not take away, or change. */
  const stored = ref<Partial<GoodsFile>>({})
  const rights = useRights(6)

  const record = useNewRecord({
    key: 'goodsDraft',
    name: () => `商品“${goods.value.itemName}”`,
    typed: () => {
      const pictures = goods.value.pictures.filter((picture) => typeof picture === 'string')
      return { goods: { ...goods.value, pictures }, prices: prices.value }
    },
    look: () => navigateTo(LIST),
  })

  /** All that a save would overwrite: without one of the answers nothing can be sent. */
  const loaded = useLoaded(async () => {
    const kept = isEdit ? undefined : record.begin(mode === 'copy' ? `copy ${id}` : '')
    const [columns, file, brand] = await Promise.all([
      listPriceColumns(),
      mode === 'add' ? undefined : fetchGoodsFile(id),
      mode === 'add' ? fetchFirstBrand().catch(() => undefined) : undefined,
    ])
    const rows = priceRows(columns.priceColumnList1, file?.priceInfoList1, columns.allowCostPrice)
    if (file) {
      const { label, imgUrlList, ...rest } = file
      goods.value = { ...rest, label: label ? label.split(',') : [], pictures: imgUrlList ?? [] }
      if (isEdit) stored.value = file
    } else if (brand)
      goods.value = { ...goods.value, itemBrandID: String(brand.value), itemBrandName: brand.text }
    if (kept) goods.value = kept.goods
    prices.value = rows.map((row) => kept?.prices.find((each) => each.columnName === row.columnName) ?? row)
    return true
  }, false)

  /** The price of a unit follows as soon as it holds another number of smallest ones. */
  const conversions = computed(() => {
    const { conversion, midConversion } = goods.value
    return { conversion: conversion ?? '', midConversion: midConversion ?? '' }
  })
  watch(conversions, (now, before) => {
    if (!loaded.value) return
    for (const [field, unit] of [
      ['conversion', 'salUnitPrice'],
      ['midConversion', 'midUnitPrice'],
    ] as const)
      if (now[field] && now[field] !== before[field])
        prices.value = prices.value.map((row) => convertedPrices(row, unit, now))
  })

  const change = (fields: Partial<GoodsForm>) => (goods.value = { ...goods.value, ...fields })

  /** What belongs to a unit goes with its name, once the field is left empty. */
  function dropUnit(letter: 'S' | 'M') {
    const { salDefaultUnit, giftDefaultUnit, returnDefaultUnit, flavorInfoList } = goods.value
    const kept = (unit: string) => (unit === letter ? '' : unit)
    const code = letter === 'S' ? 'salItemCode' : 'midItemCode'
    change({
      salDefaultUnit: kept(salDefaultUnit),
      giftDefaultUnit: kept(giftDefaultUnit),
      returnDefaultUnit: kept(returnDefaultUnit),
      flavorInfoList: (flavorInfoList ?? []).map((flavour) => ({ ...flavour, [code]: '' })),
      ...(!isEdit && (letter === 'S' ? { conversion: 1 } : { midConversion: null })),
    })
  }
  function unitLeft() {
    const { salUnitName, invUnitName } = goods.value
    if (!salUnitName) dropUnit('S')
    if (!salUnitName || !invUnitName) change({ midUnitName: '' })
    if (!goods.value.midUnitName) dropUnit('M')
  }

  function complaint(): string | undefined {
    const { itemName, itemSpec, itemBrandID, brandID, invUnitName, conversion } = goods.value
    if (!itemName) return '请输入商品名称'
    if (!itemSpec) return '请输入商品规格'
    if (!itemBrandID) return '请选择品牌'
    if (!brandID) return '请选择类别'
    if (!invUnitName) return '请输入小单位'
    if (!conversion) return '请输入大单位转换比'
    if (stored.value.salUnitName && !goods.value.salUnitName) return '请输入大单位'
    if (stored.value.midUnitName && !goods.value.midUnitName) return '请输入中单位'
  }

  const { storePhotos } = useUploads()

  const { isBusy, send } = useSend({ success: '成功', pause: 1000, leave: () => openFreshList(page, LIST) })
  return {
    goods,
    prices,
    conversions,
    loaded,
    isEdit,
    stored,
    change,
    unitLeft,
    isBusy,
    may: (right: string) => rights.value.includes(right),
    submit() {
      const problem = complaint()
      if (problem) return toast(problem)
      return send(async () => {
        const { pictures, label, ...file } = goods.value
        const body = {
          ...file,
          imgUrlList: await storePhotos(pictures),
          label: label.join(','),
          flavorInfo: JSON.stringify(file.flavorInfoList ?? []),
          priceInfo: priceInfo(prices.value, file),
          priceColumnList1: prices.value.map(({ typed: _, ...row }) => row),
        }
        const closeLoading = showLoading('加载中...')
        try {
          return await (isEdit ? updateGoods(body) : record.save(() => addGoods(body)))
        } finally {
          closeLoading()
        }
      })
    },
  }
}
