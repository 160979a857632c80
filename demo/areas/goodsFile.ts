/*
 * Shows and edits the goods file for two generations of pages. Reading goes through `goodsAsked`
 * for lists and `fileOf` for a single item; adding and editing both end in `save`. The older
 * addresses use the same two functions, with `fromOlder` reshaping the request and `olderFile` the
 * answer. Changes are made directly on the goods objects of the company. The bar code rule is
 * shared by the whole module: one handler sets it, and `save` consults it for new goods.
 */
import type { Company } from '../company.ts'
import { PRICE_PLANS } from '../company/customers.ts'
import { byName, convertUnit, qtyText, searchGoods, type Goods } from '../company/goods.ts'
import {
  addCategory,
  COST_COLUMN,
  factsOf,
  pricesIn,
  STANDARD_COLUMN,
  takePrices,
} from '../company/goodsFile.ts'
import { mayPress } from '../company/menus.ts'
import { amongQuoted, pageOf } from '../lists.ts'
import { BUSINESS, fromJson, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

const GOODS_MENU = 6
const ITEM = `${BUSINESS}item/`
const text = (value: unknown) => String(value ?? '')

/**
 * `button` is both the right that is asked for and the word in the refusal. The check runs before
 * `handle`, so a call without the right changes nothing.
 */
const withRight = (button: string, handle: (call: UserCall) => unknown) =>
  signedIn((call) => {
    if (!mayPress(call, GOODS_MENU, button)) throw new Refusal(`您没有${button}的权限`)
    return handle(call)
  })

/** Every fiftieth goods comes with crates that go back. */
const hasMaterial = ({ itemID }: Goods) => Number(itemID) % 50 === 0
const SORTS: Record<string, (a: Goods, b: Goods) => number> = {
  // Highest id first, compared as numbers; this is also the order for a missing or unknown sort
  // letter.
  A: (a, b) => Number(b.itemID) - Number(a.itemID),
  B: byName,
  C: (a, b) => b.salUnitPrice - a.salUnitPrice,
}

/**
 * `isInTree: false` leaves out the two category filters. The category list needs that for its
 * counts: otherwise choosing one category would set the others to zero.
 */
function goodsAsked({ company, body }: UserCall, { isInTree = true } = {}): Goods[] {
  const isFound = searchGoods(body.keyWords)
  const isOfBrand = amongQuoted(body.financialBrandIDs)
  const brands = new Map(company.brands.map((brand) => [brand.text, brand.value]))
  // An unknown or missing id finds no category, and then the filter is off, so all categories stay
  // in.
  const big = company.categories.find(({ value }) => value === text(body.firstValue))
  // Looked for only within the chosen big category; without one a small category has no effect.
  const small = big?.children.find(({ value }) => value === text(body.secondValue))
  // Letters of the request: for `isEnabled`, 'A' or nothing takes all goods, 'C' the disabled ones
  // and any other letter the enabled ones. For `isPicUrl`, 'B' wants pictures and 'C' wants none.
  return company.goods.filter(
    (goods) =>
      isFound(goods) &&
      isOfBrand(brands.get(goods.brandName)) &&
      (body.isEnabled === 'A' ||
        !body.isEnabled ||
        goods.isEnabled === (body.isEnabled === 'C' ? 'N' : 'Y')) &&
      (body.isPicUrl !== 'B' || factsOf(goods).pictures.length > 0) &&
      (body.isPicUrl !== 'C' || !factsOf(goods).pictures.length) &&
      (body.filterInvItem !== 'Y' || company.stock.qtyOfAll(goods) > 0) &&
      (!isInTree || !big || goods.typeName === big.text) &&
      (!isInTree || !small || goods.smallTypeName === small.text),
  )
}

/**
 * Builds the full view of one item, which `olderFile` extends for the older pages.
 */
function fileOf(company: Company, goods: Goods) {
  const { texts, pictures } = factsOf(goods)
  // Goods keep names, not ids, so the ids are looked up by name on each reading; a name that is no
  // longer known gives an empty id.
  const big = company.categories.find((each) => each.text === goods.typeName)
  const small = big?.children.find((each) => each.text === goods.smallTypeName)
  const brand = company.brands.find((each) => each.text === goods.brandName)
  const pricesOf = (columns: readonly { fieldColumn: string }[]) =>
    columns.map(({ fieldColumn }) => ({ columnName: fieldColumn, ...pricesIn(goods, fieldColumn) }))
  // The free texts come first so that a field of the goods with the same name wins over them. A
  // middle conversion of 0, which stands for no middle unit, goes out as null.
  return {
    ...texts,
    ...{ id: goods.itemID, itemName: goods.itemName, itemSpec: goods.itemSpec, itemCode: goods.itemCode },
    ...{ itemBrandID: brand?.value ?? '', itemBrandName: goods.brandName },
    ...{ brandID: big?.value ?? '', brandName: goods.typeName },
    ...{ itemTypeID: small?.value ?? '', itemTypeName: goods.smallTypeName },
    ...{ salUnitName: goods.salUnitName, midUnitName: goods.midUnitName, invUnitName: goods.invUnitName },
    ...{ conversion: goods.salUnitConversion, midConversion: goods.midUnitConversion || null },
    ...{ salBarCode: goods.salBarCode, midBarCode: goods.midBarCode, invBarCode: goods.invBarCode },
    isEnabled: goods.isEnabled,
    imgUrlList: pictures,
    flavorInfoList: goods.moreCodeList.map(({ flavorID, flavorDesc, ...codes }) => ({
      ...{ salItemCode: '', midItemCode: '', itemCode: '', flavorID, description: flavorDesc },
      ...codes,
    })),
    priceInfoList1: pricesOf([COST_COLUMN, STANDARD_COLUMN]),
    priceInfoList2: pricesOf(PRICE_PLANS),
    convertUnit: convertUnit(goods),
    onhandQtyFormat: qtyText(goods, company.stock.qtyOfAll(goods)),
    ...{ returnList: [], batchList: [] },
    materialList: hasMaterial(goods) ? [{ message: `每${goods.salUnitName}随货带1个周转箱` }] : [],
  }
}

/** Ids that a copy brings along are ignored. */
function save({ company, body }: UserCall, former?: Goods) {
  // Both adding and editing come here; `former` is the item being edited. The checks stand before
  // the first assignment, because an edit writes straight into the live item and a later refusal
  // would leave it half changed.
  const { itemName, itemSpec, invUnitName } = body
  if (!itemName || !itemSpec) throw new Refusal('商品名称和规格不能为空')
  if (!invUnitName) throw new Refusal('小单位不能为空')
  const big = company.categories.find(({ value }) => value === text(body.brandID))
  const brand = company.brands.find(({ value }) => value === text(body.itemBrandID))
  if (!big || !brand) throw new Refusal('请选择类别和品牌')
  const large = Number(body.conversion || 1)
  // Without a middle unit the conversion is forced to 0, whatever the request still carries.
  const middle = body.midUnitName ? Number(body.midConversion || 0) : 0
  // The middle unit has to lie strictly between the small and the large one: with 24 to the large
  // unit, 6 passes, while 1 and 24 are refused. The negated forms also refuse text that isn't a
  // number.
  if (!(large >= 1) || (body.midUnitName && !(middle > 1 && middle < large)))
    throw new Refusal('单位转换比不正确')
  // One above the highest id: after '9' and '12' comes '13', and an empty list starts at '1'.
  // Counting the goods instead could repeat an id if the numbers have gaps.
  const last = company.goods.reduce((id, goods) => Math.max(id, Number(goods.itemID)), 0)
  // An edit keeps the same object and with it the id, the cost price and the enabled state, none
  // of which are assigned below. A new item starts incomplete, hence the cast.
  const goods = former ?? ({ itemID: String(last + 1), costPrice: 0, isEnabled: 'Y' } as Goods)
  const flavours = fromJson<{ flavorID?: string; description: string }[]>(body.flavorInfo || '[]')
  // A flavour that brings an id keeps it; otherwise the item's id and the position make one, so
  // the second flavour of item 13 is '13-2'. Without a name for the large unit the small one is
  // taken, which makes goods with a single unit.
  Object.assign(goods, {
    ...{ itemName: text(itemName), itemSpec: text(itemSpec), itemCode: text(body.itemCode) || goods.itemID },
    ...{ typeName: big.text, brandName: brand.text },
    smallTypeName: big.children.find(({ value }) => value === text(body.itemTypeID))?.text ?? '',
    salUnitName: text(body.salUnitName || invUnitName),
    ...{ midUnitName: text(body.midUnitName), invUnitName: text(invUnitName) },
    ...{ salUnitConversion: large, midUnitConversion: middle },
    ...{
      salBarCode: text(body.salBarCode),
      midBarCode: text(body.midBarCode),
      invBarCode: text(body.invBarCode),
    },
    moreCodeList: flavours.map(({ flavorID, description, ...codes }, at) => ({
      ...codes,
      flavorID: flavorID ?? `${goods.itemID}-${at + 1}`,
      flavorDesc: description,
    })),
  })
  const known = factsOf(goods)
  // A request without a picture list clears the pictures, so a caller has to send those that are
  // to stay.
  known.pictures = Array.isArray(body.imgUrlList) ? body.imgUrlList.map(text) : []
  // The names already known decide what is stored: other fields of the request are ignored, and a
  // known one that is missing becomes empty.
  known.texts = Object.fromEntries(Object.keys(known.texts).map((name) => [name, body[name] ?? '']))
  takePrices(goods, fromJson(body.priceInfo || '[]'), !!former)
  // An edited item is in the list already; going on would add it a second time.
  if (former) return
  // Has to come before `giveBarCodes`, which walks the company's list and would otherwise miss the
  // new item.
  company.goods.push(goods)
  if (rule.isAutomatic === 'Y') giveBarCodes(company)
}

const enable = (isEnabled: 'Y' | 'N', button: string) =>
  withRight(button, ({ company, body }) => {
    company.goodsWith(body.itemID).isEnabled = isEnabled
  })

const OLDER = `${BUSINESS}pubitemMaster/`
/** The older pages have one picture, and a list of flavours with ids. */
const olderFile = (company: Company, goods: Goods) => {
  const file = fileOf(company, goods)
  // Three units if there is a middle one, one if the large and small units share a name, as `save`
  // sets it when no large unit is given, and two otherwise.
  return {
    ...file,
    picUrl: file.imgUrlList[0] ?? '',
    unitCount: goods.midUnitName ? 3 : goods.salUnitName === goods.invUnitName ? 1 : 2,
    flavorInfoList: file.flavorInfoList.map((flavour) => ({ ...flavour, id: flavour.flavorID })),
  }
}
/**
 * `save` reads only `imgUrlList`, so the single picture is put into a list. The call and its body
 * are copied, and the original request stays as it was.
 */
const fromOlder = (call: UserCall): UserCall => ({
  ...call,
  body: { ...call.body, imgUrlList: call.body.picUrl ? [call.body.picUrl] : [] },
})

/** By this rule goods without a bar code get one. */
const rule = { isAutomatic: 'N', factorCode: '69012345', initCode: '00001' }
function giveBarCodes({ goods }: Company) {
  const { factorCode, initCode } = rule
  // Only codes that begin with the current factor code count; the rest of such a code is its
  // running number.
  const given = goods.flatMap(({ invBarCode: code }) =>
    code.startsWith(factorCode) ? [Number(code.slice(factorCode.length))] : [],
  )
  // The highest number in use, or one below the start if that is larger, because the loop adds one
  // before use. With start '00001' and numbers 3 and 7 in use the next is 00008; with none in use
  // it is 00001.
  let last = Math.max(Number(initCode) - 1, ...given)
  // Goods that have a code keep it, so running this again changes nothing once all are filled.
  for (const item of goods)
    if (!item.invBarCode) item.invBarCode = factorCode + String(++last).padStart(5, '0')
}

export default {
  [`${OLDER}selectItemMasterByID.html`]: signedIn(({ company, body }) =>
    olderFile(company, company.goodsWith(body.id)),
  ),
  [`${OLDER}addItemMaster.html`]: withRight('添加', (call) => save(fromOlder(call))),
  [`${OLDER}updateItemMaster.html`]: withRight('编辑', (call) =>
    save(fromOlder(call), call.company.goodsWith(call.body.id)),
  ),
  [`${BUSINESS}common/getItemNameCheckList.html`]: signedIn(() => ({
    msg: '商品名称请按“品牌+品名+规格”填写',
    list: [{ checkChar: ' ', messageInfo: '商品名称中不建议使用空格' }],
  })),
  ['/Account/itemCode/selectItemCode.html']: signedIn(() => rule),
  ['/Account/itemCode/bingItemCodeByAuto.html']: signedIn(({ company, body }) => {
    const { isAutomatic, factorCode, initCode } = body
    // Eight digits and five make the thirteen of a full code, and `giveBarCodes` pads its numbers
    // to the same five.
    if (!/^\d{8}$/.test(factorCode) || !/^\d{5}$/.test(initCode)) throw new Refusal('条码规则不正确')
    // Written into the existing object, since `save` and `giveBarCodes` read this same one.
    Object.assign(rule, { isAutomatic, factorCode, initCode })
    giveBarCodes(company)
  }),
  [`${ITEM}selectItemList`]: signedIn((call) => {
    const sort = SORTS[text(call.body.itemSort)] ?? SORTS.A!
    const { company } = call
    // The sort works on the new array that `goodsAsked` returns, not on the company's list, and
    // rows are built only for the page that is asked for.
    return {
      list: pageOf(goodsAsked(call).sort(sort), call.body).map((goods) => ({
        ...{ itemID: goods.itemID, itemName: goods.itemName, itemSpec: goods.itemSpec },
        picUrl: factsOf(goods).pictures[0] ?? '',
        convertUnit: convertUnit(goods),
        availableQtyFormat: qtyText(goods, company.stock.qtyOfAll(goods)),
        ...{ salBarCode: goods.salBarCode, midBarCode: goods.midBarCode, invBarCode: goods.invBarCode },
        ...{ salUnitName: goods.salUnitName, midUnitName: goods.midUnitName, invUnitName: goods.invUnitName },
        ...pricesIn(goods, STANDARD_COLUMN.fieldColumn),
        isMoreCode: goods.moreCodeList.length ? 'Y' : 'N',
        isMaterial: hasMaterial(goods) ? 'Y' : 'N',
        isBatch: Number(goods.itemID) % 7 ? 'Y' : 'N',
      })),
    }
  }),
  [`${ITEM}selectItemTypeList`]: signedIn((call) => {
    const found = goodsAsked(call, { isInTree: false })
    // The first entry, with an empty value, counts everything found. Goods are counted by the name
    // of their category because that is what they carry; the small categories get `firstId` to
    // lead back to their parent.
    return [
      { value: '', text: '全部', itemNumber: found.length },
      ...call.company.categories.map(({ value, text: name, children }) => ({
        value,
        text: name,
        itemNumber: found.filter(({ typeName }) => typeName === name).length,
        secondList: children.map((child) => ({ ...child, firstId: value })),
      })),
    ]
  }),
  [`${BUSINESS}mobile/itemType/insertItemType.html`]: withRight('添加类别', ({ company, body }) => {
    const { parent = {}, child = [] } = body
    // With an id the parent exists already and only children are added. Otherwise the parent comes
    // first, as the children need its id.
    const known = parent.id ? [] : addCategory(company, text(parent.itemTypeName))
    // Relies on `addCategory` putting a new category at the end. If the parent was refused, this
    // value goes unused.
    const id = parent.id || company.categories.at(-1)!.value
    // A refused parent keeps its children from being tried, whereas a refused child doesn't hold
    // up the next one; the errors of all are gathered.
    const errorList = known.length
      ? known
      : (child as { itemTypeName: string }[]).flatMap(({ itemTypeName }) =>
          addCategory(company, text(itemTypeName), id),
        )
    // Errors go back as data with code 1 and not as a `Refusal`, so the page can show the whole
    // list of them.
    return errorList.length ? { code: 1, errorList } : { code: 0 }
  }),
  [`${BUSINESS}common/selectItemTypeTreeComboList.html`]: signedIn(({ company }) =>
    company.categories.map(({ value, text: name, children }) => ({ value, text: name, subList: children })),
  ),
  [`${BUSINESS}common/selectItemPriceColumnList.html`]: signedIn(({ user }) => ({
    priceColumnList1: [COST_COLUMN, STANDARD_COLUMN],
    priceColumnList2: PRICE_PLANS,
    allowCostPrice: user.userTypeCode === '001' ? 'Y' : 'N',
  })),
  [`${ITEM}selectItemMasterByID`]: signedIn(({ company, user, body }) => {
    const file = fileOf(company, company.goodsWith(body.id))
    // The row with the cost price goes only to users of type '001', the same ones who get 'Y' for
    // `allowCostPrice`.
    const isCost = ({ columnName }: { columnName: string }) => columnName === COST_COLUMN.fieldColumn
    return user.userTypeCode === '001'
      ? file
      : { ...file, priceInfoList1: file.priceInfoList1.filter((row) => !isCost(row)) }
  }),
  [`${ITEM}addItemMaster`]: withRight('添加', (call) => save(call)),
  [`${ITEM}updateItemMaster`]: withRight('编辑', (call) => save(call, call.company.goodsWith(call.body.id))),
  [`${ITEM}updateItemCostPrice`]: withRight('修改成本价', ({ company, body }) => {
    const price = Number(body.invCostPrice)
    // Zero is a valid cost price; negative numbers and NaN are refused.
    if (!(price >= 0)) throw new Refusal('成本价不正确')
    company.goodsWith(body.itemID).costPrice = price
  }),
  [`${ITEM}cancelItem`]: enable('N', '作废'),
  [`${ITEM}enableItem`]: enable('Y', '启用'),
  [`${BUSINESS}itemType/defaultUnit`]: signedIn(({ company, body }) => {
    // 'S' asks for names of large units, 'M' for middle ones, and anything else for small ones.
    const field = ({ S: 'salUnitName', M: 'midUnitName' } as const)[text(body.unitType)] ?? 'invUnitName'
    // The set leaves each name once, in the order of the goods, and the filter drops the empty
    // names of goods without a middle unit.
    const names = [...new Set(company.goods.map((goods) => goods[field]).filter(Boolean))]
    return names.map((name) => ({ value: name, text: name }))
  }),
  [`${ITEM}materialList`]: signedIn(({ company, body }) => {
    const goods = company.goodsWith(body.itemID)
    // The same sentence is put together in `fileOf`; a change of wording has to be made in both.
    const message = `每${goods.salUnitName}随货带1个周转箱`
    const crate = { materialName: '塑料周转箱', costPrice: 18, investRecoverPrice: 20, message }
    return {
      itemName: goods.itemName,
      convertUnit: convertUnit(goods),
      list: hasMaterial(goods) ? [crate] : [],
    }
  }),
} satisfies Area
