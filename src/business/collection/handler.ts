import type { RecordField } from '@/components/RecordForm.vue'
import { readUser, readUserType } from '@/store/session'
import { pickOne } from '@/use/picker'

/** Who has taken the money. A salesman with a vehicle is it himself, and isn't asked. */
export interface Handler {
  salesmanID: string
  salesmanName: string
}

export const isOwnHandler = () => readUserType() === '004'

export function usualHandler(): Handler {
  const { id = '', userName = '' } = (isOwnHandler() && readUser()) || {}
  return { salesmanID: id, salesmanName: userName }
}

export const handlerField: RecordField<keyof Handler> = {
  name: 'salesmanID',
  label: '经手人',
  isRequired: true,
  isKept: true,
  choose: pickOne('user', { title: '选择经手人', type: 2 }),
  into: [['salesmanID', 'salesmanName']],
}
