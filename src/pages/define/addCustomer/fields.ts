/*
 * Builds the list of field descriptions from which a customer form is drawn. The list is computed
 * from the form's state, the user's rights, the address field and the price plans, so labels,
 * locks and choosers follow whenever one of these changes. Choosers return what was picked, and
 * `into` names the form fields that take each choice's id and text.
 */
import { computed, ref } from 'vue'
import type { CustomerForm, useCustomerForm } from '@/business/customerFile/form'
import type { RecordField } from '@/components/recordField'
import { YES_NO, type Choice } from '@/domain/choice'
import { readUser } from '@/store/session'
import type { useAddressField } from '@/use/addressField'
import { pick, pickOne } from '@/use/picker'

type Field = RecordField<keyof CustomerForm>

/**
 * Where the price plans come from; the price field reads `value` again whenever the list is
 * computed.
 */
interface Plans {
  /** Undefined while they aren't read. */
  value?: readonly Choice[]
  reload(): Promise<unknown>
}

/**
 * Drops signs and decimal points too: '3.5' becomes '35'.
 */
const digitsOnly = (text: string) => text.replace(/\D/g, '')

/** The fields of the older form, as far as the user may see and change them. */
export function useFields(
  { customer, may, power, renaming, helpCode }: ReturnType<typeof useCustomerForm>,
  address: ReturnType<typeof useAddressField>,
  plans: Plans,
) {
  // Read once when the fields are set up, not each time the list is computed.
  const hasMall = readUser()?.isMall === 'Y'
  /** The amount belongs to the supplier that was just chosen. */
  const isAmountOpen = ref(false)
  // A cancelled choice leaves the lock as it was. Nothing closes the amount again once a supplier
  // has been chosen.
  async function chooseCompetitor(list: readonly Choice[]) {
    const chosen = await pickOne('unitName')(list)
    if (chosen) isAmountOpen.value = true
    return chosen
  }
  // The amount is open after a supplier was chosen here. A supplier that came with the customer
  // leaves it locked without a hint, and with no supplier the hint asks for one. An empty text
  // locks as well, so test for undefined and not for falsiness.
  const competition = (competitorUnit?: string): Field[] => [
    { name: 'competitorUnit', label: '竞品单位', choose: chooseCompetitor, into: [['competitorUnit']] },
    {
      name: 'amountByMonth',
      label: '月用量',
      kind: 'number',
      unit: competitorUnit,
      locked: isAmountOpen.value ? undefined : competitorUnit ? '' : '请先选择竞品单位',
    },
  ]

  // Where two objects are spread into one field, the later one wins: without the right to change
  // the place, the lock and the missing button override what the address field gives.
  return computed((): Field[] => [
    {
      name: 'image',
      label: '客户图片',
      kind: {
        photos: [
          ['image', '门头照'],
          ['licence', '营业执照'],
        ],
      },
    },
    {
      name: 'customerName',
      label: '客户名称',
      isRequired: true,
      changed: helpCode.renew,
      locked: may.value.name ? undefined : '',
      unlock: renaming.hasBalance.value ? renaming.ask : undefined,
    },
    { name: 'helpCode', label: '助记码', isBusy: helpCode.isBusy.value },
    {
      name: 'classifyID',
      label: '客户类别',
      isRequired: true,
      choose: pickOne('customerType', { from: 'define', isShowAdd: 1 }),
      into: [['classifyID', 'classifyName']],
    },
    {
      name: 'domainID',
      label: '所属片区',
      isRequired: true,
      placeholder: '请选择片区',
      // An empty list is left out altogether, so the picker gets a `list` only when something was
      // chosen before.
      choose: (list) => pick('domain', { query: { isShowAdd: 1 }, ...(list.length && { list }) }),
      into: [
        ['domainID', 'domainDesc'],
        ['smallDomainID', 'smallDomainDesc'],
      ],
      between: '/',
    },
    {
      name: 'itemcodePriceID',
      label: '适用价格',
      isRequired: true,
      placeholder: '请选择价格',
      // Until they are there, a tap asks for them again.
      ...(plans.value
        ? { kind: { sheet: plans.value } }
        : { into: [], choose: async () => void (await plans.reload()) }),
    },
    {
      name: 'address',
      label: '地址',
      ...address.pointed('请定位客户位置'),
      ...(!may.value.place && { locked: '', button: undefined }),
    },
    { name: 'customerCode', label: '客户编码', limit: 100 },
    { name: 'boss', label: '老板名称' },
    { name: 'phoneNumber', label: '联系电话', kind: 'phone', limit: 11 },
    ...(hasMall ? competition(customer.value.competitorUnit) : []),
    {
      name: 'numberVisit',
      label: '拜访频率(几天一次)',
      placeholder: '请输入拜访频率',
      clean: digitsOnly,
    },
    {
      name: 'checkArrearDate',
      label: '清账日期(号/每月)',
      placeholder: '请输入清账日期',
      clean: digitsOnly,
    },
    { name: 'isEnabled', label: '是否可用', kind: YES_NO },
    { name: 'isSecondBatch', label: '是否二批', kind: YES_NO },
    {
      name: 'isMonthCheck',
      label: '是否月结',
      kind: YES_NO,
      locked: power.isModifyMonthCheck === 'Y' ? undefined : '',
    },
    { name: 'remark', label: '备注', kind: 'lines', limit: 200 },
  ])
}
