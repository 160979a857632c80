/*
 * Describes the customer form as a list of data: for each field its label, how it is typed or
 * chosen, what is cleaned from it and which properties a choice fills. `fieldsFor` reads the
 * rights and powers of the user when it is called, so the list has to be built again once these
 * change. What a field does beyond its own text, such as renewing the help code or locating the
 * address, is handed in with the form.
 */
import IconMap from '~icons/tabler/map-pin'
import { PRICE_PLANS, SETTLEMENT_CUSTOMERS } from '@/api/customerFile'
import { SOURCES } from '@/api/filterSources'
import type { CustomerForm } from '@/business/customerFile/form'
import NewType from '@/business/customerFile/NewType.vue'
import type { RecordField } from '@/components/recordField'
import { YES_NO, type Choice } from '@/domain/choice'
import type { ChooserSheet } from '@/domain/filterCriteria'
import { openOverlay } from '@/runtime/overlay'
import { chooseInSheet } from '@/use/chooseInSheet'
import { pickBranch } from '@/use/pickBranch'
import { askRemark } from '@/use/remark'
import type { NewerForm } from './form'

/**
 * Works in two steps: the sheet is fixed when the list of fields is built, and the present choices
 * come in when the user opens it. They are copied, as the sheet wants an array of its own and
 * `list` is read-only.
 */
const fromSheet = (sheet: ChooserSheet) => (list: readonly Choice[]) =>
  chooseInSheet({ ...sheet, selectDataList: [...list] })
const addition = { text: '添加类别', run: () => openOverlay(NewType, {}) }

/**
 * Digits stay as well, in either case of letters: "A-1 b" becomes "A1b".
 */
const lettersOnly = (text: string) => text.replace(/[^a-z\d]/gi, '')

/**
 * Tying names to `keyof CustomerForm` lets the type check catch a field that the customer doesn't
 * have.
 */
type Field = RecordField<keyof CustomerForm>

/** The fields of the form, as far as the user may see and change them. */
export function fieldsFor({ power, renaming, ...form }: NewerForm): Field[] {
  // Holds what may be changed of the name and the place. Without the right to the place, the
  // address loses its button for locating too.
  const may = form.may.value
  // Built apart because it joins the list only for users with `isSettlementCustomer`; a second
  // power, `isUpdateSettlementCustomer`, decides whether they may change it.
  const settlement: Field = {
    name: 'settlementCustomerId',
    label: '结算单位',
    placeholder: '请选择',
    choose: fromSheet({ title: '结算单位', pageParams: 'current', ...SETTLEMENT_CUSTOMERS }),
    into: [['settlementCustomerId', 'settlementCustomerName']],
    isKept: true,
    locked: power.isUpdateSettlementCustomer === 'Y' ? undefined : '',
  }
  return [
    {
      name: 'image',
      label: '客户图片',
      kind: {
        photos: [
          ['image', '门头照'],
          ['licence', '营业执照'],
        ],
        isStored: true,
      },
    },
    {
      name: 'customerName',
      label: '客户名称',
      isRequired: true,
      placeholder: '请输入',
      clean: form.allowedInName,
      changed: form.helpCode.renew,
      locked: may.name ? undefined : '',
      unlock: renaming.hasBalance.value ? renaming.ask : undefined,
    },
    { name: 'helpCode', label: '助记码', placeholder: '请输入', clean: lettersOnly },
    {
      name: 'classifyID',
      label: '客户类别',
      isRequired: true,
      isKept: true,
      placeholder: '请选择',
      choose: fromSheet({
        title: '客户类别',
        ...SOURCES.customerTypes,
        isNextPage: true,
        ...(form.rights.value.includes('17') && { addition }),
      }),
      into: [['classifyID', 'classifyName']],
    },
    {
      name: 'domainID',
      label: '所属片区',
      isRequired: true,
      isKept: true,
      placeholder: '请选择',
      choose: pickBranch('/pages/functions/customerProfile/selectDomainTreeList'),
      into: [
        ['domainID', 'domainDesc'],
        ['smallDomainID', 'smallDomainDesc'],
      ],
      between: '/',
    },
    {
      name: 'itemcodePriceID',
      label: '建档价',
      isRequired: true,
      isKept: true,
      placeholder: '请选择',
      choose: fromSheet({ title: '价格方案', ...PRICE_PLANS }),
      into: [['itemcodePriceID', 'itemcodePriceName']],
    },
    {
      name: 'address',
      label: '地址',
      isRequired: true,
      kind: 'lines',
      // The field shows several lines, but the address is kept as one: a pasted line break is
      // dropped, and the text around it joined without a space.
      clean: (text) => text.replaceAll('\n', ''),
      limit: 200,
      locked: may.place ? undefined : '',
      button: may.place ? { text: '定位', icon: IconMap, run: form.locate } : undefined,
    },
    ...(power.isSettlementCustomer === 'Y' ? [settlement] : []),
    { name: 'customerCode', label: '客户编码', placeholder: '请输入', clean: lettersOnly },
    { name: 'boss', label: '老板名称', placeholder: '请输入' },
    { name: 'phoneNumber', label: '联系电话', kind: 'phone', placeholder: '请输入' },
    {
      name: 'numberVisit',
      label: '拜访频率(几天一次)',
      kind: 'digits',
      limit: 4,
      unit: '天',
      placeholder: '请输入',
    },
    {
      name: 'checkArrearDate',
      label: '清账日期(每月几号)',
      kind: 'digits',
      limit: 2,
      unit: '号',
      placeholder: '请输入',
    },
    { name: 'isSecondBatch', label: '是否二批', kind: YES_NO },
    {
      name: 'isMonthCheck',
      label: '是否月结',
      kind: YES_NO,
      locked: power.isModifyMonthCheck === 'Y' ? undefined : '',
    },
    {
      name: 'remark',
      label: '备注',
      placeholder: '备注',
      isKept: true,
      into: [['remark']],
      // The remark is typed on a page of its own and wrapped as a single choice to fit the other
      // fields that choose. Only `undefined` means that nothing was answered, so a remark that was
      // emptied still counts as an answer.
      async choose([remark]) {
        const text = await askRemark(remark?.text, { limit: 200 })
        return text === undefined ? undefined : [{ value: 0, text }]
      },
    },
  ]
}
