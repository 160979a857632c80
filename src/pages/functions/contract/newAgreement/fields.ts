/*
 * Lists the rows of the agreement form, with their labels, limits and the cleaning of what is
 * typed. The composable prepares the shared parts once and returns a function that reads the form
 * at each call. It must therefore be called again when the form changes: the way of payment
 * decides which rows follow it, and a template adds a row for its name.
 */
import { listDisplayForms } from '@/api/agreements'
import { paysGoods } from '@/business/agreement/terms'
import type { RecordField } from '@/components/recordField'
import { useChoices } from '@/use/choices'
import type { useAgreementForm } from './form'
import { cleanAmount, type AgreementForm } from './terms'

/**
 * Ties each row's name to a key of the form, so a misspelt one doesn't compile.
 */
type Field = RecordField<keyof AgreementForm & string>

/**
 * Everything but 0 to 9 goes, the decimal point too: '12.5' becomes '125'.
 */
const digits = (text: string) => text.replace(/\D/g, '')

/** The rows of the form. Those of its payment depend on what it pays. */
export function useAgreementFields({ form, renewEnd }: ReturnType<typeof useAgreementForm>) {
  // Made outside the returned function, so every call of it shares the same choices.
  const forms = useChoices('陈列形式', listDisplayForms)
  const period: Field = { name: 'cashPeriod', label: '兑付周期', kind: 'digits', clean: digits, unit: '期' }
  // These rows show only when the agreement pays money; one that pays goods has the content row in
  // their place.
  const money: Field[] = [
    { ...period, isRequired: true },
    {
      name: 'cashMoney',
      label: '每期兑付',
      kind: 'number',
      clean: cleanAmount,
      unit: '元',
      isRequired: true,
    },
    { name: 'startCashTime', label: '兑付时间', kind: 'day', placeholder: '开始日期', isKept: true },
  ]
  const content: Field = { name: 'detailList', label: '兑付内容', kind: 'drawn' }
  // When money is paid, the content row waits until period, amount and start date are all filled
  // in: 12 periods of 100 without a date don't show it yet.
  const hasContent = ({ cashPeriod, cashMoney, startCashTime }: AgreementForm) =>
    !!cashPeriod && !!cashMoney && !!startCashTime

  return (): Field[] => [
    { name: 'headline', label: '标题', isRequired: true },
    {
      name: 'typeID',
      label: '陈列形式',
      choose: forms.choose,
      into: [['typeID', 'typeName']],
      ...{ isKept: true, isRequired: true },
    },
    {
      name: 'agreementDateSum',
      label: '协议周期',
      kind: 'digits',
      ...{ clean: digits, left: renewEnd, limit: 4, unit: '期', isRequired: true },
    },
    { name: 'startAgreementTime', label: '协议时间', kind: 'drawn' },
    {
      name: 'cashWay',
      label: '兑付方式',
      kind: [
        { value: '0', text: '兑钱' },
        { value: '1', text: '兑货' },
      ],
    },
    ...(paysGoods(form.value) ? [content] : [...money, ...(hasContent(form.value) ? [content] : [])]),
    { name: 'display', label: '陈列内容', kind: 'lines', limit: 500 },
    {
      name: 'huiFangInterval',
      label: '回访要求',
      kind: 'digits',
      clean: digits,
      limit: 4,
      unit: '天回访一次',
    },
    {
      name: 'huiFangIsMust',
      label: '回访照片',
      kind: [
        { value: '1', text: '必须' },
        { value: '0', text: '不必须' },
      ],
    },
    { name: 'remark', label: '备注', kind: 'lines', limit: 500, placeholder: '备注' },
    { name: 'photos', label: '附件拍照', kind: 'photos', limit: 3 },
    { name: 'isTemplate', label: '保存为模板', kind: 'drawn' },
    ...(form.value.isTemplate
      ? [{ name: 'templateName', label: '模板名称', placeholder: '请输入标题' } as const]
      : []),
  ]
}
