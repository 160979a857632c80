import { quotedIds } from '@/domain/quotedIds'
import type { Choice } from '@/domain/choice'
import type { Chosen, PageField } from './FilterPage.vue'

/** The fields that filter pages of reports share, by name. */

export const period: PageField = { name: 'range', label: '日期' }

export const goods: PageField = { name: 'itemID', label: '商品名称', picker: 'item' }
export const goodsTypes: PageField = { name: 'brandID', label: '商品大类', picker: 'itemType' }
/** Of the big categories that are chosen, if there are some. */
export const goodsSubtypes: PageField = {
  name: 'itemTypeID',
  label: '商品小类',
  picker: 'itemSmallType',
  tell: ({ brandID = [] }: Chosen) =>
    brandID.length ? { parentItemTypeID: quotedIds((brandID as Choice[]).map(({ value }) => value)) } : {},
}

export const customers: PageField = { name: 'customerID', label: '客户名称', picker: 'customer' }
export const customerTypes: PageField = { name: 'classifyID', label: '客户类别', picker: 'customerType' }
export const customerLabels: PageField = { name: 'labelID', label: '客户标签', picker: 'label' }

export const staff = (name = 'salesmanID', label = '业务员'): PageField => ({
  name,
  label,
  picker: 'user',
  query: { title: label },
})
export const departments: PageField = {
  name: 'departmentID',
  label: '部门',
  picker: 'department',
  tell: () => ({ isSingle: false }),
}
/** Those of a promotion are told apart by it. */
export const saleTypes: PageField = {
  name: 'saleType',
  label: '销售形式',
  picker: 'saleType',
  query: { type: 1 },
}
