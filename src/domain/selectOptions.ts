export interface Option {
  label: string
  value: string
}

/** The fixed codes of the display-material business, in the order of their pickers. */
const TABLES = {
  MaterialAttribute: [
    { value: 'MaterialAttribute_A', label: '包装' },
    { value: 'MaterialAttribute_B', label: '周转' },
    { value: 'MaterialAttribute_C', label: '资产' },
    { value: 'MaterialAttribute_D', label: '礼品' },
  ],
  /** What a material is redeemed in. */
  ConvertType: [
    { value: 'ConvertType_A', label: '全部' },
    { value: 'ConvertType_B', label: '商品' },
    { value: 'ConvertType_C', label: '现金' },
  ],
  StatusType: [
    { value: 'DRAFT', label: '待审核' },
    { value: 'REVIEW', label: '已审核' },
    { value: 'RED', label: '已红冲' },
    { value: 'CANCEL', label: '已作废' },
  ],
  /** The server's own pairing: UN_SETTLED is what has been paid off. */
  billStatus: [
    { value: '', label: '全部' },
    { value: 'UN_SETTLED', label: '已兑付' },
    { value: 'TREAT_STILL', label: '部分兑付' },
    { value: 'SETTLED', label: '未兑付' },
    { value: 'TAG_PART_PAY', label: '已终止/部分兑付' },
    { value: 'TAG_UN_PAY', label: '已终止/未兑付' },
  ],
} satisfies Record<string, Option[]>

/** The rows, labels and codes of one table; what isn't in it gives an empty answer and a line in the log. */
export class SelectOptions {
  private rows: Option[]

  constructor(table: keyof typeof TABLES) {
    this.rows = TABLES[table]
  }

  getOptions(withoutValues: string[] = []) {
    return this.rows.filter(({ value }) => !withoutValues.includes(value))
  }
  getLabel(value: string) {
    return this.rows[this.find('value', value)]?.label ?? ''
  }
  getValue(label: string) {
    return this.rows[this.find('label', label)]?.value ?? ''
  }
  getOptionsItem(value: string): Partial<Option & { index: number }> {
    const index = this.find('value', value)
    return index < 0 ? {} : { ...this.rows[index], index }
  }
  getIndex(value: string) {
    return this.find('value', value)
  }
  /** Replaces the rows for everyone who uses this table. */
  setOptions(rows: Option[]) {
    this.rows.splice(0, Infinity, ...rows)
  }

  private find(field: keyof Option, text: string) {
    const index = this.rows.findIndex((row) => row[field] === text)
    if (index < 0) console.log('没有此项数据')
    return index
  }
}
