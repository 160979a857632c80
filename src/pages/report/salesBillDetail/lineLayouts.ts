/*
 * Describes how the lines of a saved bill are shown: columns, name, marks and notes, one layout
 * for each kind of bill. Most layouts are constants; `purchase` and `order` are built from a
 * `LineContext`, as they depend on the user or the state of the bill. Cells, marks and notes are
 * functions of one line, and `given` clears empty entries out of their lists.
 */
import type { SavedLine } from '@/api/bills'
import type { Column } from '@/api/saleEntry'
import type { LineColumn, LineLayout, Mark } from '@/components/bill/lineLayout'
import { num, UNITS, unitsOf } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'

type Layout = LineLayout<SavedLine>
type LineColumns = Record<string, LineColumn<SavedLine>>

/**
 * Lets callers write `condition && mark` in place: `given('', undefined, '500ml')` is `['500ml']`.
 * The type guard takes the empty values out of the result's type too.
 */
const given = <M extends Mark>(...marks: (M | undefined | null | false | '')[]) =>
  marks.filter((mark): mark is M => !!mark)
/**
 * A line without a remark yields its empty value, so callers pass the result through `given`.
 */
const remark = ({ remark }: SavedLine) => remark && `备注：${remark}`
const withFlavour = ({ itemName, flavorDesc }: SavedLine) =>
  flavorDesc ? `${itemName}(${flavorDesc})` : itemName
const rounded = (value: unknown) => String(toFixedRe(num(value)))

/**
 * Shared by several layouts; one that needs another title or width spreads the column into a new
 * object, so that the others stay as they are.
 */
const COLUMNS = {
  date: { title: '生产日期', width: 6.4, cell: ({ productionDate }) => productionDate || '无' },
  qty: { title: '数量', width: 4, cell: ({ qtyStr }) => qtyStr ?? '' },
  price: { title: '单价(元)', width: 5.6, cell: ({ priceStr }) => priceStr ?? '' },
} satisfies LineColumns

export const SALE: Layout = {
  columns: [
    COLUMNS.qty,
    COLUMNS.price,
    { title: '小计(元)', width: 5, cell: ({ amt }) => String(amt || 0) },
    { title: '差额(元)', width: 3.6, cell: ({ diffPrice }) => String(diffPrice || 0) },
  ],
  name: ({ itemName }) => itemName,
  // With `isLargess` 'Z' the format is a plain text, with another non-empty value a tag, and with
  // none it is left out.
  marks: ({ isLargess, isLargessFormat, causeDesc, flavorDesc, itemSpec, itemMasterSpec, productionDate }) =>
    given<Mark>(
      isLargess === 'Z' ? isLargessFormat : !!isLargess && !!isLargessFormat && { tag: isLargessFormat },
      causeDesc,
      flavorDesc,
      itemSpec,
      itemMasterSpec,
      productionDate,
    ),
}

/**
 * The delivered quantity stands beside the ordered one, so the shared quantity column is renamed
 * 订单 here.
 */
export const DELIVERY: Layout = {
  columns: [
    COLUMNS.date,
    { title: '配送', width: 3.6, cell: ({ consignQtyStr }) => consignQtyStr ?? '' },
    { ...COLUMNS.qty, title: '订单', width: 3.6 },
    COLUMNS.price,
  ],
  tag: ({ saleTypeStr }) => (saleTypeStr === '赠' ? saleTypeStr : undefined),
  name: withFlavour,
  marks: ({ itemSpec }) => given(itemSpec),
  notes: (line) => given(remark(line)),
}

export const TRANSFER: Layout = {
  columns: [COLUMNS.date, COLUMNS.qty],
  name: ({ itemName }) => itemName,
  marks: ({ itemSpec }) => given(itemSpec),
  notes: (line) => given(remark(line)),
}

export const COUNT: Layout = {
  columns: [
    {
      title: '盘点信息',
      width: 11,
      // One column holds up to three texts. The quantities are tested as strings: '0' would be
      // shown, an empty one gets no text.
      cell: ({ onhandQtyStr, realQtyStr, adjustQtyStr }) =>
        given(
          onhandQtyStr && `账目数：${onhandQtyStr}`,
          realQtyStr && `盘点数：${realQtyStr}`,
          adjustQtyStr && `调整数：${adjustQtyStr}`,
        ),
    },
  ],
  name: ({ itemName }) => itemName,
  marks: ({ itemSpec }) => given(itemSpec),
}

export const ADJUSTMENT: Layout = {
  columns: [COLUMNS.qty, { title: '补差价(元)', width: 5.6, cell: ({ diffPrice }) => `${diffPrice || 0}元` }],
  name: ({ itemName }) => itemName,
  marks: ({ itemSpec }) => given(itemSpec),
  notes: (line) => given(remark(line)),
}

/** Returned orders, exchange orders, fees, and bills whose type isn't known. */
export const GENERAL: Layout = {
  columns: [COLUMNS.date, COLUMNS.qty, COLUMNS.price],
  name: withFlavour,
  // Unlike in `SALE`, the format is a tag whatever `isLargess` holds, except for 'Z', which shows
  // nothing.
  marks: ({ itemSpec, batchName, isLargess, isLargessFormat }) =>
    given<Mark>(itemSpec, batchName, isLargess !== 'Z' && !!isLargessFormat && { tag: isLargessFormat }),
  notes: (line) => given(remark(line)),
}

/**
 * What a layout depends on besides the line. `purchase` reads only `isPriceHidden`; `order` reads
 * the other two.
 */
export interface LineContext {
  settings: readonly Column[]
  isDelivered: boolean
  /** Purchase prices are not for this user. */
  isPriceHidden: boolean
}

/**
 * The price column stays and each of its cells reads '**', even where the line has no price.
 * `GENERAL` is copied, not changed, since other bills use it.
 */
export const purchase = ({ isPriceHidden }: LineContext): Layout =>
  isPriceHidden
    ? { ...GENERAL, columns: [COLUMNS.date, COLUMNS.qty, { ...COLUMNS.price, cell: () => '**' }] }
    : GENERAL

/**
 * The delivered quantity and price fields by unit letter; `as const` keeps the names exact enough
 * to index a line with them.
 */
const CONSIGNED = {
  S: { qty: 'consignSalUnitQty', price: 'consignSalUnitPrice' },
  M: { qty: 'consignMidUnitQty', price: 'consignMidUnitPrice' },
  I: { qty: 'consignInvUnitQty', price: 'consignInvUnitPrice' },
} as const

/** An order, unit by unit. What stands under the names is chosen by the user. */
export function order({ settings, isDelivered }: LineContext): Layout {
  // A column that the settings don't have counts as 'N', thus hidden.
  const shown = (prop: string) => settings.find((column) => column.prop === prop)?.isShow ?? 'N'
  // For the bar code, `isShow` holds the letter of the unit whose code is wanted. 'N' matches no
  // unit, and no code is shown.
  const codeUnit = UNITS.find(({ letter }) => letter === shown('barCode'))
  return {
    columns: [
      {
        title: '订单数',
        width: 3.4,
        // Units without a quantity are left out: 2 of the large, 0 of the middle and 3 of the
        // small unit give two entries.
        cell: (line) =>
          unitsOf(line)
            .filter((unit) => num(line[unit.qty]))
            .map((unit) => rounded(line[unit.qty]) + line[unit.name]),
      },
      {
        title: '单价',
        unit: '(￥)',
        width: 5,
        // A price of 0 is left out as well, so a free line may show a quantity and no price.
        cell: (line) =>
          unitsOf(line)
            .filter((unit) => num(line[unit.qty]) && num(line[unit.price]))
            .map((unit) => `${rounded(line[unit.price])}/${line[unit.name]}`),
      },
      {
        title: '小计',
        unit: '(￥)',
        width: 5,
        isBold: true,
        cell: ({ amt }) => rounded(amt),
      },
    ],
    name: ({ itemName }) => itemName,
    // The unit's bar code is shown only if the line also has an `invBarCode`, whichever unit was
    // chosen.
    marks: (line) =>
      given<Mark>(
        line.saleTypeStr === '赠' && { tag: '赠品' },
        shown('productionDate') === 'Y' && line.productionDate,
        line.flavorDesc,
        shown('transitionRelation') === 'Y' && line.itemSpec,
        !!line.invBarCode && codeUnit && line[codeUnit.barCode],
      ),
    // Delivered prices are listed for units that have both a delivered quantity and a price. With
    // '2箱' delivered at 30 and a total of 60, the note reads `配送数: 2箱 30/箱 60元`. It needs a
    // delivered bill and the line's own `isShowConsignStr`; the remark is shown regardless of
    // both.
    notes(line) {
      const prices = unitsOf(line)
        .map((unit) => ({ ...CONSIGNED[unit.letter], name: line[unit.name] }))
        .filter(({ qty, price }) => num(line[qty]) && num(line[price]))
        .map(({ price, name }) => `${rounded(line[price])}/${name}`)
      const delivered = `配送数: ${line.consignQtyStr ?? ''} ${prices.join(' ')} ${line.consignTotalAmt || 0}元`
      return given(remark(line), isDelivered && !!line.isShowConsignStr && delivered)
    },
  }
}
