/*
 * Gives the pages one shape for two kinds of material bills, those handed out and those taken
 * back. Loading turns the server's answer into a status, a head and lines, and keeps the answer
 * itself as the source; saving turns a head and lines back into a request. Pages hold a
 * MaterialKind and call it without asking which one it is, so differences in field names, status
 * codes and keys stay in the two objects.
 */
import {
  fetchPlacement,
  fetchRecycling,
  savePlacement,
  saveRecycling,
  strikePlacement,
  strikeRecycling,
  voidPlacement,
  voidRecycling,
  type MaterialStatus,
  type SavedPlacement,
  type SavedRecycling,
} from '@/api/materials'
import { NEW_RECYCLING, recycledLine, type MaterialLine, type RecyclingHead } from '@/domain/materials'

/** The head of a bill of materials, as it is written and sent. */
export interface MaterialHead extends RecyclingHead {
  customerID?: string
  customerName?: string
  warehouseID?: string
  warehouseName?: string
  remark: string
  /**
   * Striking and voiding use this for a recycling but billNo for a placement, so a head must keep
   * both.
   */
  id?: string
  billNo?: string
  billDate?: string
  /**
   * Both kinds spread the whole head into the save call, so an extra field put here is handed on
   * too.
   */
  [field: string]: unknown
}

/** A saved bill of either kind, as the pages read it. */
export interface SavedMaterials {
  status: MaterialStatus
  head: MaterialHead
  lines: MaterialLine[]
  source: SavedPlacement | SavedRecycling
}

/** What tells the two bills apart: materials go to a shop, or come back. */
export interface MaterialKind {
  billType: 'WLTF' | 'WLHS'
  isRecycled: boolean
  title: string
  houseLabel: string
  /** Which warehouses are offered. */
  houseMode: 5 | 6
  /** "投放数量" */
  countLabel: string
  draftKey: string
  start: Partial<MaterialHead>
  entry: string
  /** Shows it once it is no draft. */
  page: string
  settlement: string
  load(billNo: string): Promise<SavedMaterials>
  save(head: MaterialHead, lines: readonly MaterialLine[], isApproved: boolean): Promise<string>
  /** Both answer the number of the bill to be shown then. */
  strike(head: MaterialHead): Promise<string | undefined>
  void(head: MaterialHead): Promise<string | undefined>
}

type Saved = SavedPlacement | SavedRecycling
/**
 * Picks out the fields that both kinds share; a missing remark becomes an empty text, because the
 * head requires one.
 */
const headOf = ({ id, billNo, billDate, customerID, customerName, ...bill }: Saved): MaterialHead => ({
  ...{ id, billNo, billDate, customerID, customerName },
  ...{ warehouseID: bill.warehouseID, warehouseName: bill.warehouseName, remark: bill.remark ?? '' },
})

export const PLACEMENT: MaterialKind = {
  billType: 'WLTF',
  isRecycled: false,
  title: '物料投放',
  houseLabel: '出货仓库',
  houseMode: 5,
  countLabel: '投放数量',
  draftKey: 'materialPlacementDraft',
  start: {},
  entry: '/pages/material/placement/placementIndex',
  page: '/pages/material/placement/placementBillDetail',
  settlement: '/pages/material/placement/placementSettlement',
  load: async (billNo) => {
    const source = await fetchPlacement(billNo)
    return { status: source.billStatus, head: headOf(source), lines: source.details ?? [], source }
  },
  // The status comes after the head and so wins over one the head may carry. The codes here are A
  // and B, though a loaded bill has words such as DRAFT.
  save: (head, materialItemList, isApproved) =>
    savePlacement({ ...head, materialItemList, billStatus: isApproved ? 'B' : 'A' }),
  strike: ({ billNo = '' }) => strikePlacement(billNo),
  void: ({ billNo = '' }) => voidPlacement(billNo),
}

export const RECYCLING: MaterialKind = {
  billType: 'WLHS',
  isRecycled: true,
  title: '物料回收',
  houseLabel: '入货仓库',
  houseMode: 6,
  countLabel: '回收数量',
  draftKey: 'materialRecyclingDraft',
  start: NEW_RECYCLING,
  entry: '/pages/material/recyclingRecord/recyclingRecordIndex',
  page: '/pages/material/recyclingRecord/recyclingRecordIndex',
  settlement: '/pages/material/recyclingRecord/recyclingRecordSettlement',
  load: async (billNo) => {
    const source = await fetchRecycling(billNo)
    const { materialAttribute, materialAttributeText, convertType, convertTypeText } = source
    // The saved line comes first, then the names that the editor uses: an invUnitQty of 5 also
    // becomes recoveryNum 5 and invQty 5. Without a quantity invQty is 0, but recoveryNum stays
    // undefined. A line without its own convertType takes that of the bill.
    const lines = (source.materialList ?? []).map((line) => ({
      ...line,
      itemInfo: line,
      convertType: line.convertType ?? convertType,
      unitName: line.invUnitName,
      ...{ recoveryNum: line.invUnitQty, invQty: line.invUnitQty ?? 0 },
      ...{
        convertContentMoney: line.totalAmt,
        convertContentList: (line.cashItemList ?? []).map((row) => ({ ...row, itemInfo: row })),
      },
    }))
    const head = {
      ...headOf(source),
      ...{ materialAttribute, materialAttributeName: materialAttributeText },
      ...{ convertType, convertTypeName: convertTypeText },
    }
    return { status: source.billStatus, head, lines, source }
  },
  // Unlike those of a placement, these lines are converted by recycledLine before they are sent.
  save: (head, lines, isApproved) =>
    saveRecycling({
      ...head,
      billStatus: isApproved ? 'REVIEW' : 'DRAFT',
      materialDetail: lines.map(recycledLine),
    }),
  strike: ({ id = '' }) => strikeRecycling(id),
  void: ({ id = '' }) => voidRecycling(id),
}
