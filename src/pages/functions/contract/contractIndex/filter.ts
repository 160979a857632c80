/*
 * Describes the fields that narrow the list of agreements and holds the values last confirmed. A
 * page edits a draft and sets inForce, which fills asked.
 */
import { computed, shallowRef } from 'vue'
import { listDisplayForms } from '@/api/agreements'
import type { RecordField } from '@/components/recordField'
import { useLoaded } from '@/use/loaded'

const NOTHING = { agreementNumber: '', checkStateS: '', typeID: '', remark: '' }
type Filter = typeof NOTHING

/**
 * A choice may cover two states, joined by a comma.
 */
const STATES = [
  { value: '', text: '全部' },
  { value: '0', text: '待审核' },
  { value: '1,6', text: '已审核' },
  { value: '3,4', text: '已完成' },
  { value: '2,5', text: '作废' },
]

/** What the agreements are narrowed by. Nothing of it is asked for before it was confirmed once. */
export function useAgreementFilter() {
  // Undefined means not confirmed yet, which differs from confirmed with everything empty; inForce
  // hides that difference by giving the empty filter for both.
  const asked = shallowRef<Filter>()
  const forms = useLoaded(listDisplayForms, [])
  const fields = computed((): RecordField<keyof Filter>[] => [
    { name: 'agreementNumber', label: '单号' },
    { name: 'checkStateS', label: '审核状态', kind: STATES },
    {
      name: 'typeID',
      label: '费用类型',
      kind: { sheet: forms.value, load: async () => ((await forms.reload()) ? forms.value : []) },
    },
    { name: 'remark', label: '备注' },
  ])
  return {
    asked,
    fields,
    empty: () => NOTHING,
    inForce: computed({ get: () => asked.value ?? NOTHING, set: (next) => (asked.value = next) }),
  }
}
