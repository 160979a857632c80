const NAMES =
  '闽南饮料有限公司 山泉里水业厦门办事处 泉州乐脆食品有限公司 漳州老街坊食品厂 福建牧云乳业销售有限公司 洁云朵日化华东分公司'
const CONTACTS = '郑永福 李秀珠 洪志明 陈阿海 王雅琴 周立新'.split(' ')

export interface Supplier {
  supplierID: string
  supplierName: string
  helpCode: string
  boss: string
  phoneNumber: string
  address: string
  remark: string
  isEnabled: string
}

export const createSuppliers = (): Supplier[] =>
  NAMES.split(' ').map((supplierName, index) => ({
    supplierID: String(601 + index),
    supplierName,
    helpCode: helpCodeOf(supplierName),
    boss: CONTACTS[index]!,
    phoneNumber: `0592-55${String(10203 + index * 417)}`,
    address: `厦门市同安区工业集中区${index * 7 + 3}号`,
    remark: index ? '' : '每周二、周五送货，订单须提前一天',
    // One of them has gone out of business.
    isEnabled: index === 3 ? 'N' : 'Y',
  }))

/** A letter for each character, as the keyboard would find it. The letters here are made up, but always the same. */
export const helpCodeOf = (name: string) =>
  [...name]
    .filter((character) => /[\p{L}\p{N}]/u.test(character))
    .map((character) =>
      /\w/.test(character) ? character : String.fromCharCode(65 + (character.codePointAt(0)! % 26)),
    )
    .join('')
    .toUpperCase()
