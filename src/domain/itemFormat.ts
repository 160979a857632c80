/** What a goods record says of its units; the server may send the numbers as texts. */
export interface ItemUnits {
  /** Smallest units in a large one, as the goods file gives it. */
  conversion?: number | string | null
  salConversion?: number | string | null
  midConversion?: number | string | null
  salUnitName?: string | null
  midUnitName?: string | null
  invUnitName?: string | null
  salUnitQty?: number | string | null
  midUnitQty?: number | string | null
  invUnitQty?: number | string | null
}

type Quantity = ItemUnits['salUnitQty']
type Name = ItemUnits['salUnitName']

const quantity = (qty: Quantity, unit: Name) => (Number(qty) && unit ? `${Number(qty)}${unit}` : '')

const conversion = (size: Quantity, unit: Name, smallest: Name) =>
  Number(size) && unit && smallest ? `1${unit} = ${Number(size)}${smallest}` : ''

/** The texts of a goods item's units. */
export class ItemFormat {
  private item: ItemUnits

  constructor(item: ItemUnits = {}) {
    this.item = { ...item, salConversion: Number(item.conversion) ? item.conversion : item.salConversion }
  }

  /** 1箱 = 24瓶 1盒 = 6瓶 */
  conversionFormat(item = this.item) {
    const size = Number(item.conversion) && (Number(item.salConversion) || item.conversion)
    return [
      conversion(size, item.salUnitName, item.invUnitName),
      conversion(item.midConversion, item.midUnitName, item.invUnitName),
    ]
      .filter(Boolean)
      .join(' ')
  }

  /** 2箱1盒3瓶. Where a large unit is one smallest unit, the smallest isn't counted again. */
  unitQtyFormat(item = this.item) {
    return (
      quantity(item.salUnitQty, item.salUnitName) +
      quantity(item.midUnitQty, item.midUnitName) +
      (Number(item.salConversion) === 1 ? '' : quantity(item.invUnitQty, item.invUnitName))
    )
  }
}

export const getItemFormatExample = (item: ItemUnits) => new ItemFormat(item)
