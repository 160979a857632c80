/*
 * Describes the inputs of the goods form as two computed lists, one for the goods itself and one
 * for its units, conversions and bar codes. Both are built from the form state that is handed in;
 * what a button or a sheet picks goes back through `change`, which replaces the value of `goods`.
 * Because the lists read `goods.value`, a new unit name changes at once which rows exist and how
 * they are labelled. Unit names carry `unitLeft` and conversions carry `prices.convert` as their
 * `left`, which bring the dependent values and prices into line.
 */
import { computed } from 'vue'
import IconInfo from '~icons/tabler/info-circle'
import IconList from '~icons/tabler/list'
import { barCodeField } from '@/business/goodsFile/barCodeFields'
import type { RecordField } from '@/components/recordField'
import type { Choice } from '@/domain/choice'
import { cutNumber } from '@/domain/unitPrices'
import { toast } from '@/platform/feedback'
import { readPower } from '@/store/session'
import { chooseInSheet } from '@/use/chooseInSheet'
import { pickBranch } from '@/use/pickBranch'
import type { GoodsForm, GoodsFormState } from './form'

type Field = RecordField<keyof GoodsForm>

const ERP = '/erpnew/account/c/wkxgl31jfc/'
/**
 * Makes a cleaner for whole numbers: `digits(4)` hands the text to `cutNumber` with a length of 4
 * and no decimals.
 */
const digits = (length: number) => (text: string) => cutNumber(text, length, 0)

const chooseBrand = (list: readonly Choice[]) =>
  chooseInSheet({
    title: '品牌',
    url: `${ERP}common/selectBrandComboList.html`,
    isNextPage: true,
    selectDataList: [...list],
  })

export function useFields({ goods, change, unitLeft, prices, isEdit, stored }: GoodsFormState) {
  // Read once for each form. The kind of input and its cleaner both hang on it and must agree: 4
  // decimals for a conversion, or whole numbers.
  const hasParts = readPower().isDoubleConversion === 'Y'
  const conversionKind: Field['kind'] = hasParts ? 'number' : 'digits'
  const conversion = (text: string) => cutNumber(text, 6, hasParts ? 4 : 0)

  // A sheet that closes without an answer counts as an empty list, so `unit` is undefined and the
  // form stays as it was.
  async function chooseOf(title: string, name: 'weightUnitCode' | 'validName', units: string[]) {
    const [unit] =
      (await chooseInSheet({ title, tableData: units.map((text) => ({ value: text, text })) })) ?? []
    if (unit) change({ [name]: unit.text })
  }
  const unit = (
    name: 'invUnitName' | 'salUnitName' | 'midUnitName',
    label: string,
    unitType: string,
  ): Field => ({
    name,
    label,
    isRequired: unitType === 'I',
    placeholder: '请输入',
    limit: 6,
    left: unitLeft,
    button: {
      text: `选择${label}`,
      icon: IconList,
      async run() {
        // Read when the button is pressed, so the sheet starts from the name that stands in the
        // form at that moment.
        const text = goods.value[name]
        const [row] =
          (await chooseInSheet({
            title: label,
            url: `${ERP}itemType/defaultUnit`,
            queryForm: { unitType },
            selectDataList: text ? [{ value: text, text }] : [],
          })) ?? []
        if (!row) return
        // The pick is stored first because `unitLeft` reads the names from `goods.value`: the
        // other way round, a large unit picked into an empty field would still count as missing.
        change({ [name]: row.text })
        unitLeft()
      },
    },
  })
  const barCode = (name: 'invBarCode' | 'salBarCode' | 'midBarCode', unitLabel: string): Field =>
    barCodeField(name, unitLabel, (code) => change({ [name]: code }))

  const facts = computed((): Field[] => [
    { name: 'pictures', label: '商品图片', kind: 'photos', limit: 3 },
    { name: 'itemName', label: '商品名称', isRequired: true, limit: 60, placeholder: '请输入' },
    { name: 'itemSpec', label: '商品规格', isRequired: true, limit: 60, placeholder: '请输入' },
    {
      name: 'itemCode',
      label: '商品编码',
      limit: 60,
      placeholder: '请输入',
      // Takes out the characters from U+4E00 to U+9FA5 and leaves the others: `箱A12` becomes
      // `A12`.
      clean: (text) => text.replace(/[\u4e00-\u9fa5]/g, ''),
    },
    {
      name: 'itemBrandID',
      label: '品牌',
      isRequired: true,
      isKept: true,
      placeholder: '请选择',
      choose: chooseBrand,
      into: [['itemBrandID', 'itemBrandName']],
    },
    {
      name: 'brandID',
      label: '类别',
      isRequired: true,
      isKept: true,
      placeholder: '请选择',
      choose: pickBranch('/pages/functions/goodsProfile/goodsTypeTreeList'),
      into: [
        ['brandID', 'brandName'],
        ['itemTypeID', 'itemTypeName'],
      ],
      between: '/',
    },
    {
      name: 'itemWeight',
      label: '重量',
      kind: 'number',
      placeholder: '请输入',
      clean: (text) => cutNumber(text, 8, 3),
      button: {
        text: goods.value.weightUnitCode || 'KG',
        run: () => chooseOf('重量', 'weightUnitCode', ['KG', '吨']),
      },
    },
    {
      name: 'validDays',
      label: '保质期',
      kind: 'digits',
      placeholder: '请输入',
      clean: digits(4),
      button: {
        text: goods.value.validName || '天',
        // The 天 on the button is a fallback for display: an empty `validName` stays empty in the
        // form until a unit is picked.
        run: () => chooseOf('保质期', 'validName', ['天', '月', '年']),
      },
    },
    {
      name: 'label',
      label: '标签',
      kind: {
        several: [
          { value: 'N', text: '新品上市' },
          { value: 'Z', text: '重点推荐' },
        ],
      },
    },
    {
      name: 'visitAlert',
      label: '临期预警天数',
      kind: 'digits',
      placeholder: '请输入',
      clean: digits(4),
      unit: '天',
      button: { text: '说明', icon: IconInfo, run: () => toast('离到期时间剩余天数') },
    },
    {
      name: 'safetyPeriod',
      label: '安全库存周期',
      kind: 'digits',
      placeholder: '请输入',
      clean: digits(4),
      unit: '天',
      button: {
        text: '说明',
        icon: IconInfo,
        run: () => toast('根据近90天日均销售量与安全库存天数进行安全库存预警'),
      },
    },
  ])

  // A conversion needs both a large and a small name. With 箱 and 瓶 alone there are three name
  // fields, `1箱=` counted in 瓶, and two bar codes; naming 提 as the middle unit adds `1提=` and a
  // third bar code. On an edit the large conversion is given `locked`, the middle one only if the
  // stored goods had a middle unit, so that one added now can still get its number.
  const units = computed((): Field[] => {
    const { salUnitName, midUnitName, invUnitName } = goods.value
    const isConverted = !!salUnitName && !!invUnitName
    return [
      unit('invUnitName', '小单位', 'I'),
      unit('salUnitName', '大单位', 'S'),
      ...(isConverted ? [unit('midUnitName', '中单位', 'M')] : []),
      ...(isConverted
        ? [
            {
              name: 'conversion' as const,
              label: `转换比 大单位 1${salUnitName}=`,
              kind: conversionKind,
              placeholder: '请输入',
              clean: conversion,
              unit: invUnitName,
              left: prices.convert,
              locked: isEdit ? '' : undefined,
            },
          ]
        : []),
      ...(isConverted && midUnitName
        ? [
            {
              name: 'midConversion' as const,
              label: `转换比 中单位 1${midUnitName}=`,
              kind: conversionKind,
              placeholder: '请输入',
              clean: conversion,
              unit: invUnitName,
              left: prices.convert,
              locked: stored.value.midUnitName ? '' : undefined,
            },
          ]
        : []),
      barCode('invBarCode', '小单位'),
      barCode('salBarCode', '大单位'),
      ...(midUnitName ? [barCode('midBarCode', '中单位')] : []),
    ]
  })
  return { facts, units }
}
