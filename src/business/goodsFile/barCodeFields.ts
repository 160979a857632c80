import IconScan from '~icons/tabler/scan'
import type { RecordField } from '@/components/recordField'
import { scanCode } from '@/use/scan'

/** Bar codes of any kind, as they are read. */
async function scanInto(take: (code: string) => void) {
  const code = await scanCode({ formats: ['linear_codes'] })
  if (code) take(code)
}

/** A bar code, of one of the units of a goods: typed, or scanned, and then as it was read. */
export const barCodeField = <K extends string>(
  name: K,
  unit: string,
  take: (code: string) => void,
): RecordField<K> => ({
  name,
  label: `${unit}条码`,
  kind: 'digits',
  limit: 30,
  placeholder: '请输入',
  button: { text: `扫描${unit}条码`, icon: IconScan, run: () => scanInto(take) },
})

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
      ...barCodeField(name, label, (code) => take(name, code)),
      ...{ label: `${label}(${unit})`, limit: 13, placeholder: `请输入${label}条码` },
    }))
