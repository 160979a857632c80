type TextNode = { type: 'text'; text: string }
type CommaNode = { name: 'span'; attrs: { class: string }; children: [TextNode] }
export type MoneyNode = TextNode | CommaNode

const textNode = (text: string): TextNode => ({ type: 'text', text })

/** An amount with a comma before every three digits; the commas are elements, so that a page can colour them. */
export function moneyFormat(
  value: number | string | null | undefined,
  commaClass = '',
  prefix = '',
): MoneyNode[] {
  // Less than a millionth is the noise of a sum; what is no number counts as nothing.
  const amount = Math.abs(Number(value)) >= 1e-6 ? Number(value) : 0
  const [integer = '', fraction] = String(Math.abs(amount)).split('.')
  const comma: CommaNode = { name: 'span', attrs: { class: commaClass }, children: [textNode(',')] }

  const nodes: MoneyNode[] = prefix ? [textNode(prefix)] : []
  if (amount < 0) nodes.push(textNode('-'))
  for (const [at, digit] of [...integer].entries()) {
    if (at > 0 && (integer.length - at) % 3 === 0) nodes.push(comma)
    nodes.push(textNode(digit))
  }
  if (fraction) nodes.push(textNode(`.${fraction}`))
  return nodes
}

/** The same as plain text. */
export const moneyText = (value: number | string | null | undefined, prefix?: string) =>
  moneyFormat(value, '', prefix)
    .map((node) => ('name' in node ? node.children[0].text : node.text))
    .join('')

const DIGITS = '零壹贰叁肆伍陆柒捌玖'
const UNITS = '仟佰拾亿仟佰拾万仟佰拾元角分'

/** An amount in capital numerals, as on a receipt. What follows the second decimal is cut off, not rounded. */
export function numberToChinese(amount: number | string | null | undefined): string {
  if (amount === undefined || amount === null) return ''
  const size = Math.abs(Number(amount))
  if (!(size >= 0.01)) return '零元整'
  // There is no unit beyond thousands of 亿.
  if (size >= 1e12) return ''

  const [integer = '', fraction = ''] = String(size).split('.')
  const digits = integer + `${fraction}00`.slice(0, 2)
  const units = UNITS.slice(-digits.length)
  const text = [...digits]
    .map((digit, at) => DIGITS[Number(digit)]! + units[at])
    .join('')
    .replace(/零[仟佰拾角]/g, '零')
    .replace(/零+/g, '零')
    .replace(/零([万亿元])/g, '$1')
    .replace('亿万', '亿')
    .replace(/^元零?|零分/g, '')
  return `${Number(amount) < 0 ? '负' : ''}${text}整`
}
