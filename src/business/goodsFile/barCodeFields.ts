import IconScan from '~icons/tabler/scan'
import type { RecordField } from '@/components/recordField'
import { scanCode } from '@/use/scan'

/** Bar codes of any kind, as they are read. */
export async function scanInto(take: (code: string) => void) {
  const code = await scanCode({ formats: ['linear_codes'] })
  if (code) take(code)
}

interface Units {
  invUnitName?: string
  salUnitName?: string
  midUnitName?: string
}

/** A bar code for each named unit of a goods, in the fields named here: smallest, large, middle. */
export const barCodeFields = <K extends string>(
  { invUnitName, salUnitName, midUnitName }: Units,
  [smallest, large, middle]: readonly [K, K, K],
  take: (name: K, code: string) => void,
): RecordField<K>[] =>
  (
    [
      [smallest, '小单位', invUnitName],
      [large, '大单位', salUnitName],
      [middle, '中单位', midUnitName],
    ] as const
  )
    .filter(([, , unit]) => unit)
    .map(([name, label, unit]) => ({
      name,
      label: `${label}(${unit})`,
      kind: 'digits',
      limit: 13,
      placeholder: `请输入${label}条码`,
      button: { text: `扫描${label}条码`, icon: IconScan, run: () => scanInto((code) => take(name, code)) },
    }))
