/*
 * Holds the state of the older goods form and everything its page can do: load, choose units,
 * enter prices, bar codes and flavours, check and save. The opening page sends the goods over the
 * channel, which fills the form and then loads the price columns; a new goods may take its draft
 * instead. Detail pages are asked for answers, which are copied into the form. On saving, an edit
 * is merged with the server's present state, while a new goods or a copy is added through the
 * draft record.
 */
import { computed, ref, shallowRef } from 'vue'
import {
  addOlderGoods,
  fetchNameChecks,
  fetchOlderGoods,
  updateOlderGoods,
  type NameChecks,
  type OlderGoods,
} from '@/api/olderGoodsFile'
import type { Flavour } from '@/api/goodsFile'
import { NO_PRICES, olderPriceInfo } from '@/business/goodsFile/olderPrices'
import { loadPriceColumns } from '@/business/goodsFile/olderRows'
import { COST, type PriceRow } from '@/business/goodsFile/prices'
import { TOGETHER } from '@/business/goodsFile/together'
import { num } from '@/domain/bill/units'
import type { GoodsUnits } from '@/domain/goodsUnits'
import { mergeEdit } from '@/domain/mergeEdit'
import { convertedPrices, type Conversions, type UnitPrices } from '@/domain/unitPrices'
import { toast } from '@/platform/feedback'
import { navigateTo } from '@/runtime/navigation'
import { usePage } from '@/runtime/page'
import { readPower } from '@/store/session'
import { askPage } from '@/use/askPage'
import { useComplaints, type Complaint } from '@/use/complaint'
import { useLoaded } from '@/use/loaded'
import { useNewRecord } from '@/use/newRecord'
import type { Photo } from '@/use/previewPhotos'
import { readAgain } from '@/use/readAgain'
import { useSend } from '@/use/send'
import { storeImg } from '@/use/upload'

/** A goods as it is filled in: its picture may still be on the phone. */
export type GoodsForm = Omit<OlderGoods, 'picUrl'> & { pictures: Photo[] }

/**
 * Every field has a value here, so a goods that arrives with only some of them still fills the
 * whole form.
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
  conversion: '',
  midUnitName: '',
  midConversion: '',
  invBarCode: '',
  salBarCode: '',
  midBarCode: '',
  validDays: '',
  validName: '天',
  itemWeight: '',
  weightUnitCode: 'KG',
  visitAlert: '',
  pictures: [],
  flavorInfoList: [],
}

/**
 * The spread lets empty texts from the file replace the defaults, so the two units of measure are
 * set once more after it.
 */
const toForm = ({ picUrl, ...file }: Partial<OlderGoods>): GoodsForm => ({
  ...{ ...EMPTY, ...file, pictures: picUrl ? [picUrl] : [] },
  validName: file.validName || EMPTY.validName,
  weightUnitCode: file.weightUnitCode || EMPTY.weightUnitCode,
})

/**
 * The column of the standard price, which can be required and can be carried over to all grades.
 */
const STANDARD = 'SalPrice'

interface Prices {
  main: PriceRow[]
  grades: PriceRow[]
}
/** Once the middle unit holds another number of smallest ones, its prices follow theirs. */
function convertedRows<F extends Prices & Pick<GoodsForm, keyof Conversions>>(
  file: F,
  { conversion = '', midConversion = '' }: Pick<GoodsForm, keyof Conversions>,
): F {
  // An empty or zero conversion gives nothing to calculate with, and '6' and 6 count as the same;
  // in both cases the very same object comes back.
  if (!num(midConversion) || num(midConversion) === num(file.midConversion)) return file
  const convert = (row: PriceRow) => convertedPrices(row, 'midUnitPrice', { conversion, midConversion })
  return { ...file, main: file.main.map(convert), grades: file.grades.map(convert) }
}
/** What the pages below answer stands in no list. */
const PAGES = '/pages/define/item/'

export type GoodsFormState = ReturnType<typeof useGoodsForm>

export function useGoodsForm() {
  const { query, channel } = usePage()
  // Any other type means a new goods, which may still be a copy of the one handed over.
  const isEdit = Number(query.type) === 1

  /** As it was opened: what the form doesn't show goes back unchanged. */
  const given = shallowRef<Partial<OlderGoods>>({})
  const goods = ref<GoodsForm>(EMPTY)
  // Replaces the object instead of writing into it: the ref starts out wrapping EMPTY itself, so a
  // direct write would alter the template for the next form.
  const change = (fields: Partial<GoodsForm>) => (goods.value = { ...goods.value, ...fields })
  const main = ref<PriceRow[]>([])
  const grades = ref<PriceRow[]>([])
  type Columns = Awaited<ReturnType<typeof loadPriceColumns>>
  // Stands in until the columns are loaded; `update` needs the real one to turn server files into
  // price rows.
  let rowsOf: Columns['rowsOf'] = () => ({ main: [], grades: [] })
  // Until the columns are known, each of them counts as hidden.
  const isHidden = shallowRef<Columns['isHidden']>(() => true)

  const record = useNewRecord({
    key: 'olderGoodsDraft',
    name: () => `商品“${goods.value.itemName}”`,
    typed: () => {
      // Only pictures that are already texts go into the draft.
      const pictures = goods.value.pictures.filter((picture) => typeof picture === 'string')
      return { goods: { ...goods.value, pictures }, main: main.value, grades: grades.value }
    },
    look: () => navigateTo('/pages/common/itemDetail', { type: 1 }),
  })

  // Prices that aren't there would be saved as none.
  const loaded = useLoaded(
    async () => {
      const { id = '' } = given.value
      // An edit has no draft. A copy's key carries the id of its source, so it is told apart from
      // a goods started empty.
      const kept = isEdit ? undefined : record.begin(id && `copy ${id}`)
      const columns = await loadPriceColumns()
      rowsOf = columns.rowsOf
      isHidden.value = columns.isHidden
      // The rows of a draft take precedence over those of the goods that was handed over.
      const prices = kept ?? rowsOf(given.value)
      main.value = prices.main
      grades.value = prices.grades
      if (kept) goods.value = kept.goods
      return true
    },
    false,
    { start: 'manual' },
  )
  // `given` must be set before the reload, since the loader takes the id and the prices from it.
  channel.on('itemInfo', ({ info = {} }: { info?: Partial<OlderGoods> }) => {
    given.value = info
    goods.value = toForm(info)
    void loaded.reload()
  })

  const checks = useLoaded<NameChecks>(fetchNameChecks, {})
  /** Only warns. What a name begins with is never found. */
  function checkName() {
    // Without a message from the server, or before the checks have loaded, the name isn't checked.
    if (!checks.value.msg) return
    // The search starts at the second letter: in 'ABA' the 'A' is found at 2, not at 0. If several
    // match, only the last one's message is shown.
    const found = (checks.value.list ?? []).filter(
      ({ checkChar }) => goods.value.itemName.indexOf(checkChar, 1) > 0,
    )
    if (found.length) toast(found.at(-1)!.messageInfo)
  }

  // Names that are empty are left out, so the pages asked get no key for a unit that doesn't
  // exist.
  const units = () => {
    const { invUnitName, salUnitName, midUnitName } = goods.value
    return {
      ...(invUnitName && { invUnitName }),
      ...(salUnitName && { salUnitName }),
      ...(midUnitName && { midUnitName }),
    }
  }
  const conversions = () => {
    const { conversion, midConversion } = goods.value
    return { ...(conversion && { conversion }), ...(midConversion && { midConversion }) }
  }
  // Not a plain test: it also tells the user to choose a unit first, so callers just stop on
  // false.
  function hasUnit() {
    if (!goods.value.invUnitName) toast('请先选择单位')
    return !!goods.value.invUnitName
  }

  async function chooseUnits() {
    // These are the values before the answer; the comparisons further down need them after the
    // form has changed.
    const { invUnitName, salUnitName, conversion, midUnitName, midConversion } = goods.value
    // A new goods with only a smallest unit counts as 1, and one with nothing chosen yet as 2. An
    // edit takes the count it was opened with, if there is one.
    const count = (isEdit && given.value.unitCount) || (invUnitName && !salUnitName ? 1 : 2)
    // A middle unit may have been added since: as one of two it would be taken away.
    const unit = midUnitName ? '3' : String(count)
    const opened = { ...{ invUnitName, salUnitName, conversion, midUnitName, midConversion }, unit }
    // Sent for an edit only: a conversion that is already set can't be changed there, while a
    // missing one can still be filled in.
    const locks = { bigDisabled: !!conversion, midDisabled: !!midConversion }
    const answer = await askPage(
      `${PAGES}setUnit`,
      { type: isEdit ? 2 : 1 },
      {
        // Each field comes wrapped as { selected }, and is unwrapped to fit the form.
        unitInfo: (fields: Record<keyof GoodsUnits, { selected: string }>) =>
          Object.fromEntries(Object.entries(fields).map(([name, { selected }]) => [name, selected])),
      },
      ['selectedUnit', isEdit ? { ...opened, ...locks } : opened],
    )
    if (!answer) return undefined
    // The number of units steers only the page that was asked and has no place in the form.
    const { unit: _, ...fields } = answer
    // Another carton has another price, and nobody knows yet which.
    if (num(fields.conversion) !== num(conversion)) {
      const empty = (row: PriceRow) => ({ ...row, ...NO_PRICES })
      main.value = main.value.map(empty)
      grades.value = grades.value.map(empty)
    }
    change(fields)
    // The old conversions go in with the rows, and the new ones are read from the form, which
    // therefore has to be changed first. If the middle unit goes from 6 to 12 and the smallest
    // costs 3, the middle price becomes 36, unless it was typed last itself.
    const prices = { main: main.value, grades: grades.value, conversion, midConversion }
    const converted = convertedRows(prices, goods.value)
    main.value = converted.main
    grades.value = converted.grades
    return undefined
  }

  async function chooseBarCodes() {
    if (!hasUnit()) return undefined
    const { invBarCode, salBarCode, midBarCode } = goods.value
    const codes = await askPage(
      `${PAGES}setBarCode`,
      {},
      { barCodeInfo: (answer: Partial<GoodsForm>) => answer },
      ['selectedBarCode', { invBarCode, salBarCode, midBarCode, ...units() }],
    )
    // Leaving the page without an answer keeps the codes as they were.
    if (codes) change(codes)
    return undefined
  }

  type PriceAnswer = UnitPrices & { fieldColumn: string; isSync: boolean }
  async function openPrice(row: PriceRow, isGrade = false) {
    if (!hasUnit()) return
    const { columnName: fieldColumn, columnText: fieldIsShow, salUnitPrice, invUnitPrice, midUnitPrice } = row
    if (isEdit && fieldColumn === COST) return toast('编辑商品时不允许修改成本价')
    const prices = { salUnitPrice, invUnitPrice, midUnitPrice }
    // The tick for passing the price on goes out as a list, set for a new goods and empty for an
    // edit, and is read back as a boolean.
    const answer = await askPage(`${PAGES}setPrice`, {}, { priceInfo: (given: PriceAnswer) => given }, [
      'selectedPrice',
      {
        ...{ fieldColumn, fieldIsShow, ...prices, type: isGrade ? 2 : 1 },
        ...{ isSync: isEdit ? [] : ['true'], ...units(), ...conversions() },
      },
    ])
    if (!answer?.fieldColumn) return
    // Only the three prices are taken over, so that the column name and the tick don't end up in
    // the rows.
    const typed = {
      salUnitPrice: answer.salUnitPrice,
      invUnitPrice: answer.invUnitPrice,
      midUnitPrice: answer.midUnitPrice,
    }
    // Rows are matched by column name; the others stay the same objects.
    const taken = (rows: PriceRow[]) =>
      rows.map((each) => (each.columnName === answer.fieldColumn ? { ...each, ...typed } : each))
    if (isGrade) grades.value = taken(grades.value)
    else main.value = taken(main.value)
    // The standard price overwrites each grade's prices, including those typed separately before.
    if (answer.fieldColumn === STANDARD && answer.isSync)
      grades.value = grades.value.map((each) => ({ ...each, ...typed }))
  }

  const flavours = computed(() => goods.value.flavorInfoList ?? [])
  // Without an index a new flavour is added. 0 is a valid index, so the test is for undefined.
  async function openFlavour(at?: number) {
    if (!hasUnit()) return
    const empty = { description: '', salItemCode: '', itemCode: '', midItemCode: '' }
    const flavour = at === undefined ? empty : flavours.value[at]!
    const answer = await askPage(`${PAGES}setFlavor`, {}, { flavorInfo: (given: Flavour) => given }, [
      'selectedFlavor',
      { ...flavour, ...units() },
    ])
    if (!answer) return
    const { description, itemCode, salItemCode, midItemCode } = answer
    const typed = { description, itemCode, salItemCode, midItemCode }
    // A new flavour is stored as answered. A changed one takes only the four typed fields, so
    // whatever else the server gave with it is kept.
    change({
      flavorInfoList:
        at === undefined
          ? [...flavours.value, answer]
          : flavours.value.map((each, index) => (index === at ? { ...each, ...typed } : each)),
    })
  }

  // Reports the first problem only, in this order: a pair names the field it belongs to, a plain
  // text belongs to none.
  function complaint(): Complaint<keyof GoodsForm> | string | undefined {
    const { itemName, itemBrandID, brandID, itemSpec } = goods.value
    if (!itemName) return ['itemName', '请输入商品名称']
    if (!itemBrandID) return ['itemBrandID', '请选择品牌']
    if (!brandID) return ['brandID', '请选择类别']
    if (!itemSpec) return ['itemSpec', '请添加规格']
    const standard = main.value.find(({ columnName }) => columnName === STANDARD)
    // A price of 0 counts as entered; only an empty text or a missing row doesn't. The middle
    // price isn't asked for.
    const isMissing = !standard || standard.salUnitPrice === '' || standard.invUnitPrice === ''
    if (readPower().itemRetailPriceIsMust === 'Y' && isMissing) return '请输入商品标准价'
  }

  type Filled = GoodsForm & Prices
  /** `file`: what goes back beside what the form shows. */
  function toSave(
    file: Partial<OlderGoods>,
    { pictures: [picUrl = ''], flavorInfoList, main, grades, ...typed }: Filled,
  ) {
    // Later entries win: what the form holds replaces the file's fields, and the rest of the file
    // goes back with them. The price rows are taken out beforehand and travel only inside
    // `priceInfo`.
    return {
      ...file,
      ...typed,
      ...{ itemWeight: num(typed.itemWeight), visitAlert: num(typed.visitAlert), picUrl },
      priceInfo: olderPriceInfo([...main, ...grades], typed, file.id),
      // The flavours go as a text, beside the list that came.
      flavorInfo: flavorInfoList?.length ? JSON.stringify(flavorInfoList) : '',
    }
  }
  async function update(edited: Filled) {
    // Others may have changed the goods while the form was open, so the server's state is read
    // again before anything is sent.
    const now = await readAgain(given.value, fetchOlderGoods(given.value.id!))
    const isConverted = num(edited.midConversion) !== num(given.value.midConversion)
    // Both files get the new middle conversion as well. Otherwise prices that merely followed it
    // would differ from the files as if the user had typed them.
    const [before, current] = [given.value, now].map((file) => {
      const filled = { ...toForm(file), ...rowsOf(file) }
      return isConverted ? convertedRows(filled, edited) : filled
    })
    // Price rows are paired by column name and flavours by description, not by their place in the
    // list.
    const merged = mergeEdit<Filled>(before!, edited, current!, {
      together: TOGETHER,
      rows: { main: 'columnName', grades: 'columnName', flavorInfoList: 'description' },
    })
    // Builds on the file just read, so fields the form doesn't show keep their present value and
    // not the one from when it was opened.
    return updateOlderGoods(toSave(now, merged))
  }

  const complain = useComplaints()
  // Tells the opening page over the channel once the goods is saved.
  const { isBusy, send } = useSend({ pause: 1000, done: () => channel.emit('uploadPage') })
  function submit() {
    const problem = complaint()
    if (problem) return complain(problem)
    return send(async () => {
      const [picture = ''] = goods.value.pictures
      // The picture is stored first, because both ways of saving send its stored form as `picUrl`.
      const pictures = [await storeImg(picture)]
      const filled = { ...goods.value, pictures, main: main.value, grades: grades.value }
      if (isEdit) return update(filled)
      // A copy must not carry the id of the goods it was made from, as it is added as another one.
      const { id: _, ...copy } = toSave(given.value, filled)
      return record.save(() => addOlderGoods(copy))
    })
  }

  return {
    isEdit,
    ...{ goods, change, main, grades, isHidden, flavours, loaded, isBusy, submit },
    ...{ checks, checkName, chooseUnits, chooseBarCodes, openPrice, openFlavour },
  }
}
