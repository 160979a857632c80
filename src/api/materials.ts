/*
 * Handles two kinds of bills for materials, placements and recyclings, together with the lists
 * needed to fill them in. A placement is fetched, struck and voided by its billNo. A recycling is
 * fetched by billNo but struck and voided by id, so a caller has to keep both. Some changes answer
 * with a list instead of a single string, and then its first entry is passed on.
 */
import { ask } from '@/common/request'
import type { Choice } from '@/domain/choice'
import type { Exchange, MaterialLine } from '@/domain/materials'
import type { Paging } from '@/domain/paging'
import { askString, busy, ERP, firstPageBusy } from './calls'

/** Display materials: placed in shops, and taken back. */
const RECOVERY = `${ERP}mobile/materialRecovery/`
const DROP_DOWN = `${ERP}dropDown/`

/** Those that can be placed, or that a customer can give back: he is asked for on a path of its own. */
export const listMaterials = (
  { tag, ...query }: { tag?: string; [field: string]: unknown },
  { page, size }: Paging,
) =>
  ask<{ records?: MaterialLine[] }>(
    `${RECOVERY}selectMaterialItems${tag === 'recyclingRecord' ? '' : '.html'}`,
    {
      customerID: '',
      customerName: '',
      warehouseID: '',
      warehouseName: '',
      ...query,
      tag,
      current: page,
      size,
    },
    firstPageBusy({ page, size }),
  ).then(({ records }) => records ?? [])

/**
 * Any of the four lists may be missing or null, so each needs a fallback before it is joined or
 * counted.
 */
export interface HeldMaterials {
  listA?: HeldMaterial[] | null
  listB?: HeldMaterial[] | null
  listC?: HeldMaterial[] | null
  listD?: HeldMaterial[] | null
}
interface HeldMaterial {
  materialName: string
  onhandQtyStr: string
}
export const fetchHeldMaterials = (customerID: string) =>
  ask<HeldMaterials>(`${RECOVERY}recoveryMaterialList`, { customerID }, busy)

export type MaterialStatus = 'DRAFT' | 'REVIEW' | 'RED' | 'CANCEL'

/** What both bills have. */
interface MaterialHead {
  id: string
  billNo: string
  billStatus: MaterialStatus
  billDate?: string
  createTime?: string
  customerID: string
  customerName: string
  warehouseID?: string
  warehouseName?: string
  salesmanName?: string
  createUserName?: string
  recordedUserName?: string
  recordedTime?: string
  remark?: string
}
export interface SavedPlacement extends MaterialHead {
  payListStr?: string
  totalAmt?: number
  billInvQty?: number
  details?: MaterialLine[] | null
}
/**
 * Its lines are in materialList, whereas a placement has them in details; code that serves both
 * bills must tell them apart.
 */
export interface SavedRecycling extends MaterialHead {
  materialAttribute: string
  materialAttributeText: string
  convertType: Exchange
  convertTypeText: string
  returnDepositTypeText?: string
  sumInvUnitQty?: number
  sumCashContext?: number | string
  materialList?: (MaterialLine & { invUnitName?: string; invUnitQty?: number; cashItemList?: any[] })[] | null
}

export const fetchPlacement = (billNo: string) =>
  ask<SavedPlacement>(`${RECOVERY}selectMaterialDepositDetailList.html`, { billNo }, busy)
/**
 * New and changed bills both go through this one call.
 */
export const savePlacement = (bill: object) =>
  askString(`${RECOVERY}addAndUpdateMaterialDeposit.html`, bill, busy)
export const strikePlacement = (billNo: string) =>
  askString(`${RECOVERY}updateRedMaterialDeposit.html`, { billNo }, busy)
/**
 * The answer is a list, of which the first entry is handed on. An empty list gives undefined.
 */
export const voidPlacement = (billNo: string) =>
  ask<string[]>(`${RECOVERY}updateCancelMaterialDeposit.html`, { billNo }, busy).then(([next]) => next)

/**
 * The number is sent twice, in the address and in the body. Only the address needs the encoding,
 * so that characters such as "&" don't cut the number short.
 */
export const fetchRecycling = (billNo: string) =>
  ask<SavedRecycling>(
    `${RECOVERY}selectMaterialRecoveryDetail?billNo=${encodeURIComponent(billNo)}`,
    { billNo },
    busy,
  )
export const saveRecycling = (bill: object) => askString(`${RECOVERY}saveMaterialRecovery`, bill, busy)
/**
 * Evens out the two shapes of answer: "A" becomes ["A"] and gives "A"; ["A", "B"] is flattened
 * from one level deeper and gives "A" too. An empty list gives undefined.
 */
const first = (answer: string | string[]) => [answer].flat()[0]
/**
 * The id goes into the address and, as a list of one, into the body.
 */
export const strikeRecycling = (id: string) =>
  ask<string | string[]>(
    `${RECOVERY}cancellationMaterialRecovery?id=${encodeURIComponent(id)}`,
    { ids: [id] },
    busy,
  ).then(first)
/**
 * Unlike striking, this sends the id in the body alone.
 */
export const voidRecycling = (id: string) =>
  ask<string | string[]>(`${RECOVERY}deleteMaterialRecovery`, { ids: [id] }, busy).then(first)

/** Whether an asset can be placed or taken back under this code; the user reads why not, and goes on meanwhile. */
export const checkCode = (line: { barCode: string; materialID: string }, billType: 'WLTF' | 'WLHS') =>
  ask(`${ERP}barCode/dealBarCode`, { ...line, billType })

interface Rows {
  pageData?: { records?: Choice[] | null } | null
}
/**
 * Gives an empty array when the page or its records are missing or null.
 */
const rowsOf = ({ pageData }: Rows) => pageData?.records ?? []
/**
 * Fetches just the page asked for, and its size and number win over fields of the same name in the
 * query.
 */
export const listCodes = (query: { keyWords?: string; materialID: string }, { page, size }: Paging) =>
  ask<Rows>(`${DROP_DOWN}selectMaterialBarCodeList`, { ...query, size, current: page }, busy).then(rowsOf)
/**
 * Asks for everything as a single page; rows beyond 9999 wouldn't be fetched. The page number is
 * given under both names, "current" and "page".
 */
const ALL = { current: 1, page: 1, size: 9999 }
export const listDepositAccounts = () => ask<Rows>(`${DROP_DOWN}selectAccountType`, ALL).then(rowsOf)
export const listDepositBrands = () =>
  ask<Rows>(`${DROP_DOWN}selectFinanceBrandList`, { isUseThisBrand: 'Y', ...ALL }).then(rowsOf)
