/** The layouts that the company made for bills which the app knows none for. */

const text = (value: string, more: object = {}) => ({ type: 'text', value, ...more })
/**
 * Each string becomes a cell of its own, in the order given: columns('a', 'b') holds [{ value: 'a'
 * }, { value: 'b' }].
 */
const columns = (...values: string[]) => ({ type: 'textarea', value: values.map((value) => ({ value })) })
const title = (value: string) => ({ type: 'dividerConter', value, float: 1 })
/**
 * The nodes to repeat may be loops themselves: parts and apart put the goods inside the loop over
 * bills. So {{totalAmt}} is the amount of one item in the inner loop and that of the bill outside
 * it.
 */
const loop = (...value: object[]) => ({ type: 'loop', value })
/**
 * One object shared by the layouts that place it, while text copies CENTER and RIGHT into a new
 * node.
 */
const DIVIDER = { type: 'divider' }
const CENTER = { float: 1 }
const RIGHT = { float: 2 }

/**
 * Only name and partner are filled in here; what stands in double braces stays in the string as a
 * placeholder. So name may be a placeholder too: apart passes '{{title}}', and each receipt gets
 * its own heading.
 */
const head = (name: string, partner: string) => [
  text('{{publicEnterpriseName}}', CENTER),
  text('{{appPrintCount}}', CENTER),
  title(name),
  text('单号：{{billNo}}'),
  text(`${partner}：{{customerName}}`),
  text('业务员：{{salesmanName}} {{salesmanPhone}}'),
  text('单据时间：{{billDate}}'),
]

const NAME = text('{{lineNum}}. {{itemName}}({{itemSpec}})')
/**
 * One item of goods, to be spread into a loop. The closing DIVIDER is part of what repeats, so it
 * follows each item. In a barcode row, show names the same field as the placeholder; change the
 * two together.
 */
const GOODS = [
  NAME,
  text('{{priceTypeDesc}}', RIGHT),
  columns('{{billQtyFormat}}', '{{priceFormat}}', '{{totalAmt}}'),
  text('大单位条码：{{salBarCode}}', { show: 'salBarCode' }),
  text('中单位条码：{{midBarCode}}', { show: 'midBarCode' }),
  text('小单位条码：{{invBarCode}}', { show: 'invBarCode' }),
  text('原因：{{causeDesc}}'),
  text('备注：{{remark}}'),
  DIVIDER,
]

/** The total, and how it was settled: what didn't happen has no line. */
const sums = (advance = '预收') => [
  columns('{{totalName}}：', '{{totalAmt}}'),
  ...[
    ...['优惠金额：{{reducedAmt}}', '抵扣金额：{{offsetAmt}}', '兑奖券：{{usedPrizeAmt}}'],
    ...['实收金额：{{receivedAmt}}', '实付金额：{{handedOutAmt}}'],
    ...[`冲抵${advance}：{{usedAdvanceAmt}}`, `新增${advance}：{{newAdvanceAmt}}`],
    ...['新增欠款：{{newArrearAmt}}', '冲抵欠款：{{clearedArrearAmt}}'],
    ...['待收金额：{{openAmt}}', '待付金额：{{openRefundAmt}}'],
  ].map((row) => text(row, RIGHT)),
]
/**
 * Kept apart from the sums so that CGDD and CGTD can put sums('预付') before the same closing rows.
 */
const END = [text('整单备注：{{billRemark}}'), text('客户签字：'), text('{{publicRemark}}', CENTER)]
const FOOT = [...sums(), ...END]

/** Goods that are borrowed or given back change hands without money. */
const LENT = [
  text('数量：{{billQtyFormat}}'),
  text('仓库：{{warehouseName}}'),
  text('整单备注：{{billRemark}}'),
  text('客户签字：'),
]

/** Bills within a bill, each with its goods. */
const parts = loop(
  title('{{title}}'),
  loop(...GOODS),
  columns('数量：{{billQtyFormat}}', '小计：{{totalAmt}}'),
)

/** A receipt for each part of a composite bill, one below the other. */
const apart = loop(...head('{{title}}', '客户'), DIVIDER, loop(...GOODS), ...sums(), text('客户签字：'))

/**
 * This one array serves the keys FYDA to FYDG, so a change here reaches them all.
 */
const fee = [...head('费用单', '客户'), DIVIDER, text('费用：{{feeName}}'), loop(...GOODS), ...FOOT]

/**
 * In the loop totalAmt is what was cleared of one bill, below it what the whole collection comes
 * to. The rows below read discountAmt, prePayAmt and payAmt, which amountsOf fills even for
 * nothing, as 0.00; the fields that sums reads from waysOf are empty then.
 */
const collection = [
  ...head('收欠款单', '客户'),
  DIVIDER,
  loop(text('{{billTypeName}} {{billNo}}'), columns('{{customerName}}', '{{totalAmt}}')),
  DIVIDER,
  columns('合计金额：', '{{totalAmt}}'),
  text('优惠金额：{{discountAmt}}', RIGHT),
  text('冲抵预收：{{prePayAmt}}', RIGHT),
  text('实收金额：{{payAmt}}', RIGHT),
  text('收款账户：{{accountName}}'),
  text('整单备注：{{billRemark}}'),
  text('客户签字：'),
  text('{{publicRemark}}', CENTER),
]

/**
 * WLTF and WLHS differ only in the heading.
 */
const materials = (name: string) => [
  ...head(name, '客户'),
  DIVIDER,
  loop(
    text('{{lineNum}}.{{materialName}}'),
    columns('{{qtyFormat}}', '{{totalAmt}}'),
    text('编码：{{barCode}}'),
    text('兑换内容：{{convertContent}}'),
  ),
  DIVIDER,
  columns('合计金额：', '{{totalAmt}}'),
  text('客户签字：'),
  text('{{publicRemark}}', CENTER),
]

/** What a shop gets for its shelves: the agreement, and each period of it that was paid. */
const agreement = (...content: object[]) => [
  ...head('陈列协议', '乙方'),
  text('甲方：{{companyName}}'),
  text('主题：{{headline}}（{{typeName}}）'),
  text('协议时间：{{startAgreementTimeStr}}到{{endAgreementTimeStr}}'),
  text('陈列内容：{{display}}'),
  DIVIDER,
  ...content,
  DIVIDER,
  text('备注：{{billRemark}}'),
  text('甲方签字：'),
  text('乙方签字：'),
]
/**
 * The remark and the signature are added here, so FHYSA and FHYSB pass only LENT.slice(0, 2), its
 * quantity and warehouse rows. Reordering LENT would change what they print.
 */
const period = (...content: object[]) => [
  ...head('协议兑付单', '客户'),
  text('协议编号：{{agreementNumber}}'),
  text('主题：{{headline}}（{{typeName}}）'),
  DIVIDER,
  ...content,
  text('整单备注：{{billRemark}}'),
  text('客户签字：'),
]
const EVERY_PERIOD = text('共{{cashPeriod}}期，{{startCashTimeStr}}开始每月兑付')

/**
 * ZHD prints its parts above one common set of sums, ZHDG a receipt for each part. DXDD has a row
 * for orderedAmt because printedVisit leaves orders out of the other sums. The last entry splits
 * 'ABCDEFG' into letters to build its keys.
 */
export const PRINT_MODELS: Record<string, object[]> = {
  FXYQ: agreement(EVERY_PERIOD, columns('每期{{cashMoney}}元', '合计{{toloMoney}}元')),
  FXYSA: agreement(EVERY_PERIOD, loop(NAME, text('每期{{billQtyFormat}}'))),
  FXYSB: agreement(EVERY_PERIOD, text('每期{{periodFormat}}，以下商品任选：'), loop(NAME)),
  FXYSC: agreement(EVERY_PERIOD, text('每期{{periodFormat}}，范围内任选：{{rangeFormat}}')),
  FHDQ: period(columns('兑付金额：', '{{totalAmt}}'), text('支付账户：{{accountName}}')),
  FHYSA: period(loop(...GOODS), ...LENT.slice(0, 2)),
  FHYSB: period(loop(...GOODS), ...LENT.slice(0, 2)),
  WLTF: materials('物料投放单'),
  WLHS: materials('物料回收单'),
  SQKD: collection,
  ZHD: [...head('综合单据', '客户'), parts, DIVIDER, ...FOOT],
  DXDD: [...head('拜访单据', '客户'), parts, DIVIDER, text('订单金额：{{orderedAmt}}', RIGHT), ...FOOT],
  ZHDG: [text('{{publicEnterpriseName}}', CENTER), apart],
  YGJZ: [
    text('{{publicEnterpriseName}}', CENTER),
    title('员工交账'),
    text('业务员：{{salesmanName}}'),
    text('日期：{{beginDate}} - {{endDate}}'),
    columns('应交款：{{handPaySum}}', '待交：{{needHandPay}}'),
    columns('应交单：{{handBillSum}}', '待交：{{needHandBill}}'),
    loop(title('{{title}}'), loop(text('{{name}}'), columns('{{about}}', '{{totalAmt}}'))),
    DIVIDER,
    text('业务员签字：'),
    text('财务签字：'),
  ],
  SYSD: [
    ...head('预收款单', '客户'),
    DIVIDER,
    loop(text('{{financialBrandName}}'), columns('实收{{payAmt}}', '优惠{{discountAmt}}', '{{totalAmt}}')),
    DIVIDER,
    columns('合计金额：', '{{totalAmt}}'),
    text('优惠金额：{{discountAmt}}', RIGHT),
    text('实收金额：{{payAmt}}', RIGHT),
    text('收款账户：{{accountName}}'),
    text('备注：{{billRemark}}'),
    text('客户签字：'),
    text('{{publicRemark}}', CENTER),
  ],
  FX: [...head('访销单', '客户'), DIVIDER, loop(...GOODS), ...FOOT],
  JHD: [...head('借货单', '客户'), DIVIDER, loop(...GOODS), ...LENT],
  JRD: [...head('借还货单', '客户'), DIVIDER, loop(...GOODS), ...LENT],
  CGDD: [...head('采购单', '供应商'), DIVIDER, loop(...GOODS), ...sums('预付'), ...END],
  CGTD: [...head('采购退货单', '供应商'), DIVIDER, loop(...GOODS), ...sums('预付'), ...END],
  ...Object.fromEntries([...'ABCDEFG'].map((payType) => [`FYD${payType}`, fee])),
}
