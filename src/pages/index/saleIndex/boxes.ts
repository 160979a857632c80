/*
 * Lays down which figures each type of user gets, as data without the values themselves. A box
 * holds rows, a row names a part of DayFigures, and its figures name the fields to look up in that
 * part. count and money build the figures, and boxesFor puts the boxes together. The compiler
 * checks part against DayFigures, but field is a plain string, so a misspelt one goes unnoticed.
 */
import type { DayFigures } from '@/api/home'

/**
 * The signs that go with a value: money sets before to '￥', and the visit rate has '%' as after.
 */
export interface Figure {
  label: string
  field: string
  before?: string
  after?: string
}
/**
 * Rows may share a part: both rows of 往来账 use indexBusinessResponse with different fields.
 */
export interface Row {
  name?: string
  part: Exclude<keyof DayFigures, 'orderAccountResponse'>
  figures: Figure[]
}
export interface Box {
  title: string
  rows: Row[]
  /** The whole box leads to the hand-in of money and bills. */
  isHandIn?: boolean
}

const count = (label: string, field: string, after?: string): Figure => ({ label, field, after })
const money = (label: string, field: string): Figure => ({ label, field, before: '￥' })

// Labels of two characters are as wide as those of three.
const VISITS: Box = {
  title: '客户拜访',
  rows: [
    {
      part: 'indexCustomerResponse',
      figures: [
        count('今日拜访', 'todayVisitCustomerCount'),
        count('30天新增', 'addCustomerCount30'),
        count('30天拜访率', 'visitRateCount30', '%'),
      ],
    },
  ],
}

/**
 * Not one of STAFF, since only user type '005' gets it, and gets nothing else.
 */
const WAREHOUSE: Box = {
  title: '仓库',
  rows: [
    {
      part: 'indexWarehouseResponse',
      figures: [
        count('调拨', 'todayInvMoveCount'),
        count('盘点', 'todayInvCheckCount'),
        count('采购', 'purReceiveCount'),
      ],
    },
  ],
}

/**
 * boxesFor may hand out this very array and not a copy, so a caller that changed it would change
 * it for later calls too.
 */
const STAFF: Box[] = [
  {
    title: '今日账单',
    rows: [
      {
        name: '销售',
        part: 'indexSaleResponse',
        figures: [
          money('合　计', 'todaySalTotalAmt'),
          money('实　收', 'todaySalPayAmt'),
          count('单据数', 'todaySalCount'),
        ],
      },
      {
        name: '退货',
        part: 'indexReturnResponse',
        figures: [
          money('合　计', 'todayReturnTotalAmt'),
          money('实　退', 'todayReturnPayAmt'),
          count('单据数', 'todayReturnCount'),
        ],
      },
    ],
  },
  {
    title: '往来账',
    rows: [
      {
        name: '欠款',
        part: 'indexBusinessResponse',
        figures: [
          money('新　增', 'todayAddArrearAmt'),
          money('使　用', 'todayUseArrearAmt'),
          money('收欠款', 'todayCollectArrearAmt'),
        ],
      },
      {
        name: '预收',
        part: 'indexBusinessResponse',
        figures: [
          money('新　增', 'todayAddPrePayAmt'),
          money('使　用', 'todayUsePrePayAmt'),
          money('收预收', 'todayCollectPrePayAmt'),
        ],
      },
    ],
  },
  {
    title: '上交款',
    isHandIn: true,
    rows: [
      {
        part: 'indexPayResponse',
        figures: [
          money('合计', 'todayCheckTotalAmt'),
          money('未上交', 'todayUncheckAmt'),
          money('已上交', 'todayCheckedAmt'),
        ],
      },
    ],
  },
  {
    title: '订单配送',
    rows: [
      {
        part: 'indexOrderResponse',
        figures: [
          count('待配送', 'orderDeliveryCount'),
          count('已完成', 'orderAccomplishCount'),
          count('待回调', 'orderCallbackCount'),
        ],
      },
    ],
  },
]

/** Who sells sees his visits, who keeps a warehouse only what moved in it. */
export function boxesFor(userType?: string): Box[] {
  // Types are compared as strings with their leading zeros: '5' would not match here and would get
  // STAFF.
  if (userType === '005') return [WAREHOUSE]
  // '004' gets five boxes, the visits first; an unknown or missing type gets the four of STAFF.
  return userType === '004' || userType === '007' ? [VISITS, ...STAFF] : STAFF
}
