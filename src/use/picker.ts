import type { Choice } from '@/domain/choice'
import type { Query } from '@/runtime/navigation'
import { askPage } from './askPage'

/**
 * The chooser pages: route, the event that tells them what is chosen already, and the event that brings the
 * choice back. The same table serves who asks and who answers.
 */
export const pickers = {
  customer: ['pages/common/customerDetail', 'selectedCustomer', 'customerInfo'],
  user: ['pages/common/salesmanDetail', 'selectedSalesman', 'salesmanInfo'],
  label: ['pages/common/labelDetail', 'selectedLabel', 'labelInfo'],
  department: ['pages/common/departmentDetail', 'selectedDepartment', 'departmentInfo'],
  vehicle: ['pages/common/vehicleCustomerDetail', 'selectedSalesman', 'salesmanInfo'],
  line: ['pages/common/lineDetail', 'selectedLine', 'lineInfo'],
  customerLine: ['pages/common/selectLine', 'selectedline', 'lineInfo'],
  domain: ['pages/common/domainDetail', 'selectedDomain', 'domainInfo'],
  customerType: ['pages/common/customerTypeDetail', 'selectedCustomerType', 'customerTypeInfo'],
  item: ['pages/common/itemDetail', 'selectedItem', 'itemInfo'],
  itemType: ['pages/common/itemTypeDetail', 'selectedItemType', 'itemTypeInfo'],
  itemSmallType: ['pages/common/itemSmallTypeDetail', 'selectedItemSmallType', 'itemSmallTypeInfo'],
  financialBrand: ['pages/common/financialBrandDetail', 'selectedFinancialBrand', 'financialBrandInfo'],
  warehouse: ['pages/common/wareHouseDetail', 'selectedWareHouse', 'wareHouseInfo'],
  stockStatus: ['pages/common/inventoryStatus', 'selectedStatus', 'statusInfo'],
  saleType: ['pages/common/saleType', 'selectedSaleType', 'labelInfo'],
  customerNew: ['pages/functions/customerListNew', 'selectedCustomer', 'customerInfo'],
  warehouseNew: ['pages/functions/wareHouseListNew', 'selectedWareHouse', 'wareHouseInfo'],
  supplier: ['pages/common/supplierListDetail', 'selectedSupplier', 'supplierInfo'],
  orderMeeting: ['pages/functions/booking/placingMeeting', 'ordergoods', 'uploadPage'],
  competitorBrand: [
    'pages/intention/competitorBrandDetail',
    'selectedCompetitorBrand',
    'competitorBrandInfo',
  ],
  unitName: ['pages/intention/competitorCompanyDetail', 'selectedCompetitorCompany', 'competitorCompanyInfo'],
  goodsCategory: ['pages/common/brandDetail', 'selectedBrand', 'brandInfo'],
  mallMember: ['pages/mall/memberDetail', 'selectedSalesman', 'salesmanInfo'],
} satisfies Record<string, [route: string, opener: string, opened: string]>

export type PickerName = keyof typeof pickers

export interface PickOptions {
  /** What is chosen already. */
  list?: readonly Choice[]
  isSingle?: boolean
  /** Further fields of the chooser's request. */
  params?: object
  /** The chooser's own options in its address. */
  query?: Query
  [extra: string]: unknown
}

/** Choosers that answer in other shapes than a list of choices, by event. */
const OTHER_ANSWERS: Partial<Record<PickerName, Record<string, (answer: any) => Choice[]>>> = {
  customerNew: { uploadPageTwo: ({ id, data }) => [{ value: id, text: data }] },
  warehouseNew: {
    wareHouseInfo: ({ data, ...house }) =>
      data ?? [{ ...house, value: house.warehouseID, text: house.warehouseName }],
  },
  supplier: { supplierInfo: ({ data }) => (Array.isArray(data) ? data : [data]) },
}

/**
 * Opens a chooser and gives the whole new choice as soon as the chooser has closed; undefined when the user went
 * back without one.
 */
export function pick(
  name: PickerName,
  { query, ...opening }: PickOptions = {},
): Promise<Choice[] | undefined> {
  const [route, opener, opened] = pickers[name]
  const answers = { [opened]: ({ data }: { data: Choice[] }) => data, ...OTHER_ANSWERS[name] }
  return askPage(route, query, answers, [opener, opening])
}

/** Chooses records for a field of a form. */
export const pickSeveral =
  (name: PickerName, query?: Query) =>
  (list: readonly Choice[]): Promise<Choice[] | undefined> =>
    pick(name, { query, ...(list.length && { list }) })

/** Chooses one record for a field of a form, which gives and takes it as a list. */
export const pickOne =
  (name: PickerName, query?: Query) =>
  (list: readonly Choice[]): Promise<Choice[] | undefined> =>
    pick(name, { query, isSingle: true, ...(list.length && { list }) })
