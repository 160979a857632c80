/*
 * Serves the goods file as lists with search and sorting, along with what goods are sorted by:
 * categories, brands, batches and stock statuses. `findGoods` answers two addresses, turning the
 * ids of the request into names first, since goods carry the names of their category and brand.
 * The shorter lists go through the shared helpers for search and paging. Only `addBrand` changes
 * anything; it appends to the company's brands.
 */
import dayjs from 'dayjs'
import { byName, searchGoods, type Goods } from '../company/goods.ts'
import { amongQuoted, found, listed, pageOf, search, type Choice } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

const SORTS: Record<string, (a: Goods, b: Goods) => number> = {
  itemName: byName,
  // Ids stand in for the date of entry. They are compared as numbers, because as text '10' would
  // come before '9'.
  entryDate: (a, b) => Number(a.itemID) - Number(b.itemID),
}

/** Whose dates are watched: some goods of every kind. */
const isManaged = ({ itemID }: Goods, asked: unknown, every: number) =>
  !asked || (Number(itemID) % every === 0) === (asked === 'Y')

function findGoods({ company, body }: UserCall) {
  const { brandID, itemTypeID, isEnabled, sortField = 'entryDate', sortBy } = body
  // An id that no category has leaves this undefined, and the filter below then finds no goods
  // instead of ignoring the request. The small category works the same way.
  const type = company.categories.find(({ value }) => value === brandID)
  const smallType = company.categories
    .flatMap(({ children }) => children)
    .find(({ value }) => value === itemTypeID)
  // Goods know their brand by name while the request names brands by value, so the filter has to
  // translate.
  const brands = new Map(company.brands.map(({ text, value }) => [text, value]))
  const isOfBrand = amongQuoted(body.itemBrandID)
  const isFound = searchGoods(body.keyWords)
  const sort = SORTS[sortField]
  // A missing field means 'entryDate'; a name that isn't in `SORTS` is refused rather than sorted
  // in some other way.
  if (!sort) throw new Refusal('排序方式不正确')

  // `filter` makes a new array, so the sort that follows doesn't reorder the company's own list.
  const goods = company.goods
    .filter(
      (item) =>
        (!isEnabled || item.isEnabled === isEnabled) &&
        (!brandID || item.typeName === type?.text) &&
        (!itemTypeID || item.smallTypeName === smallType?.text) &&
        isOfBrand(brands.get(item.brandName)) &&
        isManaged(item, body.isEnableBigDate, 3) &&
        isManaged(item, body.isEnableExpire, 4) &&
        isFound(item),
    )
    .sort((a, b) => (sortBy === 'DESC' ? -1 : 1) * sort(a, b))
  return pageOf(goods, body).map((item) => ({
    id: item.itemID,
    itemName: item.itemName,
    itemSpec: item.itemSpec,
    picUrl: '',
    salBarCode: item.salBarCode,
    midBarCode: item.midBarCode,
    invBarCode: item.invBarCode,
    conversion: item.salUnitConversion,
    midConversion: item.midUnitConversion,
    salUnitName: item.salUnitName,
    midUnitName: item.midUnitName,
    invUnitName: item.invUnitName,
  }))
}

/** Depth 2 are the big categories, 3 the small ones of those that are named. */
function categories({ company, body: { currentdepth, parentItemTypeID } }: UserCall): Choice[] {
  // Compared strictly, so the depth has to arrive as a number; a '2' in quotes is refused.
  if (currentdepth === 2) return company.categories
  if (currentdepth !== 3) throw new Refusal('类别级别不正确')
  const isOfParent = amongQuoted(parentItemTypeID)
  return company.categories.flatMap(({ value, children }) => (isOfParent(value) ? children : []))
}

function addBrand({ company: { brands }, body: { financialBrandName: text, isUseThisBrand } }: UserCall) {
  if (!text) throw new Refusal('请输入品牌名')
  if (brands.some((brand) => brand.text === text)) throw new Refusal(`品牌“${text}”已存在`)
  // Counts on: with three brands the next value is '1004'. This stays unique as long as brands are
  // numbered from 1001 without gaps and none is taken out.
  const value = String(1001 + brands.length)
  // Anything but 'Y' is stored as 'N', a missing answer included.
  brands.push({ value, text, isUseThisBrand: isUseThisBrand === 'Y' ? 'Y' : 'N' })
}

/**
 * Values follow from the position, '1' to '6', so a new status belongs at the end or the later
 * ones change their meaning.
 */
const STOCK_STATUSES: Choice[] = ['正常', '临期', '过期', '破损', '包装污损', '待检'].map((text, at) => ({
  value: String(at + 1),
  text,
}))

/** Some goods have none, some more than one page. */
function batchesOf(today: string, { itemID }: Goods): { batchName: string }[] {
  const number = Number(itemID)
  // The same id and day give the same batches at each call, which is what keeps pages consistent.
  // Id 15 has 195 % 61 = 12 of them; the first lies 15 % 9 = 6 days back and ends in A15, and each
  // further one is nine days older.
  return Array.from({ length: number % 7 ? (number * 13) % 61 : 0 }, (_, at) => ({
    batchName: `${dayjs(today)
      .subtract(at * 9 + (number % 9), 'day')
      .format('YYYYMMDD')}${'ABC'[at % 3]}${String(number % 97).padStart(2, '0')}`,
  }))
}

/** The goods file and what goods are sorted by; `saleGoods.ts` has them with prices and stock, for a bill. */
export default {
  [`${BUSINESS}common/selectItemInfoDetailListWithPage.html`]: signedIn(findGoods),
  [`${BUSINESS}pubitemMaster/selectItemListWithPage.html`]: signedIn(findGoods),
  [`${BUSINESS}batch/selectBatchListAPP`]: signedIn(({ company, body }) => {
    const goods = company.goodsWith(body.itemID)
    const isFound = search(body.keyWords)
    const batches = batchesOf(company.today, goods).filter(({ batchName }) => isFound(batchName))
    // `count` is the number of all matches, while the list holds one page of them.
    return {
      batchList: pageOf(batches, body),
      count: batches.length,
      itemMasterModel: { itemName: goods.itemName },
    }
  }),

  [`${BUSINESS}common/selectItemTypeListComboList.html`]: listed(categories),
  [`${BUSINESS}common/selectItemTypeInfoComboList.html`]: listed(categories),
  // Asks with a search field of its own.
  [`${BUSINESS}pubReturn/selectInvStatusList.html`]: signedIn(({ body }) =>
    found(STOCK_STATUSES, { ...body, keyWords: body.causeDesc }),
  ),

  [`${BUSINESS}common/selectBrandComboList.html`]: listed(({ company }) => company.brands),
  [`${BUSINESS}common/selectBrandComboListNew.html`]: listed(({ company }) => company.financialBrands),
  [`${BUSINESS}mobile/financialBrand/insertFinancialBrand.html`]: signedIn(addBrand),
  [`${BUSINESS}common/selectFinancialBrandComboList.html`]: listed(({ company }) => company.financialBrands),
  [`${BUSINESS}common/selectBrandPreAndArrearComboList.html`]: signedIn(({ company, body }) =>
    found(company.financialBrands, body).map((brand) => ({
      ...brand,
      arrearAmt: company.book.brandBalanceOf(String(body.customerID), brand.value).arrearAmt,
    })),
  ),
} satisfies Area
