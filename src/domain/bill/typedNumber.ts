export const QTY_DECIMALS = 2
export const PRICE_DECIMALS = 4
const WHOLE_DIGITS = 6

/**
 * What remains of a typed number: six digits before the point, some after it; further ones are cut, not rounded.
 * A point that was just typed stays, so that typing can go on.
 */
export function checkSpecificKey(text: string | number, decimals: number): string {
  const [whole = '', ...rest] = String(text).split('.')
  const digits = String(parseInt(whole.slice(0, WHOLE_DIGITS), 10) || 0)
  return rest.length ? `${digits}.${rest.join('').slice(0, decimals)}` : digits
}

/** Chinese keyboards have full-width digits, and a full stop in place of the point. */
export const plainDigits = (text: string) =>
  text.replace(/[！-～]/g, (wide) => wide.normalize('NFKC')).replaceAll('。', '.')

/** The number that a typed text begins with, in the characters that may be typed: "-1." becomes one. */
export const numberIn = (text: string) => /^-?\d*\.?\d*/.exec(plainDigits(text).replace(/[^-\d.]/g, ''))![0]

/** Of a whole number only the digits are typed. */
export const digitsIn = (text: string) => text.replace(/\..*/, '').replace(/\D/g, '')

/** The same for money, which keeps all its digits and its sign. */
export const cutAmount = (text: string, decimals: number): string =>
  text.replace(/^(-?)0+(?=\d)/, '$1').replace(new RegExp(`(\\.\\d{${decimals}}).*`), '$1')

export type Key = number | '.' | 'delete'

/** The text after one more key of the quantity keyboard. */
export function pressKey(text: string, key: Key, decimals: number): string {
  if (key === 'delete') return checkSpecificKey(text.slice(0, -1), decimals)
  if (key === '.') return text.includes('.') ? text : `${text || 0}.`
  return checkSpecificKey(text + key, decimals)
}
