/*
 * Opens a customer file to be added, copied or edited, and adds to the shared customer form what
 * this page needs: locating the address, the characters a name may not have, the complaints and
 * the way out after saving. `submit` checks the customer, waits for the help code, readies the
 * file and saves it. Where the user ends up depends on who opened the form.
 */
import { customerFiles, fetchForbiddenCharacters } from '@/api/customerFile'
import { useCustomerForm, type CustomerForm } from '@/business/customerFile/form'
import { confirm } from '@/runtime/modal'
import { navigateTo } from '@/runtime/navigation'
import { usePage } from '@/runtime/page'
import { useAddressField } from '@/use/addressField'
import { useComplaints, type Complaint } from '@/use/complaint'
import { openFreshList } from '@/use/freshList'
import { useLoaded } from '@/use/loaded'
import { renewPages } from '@/use/renewal'
import { useRights } from '@/use/rights'
import { useSend } from '@/use/send'

const LIST = '/pages/functions/customerProfile/customerList'

/** What only the server fills in, and what the older form asks beside. */
type Unasked =
  | 'id'
  | 'newLocation'
  | 'openID'
  | 'openDate'
  | 'inviterName'
  | 'visitNum'
  | 'lastVisitDate'
  | 'entryDate'
  | 'competitorUnit'
  | 'amountByMonth'
/**
 * Apart from the names in `Unasked`, the type demands a value for each property, so one newly
 * added to `CustomerForm` has to be given here or left out on purpose.
 */
const EMPTY: Required<Omit<CustomerForm, Unasked>> = {
  image: '',
  licence: '',
  customerName: '',
  helpCode: '',
  classifyID: '',
  classifyName: '',
  itemcodePriceID: '',
  itemcodePriceName: '',
  domainID: '',
  domainDesc: '',
  smallDomainID: '',
  smallDomainDesc: '',
  address: '',
  longitude: '',
  latitude: '',
  settlementCustomerId: '',
  settlementCustomerName: '',
  customerCode: '',
  boss: '',
  phoneNumber: '',
  numberVisit: '',
  checkArrearDate: '',
  remark: '',
  imageArrayList: [],
  isEnabled: 'Y',
  isSecondBatch: 'N',
  isMonthCheck: 'N',
}

/**
 * Only the first gap is reported. Either level of the district will do.
 */
function complaintOf(customer: CustomerForm): Complaint<keyof CustomerForm> | undefined {
  if (!customer.customerName) return ['customerName', '请输入客户名称']
  if (!customer.classifyID) return ['classifyID', '请选择客户类别']
  if (!customer.domainID && !customer.smallDomainID) return ['domainID', '请选择片区']
  if (!customer.itemcodePriceID) return ['itemcodePriceID', '请选择建档价']
  if (!customer.address) return ['address', '请输入地址']
}

const mayReplaceAddress = () =>
  confirm({ title: '提示', text: '是否根据定位信息获取地址', closeOnOverlay: false })

export type NewerForm = ReturnType<typeof useNewerForm>

/** The form as it is opened from lists, bills and visits. */
export function useNewerForm() {
  const page = usePage()
  const { type, id, from } = page.query
  // Copying and editing need an id; without one, even `type=edit` opens a new customer.
  const mode = id && (type === 'copy' || type === 'edit') ? type : 'add'

  const form = useCustomerForm({
    files: customerFiles,
    empty: EMPTY,
    own: { settlementCustomerId: '', settlementCustomerName: '' },
    look: () => navigateTo(LIST),
    tell() {
      page.channel.emit('updateSign')
      // The list may lie under another page, whose place the form has taken.
      renewPages()
    },
  })
  const { customer } = form
  // Not waited for: the form is returned at once and the customer follows.
  void form.open(mode, id)

  const address = useAddressField(customer, 'address', mayReplaceAddress)
  const rights = useRights(7)
  const forbidden = useLoaded(fetchForbiddenCharacters, '')

  // Whoever opened the form from a bill or a visit goes on there.
  const isAnswer = from === (mode === 'edit' ? 'sign' : 'entry')
  const complain = useComplaints()
  const { isBusy, send } = useSend({
    success: '成功',
    pause: 1000,
    done: () => isAnswer && page.channel.emit('updateSign'),
    // With `from=sign` an edit closes the page and the opener goes on; the same edit with
    // `from=entry` ends in a fresh list.
    leave: () => (isAnswer ? page.close() : openFreshList(page, LIST)),
  })

  return {
    ...form,
    rights,
    // Spreading splits the name by whole characters, so one made of two code units isn't torn
    // apart.
    allowedInName: (name: string) => [...name].filter((letter) => !forbidden.value.includes(letter)).join(''),
    locate: address.locate,
    isBusy,
    submit() {
      const complaint = complaintOf(customer.value)
      if (complaint) return complain(complaint)
      return send(async () => {
        // Comes before `customer.value` is read, so that a help code still on its way isn't
        // missed.
        await form.helpCode.ready()
        const { image, licence, newLocation = 'N' } = customer.value
        // Both are stored as they are taken.
        const file = await form.toSave(String(image), String(licence))
        // A copy and an edit say whether the location is new, with "N" when the customer doesn't
        // tell.
        return form.save(mode === 'add' ? file : { ...file, newLocation })
      })
    },
  }
}
