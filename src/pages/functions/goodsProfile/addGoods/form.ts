/*
 * Holds the state of a goods that is added, copied or edited, from loading to saving. The page's
 * query picks the mode; `loaded` then fills `goods`, lays a kept draft over it and opens the
 * prices, which read their conversions from `goods`. Inputs come in through `change`, and
 * `unitLeft` clears what hung on a unit whose name is gone. `submit` checks the form, stores the
 * pictures and then either adds a record or merges the edit with what is stored by now. `stored`
 * is filled for an edit alone, so the rules that rest on it leave new goods and copies free.
 */
import { ref } from 'vue'
import {
  addGoods,
  fetchFirstBrand,
  fetchGoodsFile,
  listPriceColumns,
  updateGoods,
  type GoodsFile,
  type PriceColumns,
} from '@/api/goodsFile'
import { priceInfo, priceRows, type PriceRow } from '@/business/goodsFile/prices'
import { TOGETHER } from '@/business/goodsFile/together'
import { mergeEdit } from '@/domain/mergeEdit'
import { navigateTo } from '@/runtime/navigation'
import { usePage } from '@/runtime/page'
import { useComplaints, type Complaint } from '@/use/complaint'
import { openFreshList } from '@/use/freshList'
import { useLoaded } from '@/use/loaded'
import { useNewRecord } from '@/use/newRecord'
import type { Photo } from '@/use/previewPhotos'
import { readAgain } from '@/use/readAgain'
import { renewPages } from '@/use/renewal'
import { useRights } from '@/use/rights'
import { useSend } from '@/use/send'
import { useUploads } from '@/use/upload'
import { conversionsOf, usePrices } from './prices'

/** A goods as it is filled in: pictures may still be on the phone, and its labels are ticked one by one. */
export type GoodsForm = Omit<GoodsFile, 'label' | 'imgUrlList'> & { label: string[]; pictures: Photo[] }

/**
 * The code here replaces the form's value and does not write into it, which keeps this object fit
 * for the next form. `conversion` starts at 1 so that a goods without a large unit passes the
 * check in `complaint`.
 */
const EMPTY: GoodsForm = {
  itemName: '',
  itemSpec: '',
  itemCode: '',
  itemBrandID: '',
  itemBrandName: '',
  brandID: '',
  brandName: '',
  itemTypeID: '',
  itemTypeName: '',
  invUnitName: '',
  salUnitName: '',
  midUnitName: '',
  invBarCode: '',
  salBarCode: '',
  midBarCode: '',
  salDefaultUnit: '',
  giftDefaultUnit: '',
  returnDefaultUnit: '',
  itemWeight: null,
  weightUnitCode: 'KG',
  validDays: null,
  validName: '天',
  visitAlert: null,
  safetyPeriod: null,
  conversion: 1,
  midConversion: null,
  flavorInfoList: [],
  isMoreCodeManagerInv: 'N',
  label: [],
  pictures: [],
}

/**
 * `N,Z` becomes `['N', 'Z']`. An empty label is handled apart, because splitting an empty text
 * gives a list with one empty entry.
 */
const toForm = ({ label, imgUrlList, ...file }: GoodsFile): GoodsForm => ({
  ...file,
  ...{ label: label ? label.split(',') : [], pictures: imgUrlList ?? [] },
})

const LIST = '/pages/functions/goodsProfile/goodsList'

export type GoodsFormState = ReturnType<typeof useGoodsForm>

export function useGoodsForm() {
  const page = usePage()
  const { type, id = '' } = page.query
  // A copy or an edit without an id has nothing to start from and is treated as a new goods.
  const mode = id && (type === 'copy' || type === 'edit') ? type : 'add'
  const isEdit = mode === 'edit'

  const goods = ref<GoodsForm>(EMPTY)
  const prices = usePrices(goods)
  /** As an edit found it: some of it may not be changed, or taken away. */
  const stored = ref<Partial<GoodsFile>>({})
  let columns: PriceColumns = {}
  // Reads `columns` at the time of the call, so it gives proper rows only after `loaded` has set
  // them.
  const rowsOf = (file?: GoodsFile) =>
    priceRows(columns.priceColumnList1, file?.priceInfoList1, columns.allowCostPrice)
  const rights = useRights(6)

  const record = useNewRecord({
    key: 'goodsDraft',
    name: () => `商品“${goods.value.itemName}”`,
    // Pictures that are not plain strings are left out of the draft. The former conversions go
    // along, so that the kept prices can be reopened with the numbers they were reckoned by.
    typed: () => {
      const pictures = goods.value.pictures.filter((picture) => typeof picture === 'string')
      return { goods: { ...goods.value, pictures }, prices: prices.rows.value, former: prices.former.value }
    },
    look: () => navigateTo(LIST),
    // The list may lie under another page, whose place the form has taken.
    tell: renewPages,
  })

  /** All that a save would overwrite: without one of the answers nothing can be sent. */
  const loaded = useLoaded(async () => {
    // An edit takes up no draft. For a copy the id of its source is passed along, such as `copy
    // 12`.
    const kept = isEdit ? undefined : record.begin(mode === 'copy' ? `copy ${id}` : '')
    // If the price columns or the file fail, loading fails as a whole. The first brand is a mere
    // suggestion, so its failure is swallowed.
    const [found, file, brand] = await Promise.all([
      listPriceColumns(),
      mode === 'add' ? undefined : fetchGoodsFile(id),
      mode === 'add' ? fetchFirstBrand().catch(() => undefined) : undefined,
    ])
    columns = found
    if (file) {
      goods.value = toForm(file)
      if (isEdit) stored.value = file
    } else if (brand)
      goods.value = { ...goods.value, itemBrandID: String(brand.value), itemBrandName: brand.text }
    // Comes after the file and the suggested brand, so that the draft wins, and before
    // `prices.open`, which takes its conversions from `goods`.
    if (kept) goods.value = kept.goods
    // The columns of today decide which rows there are: a kept price replaces the row of the same
    // column, and one whose column is gone is dropped.
    prices.open(
      rowsOf(file).map((row) => kept?.prices.find((each) => each.columnName === row.columnName) ?? row),
      kept?.former,
    )
    return true
  }, false)

  const change = (fields: Partial<GoodsForm>) => (goods.value = { ...goods.value, ...fields })

  /** What belongs to a unit goes with its name, once the field is left empty. */
  function dropUnit(letter: 'S' | 'M') {
    const { salDefaultUnit, giftDefaultUnit, returnDefaultUnit, flavorInfoList } = goods.value
    const kept = (unit: string) => (unit === letter ? '' : unit)
    const code = letter === 'S' ? 'salItemCode' : 'midItemCode'
    prices.drop(letter === 'S' ? 'salUnitPrice' : 'midUnitPrice')
    // Only defaults that point to the dropped unit are emptied: for `S`, a default of `M` stays.
    // On an edit the conversion keeps its number, as spreading `false` adds nothing.
    change({
      salDefaultUnit: kept(salDefaultUnit),
      giftDefaultUnit: kept(giftDefaultUnit),
      returnDefaultUnit: kept(returnDefaultUnit),
      flavorInfoList: (flavorInfoList ?? []).map((flavour) => ({ ...flavour, [code]: '' })),
      ...(!isEdit && (letter === 'S' ? { conversion: 1 } : { midConversion: null })),
    })
  }
  // The order matters. Without a large or a small unit there can be no middle one, so its name is
  // cleared before it is read afresh from `goods.value`; prices come last, once names and numbers
  // are settled. Emptying the small unit thus drops `M` but keeps the large unit.
  function unitLeft() {
    const { salUnitName, invUnitName } = goods.value
    if (!salUnitName) dropUnit('S')
    if (!salUnitName || !invUnitName) change({ midUnitName: '' })
    if (!goods.value.midUnitName) dropUnit('M')
    prices.convert()
  }

  // Gives the first problem alone, or undefined when the form may be sent.
  function complaint(): Complaint<keyof GoodsForm> | undefined {
    const { itemName, itemSpec, itemBrandID, brandID, invUnitName, conversion } = goods.value
    if (!itemName) return ['itemName', '请输入商品名称']
    if (!itemSpec) return ['itemSpec', '请输入商品规格']
    if (!itemBrandID) return ['itemBrandID', '请选择品牌']
    if (!brandID) return ['brandID', '请选择类别']
    if (!invUnitName) return ['invUnitName', '请输入小单位']
    if (!conversion) return ['conversion', '请输入大单位转换比']
    // On an edit, a large or middle unit that was stored may be renamed but not emptied. For new
    // goods and copies `stored` is empty, so neither check speaks up.
    if (stored.value.salUnitName && !goods.value.salUnitName) return ['salUnitName', '请输入大单位']
    if (stored.value.midUnitName && !goods.value.midUnitName) return ['midUnitName', '请输入中单位']
  }

  const { storePhotos } = useUploads()
  const toSave = ({ pictures, label, ...file }: GoodsForm, rows: readonly PriceRow[]) => ({
    ...file,
    imgUrlList: pictures,
    label: label.join(','),
    flavorInfo: JSON.stringify(file.flavorInfoList ?? []),
    priceInfo: priceInfo(rows, file),
    priceColumnList1: rows.map(({ typed: _, ...row }) => row),
  })
  async function update(edited: GoodsForm) {
    const opened = stored.value as GoodsFile
    const now = await readAgain(opened, fetchGoodsFile(id))
    // All three sides have the form's shape, so that labels and pictures are compared like with
    // like.
    const merged = mergeEdit(toForm(opened), edited, toForm(now), {
      together: TOGETHER,
      rows: { flavorInfoList: 'description' },
    })
    // Each version brings the conversions its own prices were reckoned by; `merge` needs them to
    // bring all prices to the same numbers.
    const pricesIn = (file: GoodsFile) => ({ rows: rowsOf(file), by: conversionsOf(file) })
    return updateGoods(toSave(merged, prices.merge(pricesIn(opened), pricesIn(now))))
  }

  const complain = useComplaints()
  const { isBusy, send } = useSend({ success: '成功', pause: 1000, leave: () => openFreshList(page, LIST) })
  return {
    goods,
    prices,
    loaded,
    isEdit,
    stored,
    change,
    unitLeft,
    isBusy,
    may: (right: string) => rights.value.includes(right),
    submit() {
      const problem = complaint()
      if (problem) return complain(problem)
      return send(async () => {
        // The stored pictures go into a copy, which is what gets sent; `goods` itself is left
        // alone.
        const filled = { ...goods.value, pictures: await storePhotos(goods.value.pictures) }
        return isEdit ? update(filled) : record.save(() => addGoods(toSave(filled, prices.rows.value)))
      })
    },
  }
}
