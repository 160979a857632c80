/*
 * Reads two forms from HTML, prints them and compares the decoded bytes line by line, so
 * readTemplate and printTemplate are tested together.
 */
import { expect, test } from 'vitest'
import { printTemplate } from '@/domain/print/template'
import { readTemplate } from './readTemplate'

const block = (title: string, cells: string) => `<div class="main">
  <div class="tableHead">
    <h3 style="text-align:center">${title}</h3>
    <p>客户：甲</p> <span>乙</span>
    <p style="text-align:right">1/1</p>
  </div>
  <div class="tableBody"><table>
    <colgroup><col style="width:20%"><col style="width:50%"><col style="width:30%"></colgroup>
    <thead><tr><td>号</td><td>商品</td><td>金额</td></tr></thead>
    <tbody><tr>${cells}</tr></tbody>
  </table></div>
  <div class="tableFooter"><p>签字：</p></div>
</div>`

test('a form becomes lines and straight columns, block after block', () => {
  // Never attached to the document, so its columns measure no pixels and their percentages have to
  // do.
  const sheet = document.createElement('div')
  sheet.innerHTML =
    block('销售单', '<td>1</td><td><b>矿泉水</b> 550ml</td><td>40.00</td>') +
    block('退货单', '<td colspan="2">合计</td><td>9.00</td>')
  // 80 millimetres are 41 columns.
  const text = new TextDecoder('gbk')
    .decode(printTemplate(readTemplate(sheet), 80).encode())
    .replace(/\x1b(@|a\0)/g, '')
  // 8, 20 and 9 dashes with four plus signs make 41. A Chinese character fills two columns, so 号
  // is followed by 6 blanks.
  const rule = '+--------+--------------------+---------+'
  // The title takes 6 of 41 columns, which leaves 17 blanks on either side. 合计 spans two columns,
  // so the cell after it is empty.
  expect(text.split('\n')).toEqual([
    '',
    `${' '.repeat(17)}销售单${' '.repeat(17)}`,
    '客户：甲乙',
    `${' '.repeat(38)}1/1`,
    rule,
    '|号      |商品                |金额     |',
    rule,
    '|1       |矿泉水 550ml        |40.00    |',
    rule,
    '签字：',
    `${' '.repeat(17)}退货单${' '.repeat(17)}`,
    '客户：甲乙',
    `${' '.repeat(38)}1/1`,
    rule,
    '|号      |商品                |金额     |',
    rule,
    '|合计    |                    |9.00     |',
    rule,
    '签字：',
    '',
  ])
})
