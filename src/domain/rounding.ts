/**
 * The rounding of the whole business: halves go up, and what is 0.495 or more of the last digit counts as a half.
 * Only numbers are rounded: anything else, a numeric text too, gives 0.
 */
export function toFixedRe(value: number | null | undefined, decimals = 2): number {
  if (typeof value !== 'number' || !Number.isFinite(value)) return 0
  const factor = 10 ** decimals
  // Two decimals first: 1.005 × 100 is 100.49999999999999. The last 0 turns -0 into 0.
  return Math.round(Number((value * factor).toFixed(2))) / factor || 0
}

/** The same rounding as a text; `pad` fills it with zeros. What is not finite comes back as it is. */
export function toFixedRoundUp(value: number, decimals = 0, pad = false): string | number {
  if (!Number.isFinite(value)) {
    console.error(`Uncaught TypeError: ${value} is not a number`)
    return value
  }
  const rounded = toFixedRe(value, decimals)
  return pad ? rounded.toFixed(decimals) : String(rounded)
}
