import { readStored } from '@/platform/storage'
import { writeDraft } from '@/store/drafts'

/** The shop whose agreements are looked at. */
export interface AgreementCustomer {
  customerID?: string | number
  customerName?: string
}
const KEY = 'contractInfo'

export const readAgreementCustomer = () => readStored<AgreementCustomer>(KEY) ?? {}
/** For the list of agreements, which is opened next. */
export const noteAgreementCustomer = (customer: AgreementCustomer) =>
  writeDraft(KEY, customer, 'untilNextUser')
