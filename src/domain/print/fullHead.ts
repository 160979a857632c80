import type { Fields } from './fields'
import type { Receipt } from './receipt'

/** Their sums come in the first line. */
const SUMMED_IN_LINES = ['DBD', 'XSD', 'XSY', 'HHD', 'HDD', 'XST', 'XTY', 'CHD', 'CHDD', 'DHD']

/** The bill's head with all that layouts look for in it, though the server has it elsewhere. */
export function fullHead({ billType, head, lines, settings }: Receipt): Fields {
  const { billQtySumFormat, itemWeightSumFormat, itemWeightAveragePrice } = lines[0] ?? {}
  return {
    ...head,
    publicEnterpriseName: settings.enterpriseName,
    publicRemark: settings.remark,
    ...(SUMMED_IN_LINES.includes(billType) && {
      billQtySumFormat,
      itemWeightSumFormat,
      itemWeightAveragePrice,
    }),
  }
}
