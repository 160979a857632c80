/*
 * Takes in, lists, shows and deletes the stock counts that salesmen report from shops. Incoming
 * rows are renamed and turned into bill lines by sentLines before they are stored, and detailOf
 * translates stored lines back into the names the app uses. The wildcard route serves single
 * reports and reads from the path both the id and what is asked of it.
 */
import { now } from '../clock.ts'
import { nameOf } from '../company/billTexts.ts'
import { smallestUnits, type BillLine } from '../company/book.ts'
import { qtyText } from '../company/goods.ts'
import { mayPress } from '../company/menus.ts'
import { postedLines } from '../company/postedLines.ts'
import type { ShopStockReport } from '../company/shopStock.ts'
import { idsIn, pageOf } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

const REPORTS = `${BUSINESS}storageUpload/`

const headOf = ({ company }: UserCall, report: ShopStockReport) => ({
  ...{ id: report.id, billNo: report.billNo, createTime: report.time, remark: report.remark },
  customerName: company.customerWith(report.customerID).customerName,
  recordUserName: nameOf(company, report.userID),
})

function detailOf(line: BillLine) {
  // Lines may lack a flavour or a remark; empty texts stand in so that the answer carries both
  // fields.
  const { goods, salUnitQty, midUnitQty, invUnitQty, productionDate, flavorDesc = '', remark = '' } = line
  const { itemName, salUnitName, midUnitName, invUnitName, salUnitConversion, midUnitConversion } = goods
  // The app gets '0001-01-01' where no production date is known. The flavour is stored by its
  // description, so its id is searched for again here and is '' when none matches.
  return {
    ...{ itemId: goods.itemID, itemName, unitDesc: goods.itemSpec, picUrl: '' },
    ...{ salUnitName, midUnitName, invUnitName, salUnitConversion, midUnitConversion },
    ...{ salUnitQty, midUnitQty, invUnitQty, unitQtyFormat: qtyText(goods, smallestUnits(line)) },
    manufactureDate: productionDate || '0001-01-01',
    flavorId: goods.moreCodeList.find((flavour) => flavour.flavorDesc === flavorDesc)?.flavorID ?? '',
    ...{ flavorDesc, remark },
  }
}

function sentLines({ company, body }: UserCall): BillLine[] {
  // Details that aren't a list count as empty and meet the same refusal as an empty list.
  const rows = (Array.isArray(body.details) ? body.details : []) as Record<string, unknown>[]
  if (!rows.length) throw new Refusal('请选择商品')
  // The app's names itemId and manufactureDate become itemID and productionDate, and flavorId is
  // replaced by its description. The remaining fields of the row pass through unchanged.
  const lines = rows.map(({ itemId, manufactureDate, flavorId, ...row }) => {
    const flavours = company.goodsWith(itemId).moreCodeList
    const flavorDesc = flavours.find(({ flavorID }) => flavorID === flavorId)?.flavorDesc
    return { ...row, itemID: itemId, productionDate: manufactureDate, flavorDesc }
  })
  return postedLines(company, lines, '上报')
}

function askedReport({ company }: UserCall, id: string): ShopStockReport {
  const report = company.shopStock.reports.find((each) => each.id === id)
  if (!report) throw new Refusal('上报单不存在')
  return report
}

function remove(call: UserCall, id: string) {
  // The right is checked before the report is looked up, so a user without it gets this refusal
  // even for an id that doesn't exist.
  if (!mayPress(call, 59, '删除')) throw new Refusal('您没有删除的权限')
  call.company.shopStock.remove(askedReport(call, id))
}

/** The stock of shops as salesmen report it. */
export default {
  [`${REPORTS}upload`]: signedIn((call) => {
    const { company, user, body } = call
    const { customerID } = company.customerWith(body.customerId)
    // The time is kept as text that starts with the day, and hasUploaded relies on this when it
    // compares the beginning with company.today.
    const head = { customerID, userID: user.id, time: now().format('YYYY-MM-DD HH:mm') }
    return headOf(
      call,
      company.shopStock.add({ ...head, lines: sentLines(call), remark: String(body.remark ?? '') }),
    )
  }),
  [`${REPORTS}page`]: signedIn((call) => {
    const customers = idsIn(call.body.customersIds)
    // Only reports of the listed customers are found; without any id the result is empty.
    const found = call.company.shopStock.reports.filter(({ customerID }) => customers.includes(customerID))
    // filter made a new array, so reversing it in place leaves the stored order alone. The report
    // stored last comes first.
    return { records: pageOf(found.reverse(), call.body).map((report) => headOf(call, report)) }
  }),
  /** A report by its number, or what is asked of it or of a customer. */
  [`${REPORTS}*`]: signedIn((call) => {
    const { company, path } = call
    // A path ending in '17/delete' gives the id '17' and 'delete'; one ending in '17' leaves the
    // second part undefined and shows the report.
    const [id = '', what] = path.slice(REPORTS.length).split('/')
    if (what === 'delete') return remove(call, id)
    // Here the id is a customer's and not a report's, so this must be answered before askedReport
    // would refuse it.
    if (what === 'hasUploaded')
      return company.shopStock.reports.some(
        ({ customerID, time }) => customerID === id && time.startsWith(company.today),
      )
    const report = askedReport(call, id)
    return { ...headOf(call, report), details: report.lines.map(detailOf) }
  }),
} satisfies Area
