/*
 * Builds one HTML string from a company and its papers, a form for each paper in the order given.
 * COLUMNS drives the widths, the headings and the cells of each row, so these stay aligned when a
 * column moves. Values from the bill and the company pass through escaped on their way into the
 * markup.
 */
import type { Company } from '../company.ts'
import type { printedHead, printedLines } from './printing.ts'

/** What may be printed of a bill. */
interface Paper {
  /**
   * A field that is left out prints as blank, since escaped turns undefined into an empty text.
   */
  head: Partial<ReturnType<typeof printedHead>>
  lines: readonly Partial<ReturnType<typeof printedLines>[number]>[]
}

/**
 * A single pass, so the & of a new entity isn't escaped again: '<' becomes '&#60;'. A 0 is kept as
 * '0'.
 */
const escaped = (value: unknown) =>
  String(value ?? '').replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** The columns of the goods, with their widths in percent. */
const COLUMNS = [
  ['序号', 6, 'lineNum'],
  ['商品名称', 36, 'itemName'],
  ['规格', 14, 'itemSpec'],
  ['数量', 12, 'billQtyFormat'],
  ['单价', 18, 'priceFormat'],
  ['金额', 14, 'totalAmt'],
] as const

/** The company's form for dot-matrix printers, once for each paper: HTML, as its office has drawn it. */
export const fillTemplate = (company: Company, papers: readonly Paper[]): string =>
  papers.map((paper) => fillForm(company, paper)).join('')

function fillForm(company: Company, { head, lines }: Paper) {
  const cells = (texts: readonly unknown[]) => texts.map((text) => `<td>${escaped(text)}</td>`).join('')
  const rows = lines.map((line) => `<tr>${cells(COLUMNS.map(([, , field]) => line[field]))}</tr>`)
  // The total row must fill all six columns: 3 by colspan, then quantity, an empty price and the
  // amount.
  return `<div class="main" style="font-size:14px">
  <div class="tableHead">
    <h3 style="text-align:center">${escaped(company.enterpriseName)}</h3>
    <p style="text-align:center">${escaped(head.title)}</p>
    <p>客户：${escaped(head.customerName)}</p>
    <p>单号：${escaped(head.billNo)}</p>
    <p style="text-align:right">单据时间：${escaped(head.billDate)}</p>
  </div>
  <div class="tableBody">
    <table border="1" style="width:100%;border-collapse:collapse">
      <colgroup>${COLUMNS.map(([, width]) => `<col style="width:${width}%">`).join('')}</colgroup>
      <thead><tr>${cells(COLUMNS.map(([title]) => title))}</tr></thead>
      <tbody>${rows.join('')}<tr><td colspan="3">合计</td>${cells([head.billQtyFormat, '', head.totalAmt])}</tr></tbody>
    </table>
  </div>
  <div class="tableFooter">
    <p>备注：${escaped(head.billRemark)}</p>
    <p><span>业务员：${escaped(head.salesmanName)} ${escaped(head.salesmanPhone)}</span><span>　客户签字：</span></p>
  </div>
</div>`
}
