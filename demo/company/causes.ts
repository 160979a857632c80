const FROM_CUSTOMERS = '临期 过期 包装破损 胀包漏气 变质 滞销 错送 多送 口味不符 厂家召回'.split(' ')
const TO_SUPPLIERS = '临期 破损 滞销 错发 多发 质量问题'.split(' ')
const ALL = [...new Set([...FROM_CUSTOMERS, ...TO_SUPPLIERS])]

/** Bills keep a cause in its words. */
export const causeIDOf = (text = '') => (ALL.includes(text) ? String(ALL.indexOf(text) + 1) : '')

const choices = (texts: readonly string[]) =>
  texts.map((text) => {
    const id = causeIDOf(text)
    return { value: id, text, causeID: id, causeDesc: text }
  })

/** Why goods come back from a customer, and why they go back to a supplier. */
export const RETURN_CAUSES = choices(FROM_CUSTOMERS)
export const PURCHASE_RETURN_CAUSES = choices(TO_SUPPLIERS)
