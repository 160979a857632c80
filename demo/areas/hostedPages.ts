/*
 * Serves pages and a script that are imported as plain text, and fills in their placeholders when
 * they are asked for. Several families of addresses share one page, which gets sample data from
 * the company; the map gets a fixed list of places, and two short text pages are put together from
 * paragraphs.
 */
import mapScript from '../hosted/map.js.txt?raw'
import page from '../hosted/page.html?raw'
import placePage from '../hosted/place.html?raw'
import { anyone, Plain, type Area, type Call } from '../route.ts'

const HTML = 'text/html;charset=utf-8'

/** One page stands in for all; it knows by its own address which one it is. */
const standIn = anyone(({ company, origin }: Call) => {
  // Needs at least one customer, as the first is taken without a fallback.
  const { customerID, customerName } = company.customers[0]!
  const bills = company.book.between(company.today, company.today)
  // The bill number is empty on a day without an XSD bill.
  const samples = {
    customer: { text: customerName, value: customerID },
    billNo: bills.find(({ billType }) => billType === 'XSD')?.billNo ?? '',
    imageUrl: origin + company.files.named('poster')[0],
  }
  // The replacement is a function because a dollar sign in a plain string could be read as a
  // pattern by replace. Each "<" is written as an escape, which JSON reads back as the same
  // character, so that no name can be taken for a tag.
  return new Plain(
    HTML,
    page.replace('__SAMPLES__', () => JSON.stringify(samples).replaceAll('<', '\\u003c')),
  )
})

/**
 * Both the page and the script get this list, so a change here reaches both.
 */
const PLACES = [
  { name: '鹭岛总仓', address: '厦门市湖里区高崎北三路18号', longitude: 118.1196, latitude: 24.5395 },
  { name: '厦门火车站', address: '厦门市思明区厦禾路900号', longitude: 118.1149, latitude: 24.4675 },
  { name: '厦门北站', address: '厦门市集美区后溪镇珩山街1号', longitude: 118.0743, latitude: 24.6378 },
  { name: '同安分仓', address: '厦门市同安区同集中路1333号', longitude: 118.1496, latitude: 24.7012 },
]

/**
 * Title and paragraphs go into the markup as they are, so they have to be valid HTML already.
 */
const textPage = (title: string, paragraphs: string[]) =>
  anyone(
    () =>
      new Plain(
        HTML,
        `<!doctype html><html lang="zh-CN"><meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1"><title>${title}</title>
<body style="margin:20px;color:#333;font:16px/1.8 system-ui,sans-serif"><h1 style="font-size:22px">${title}</h1>
${paragraphs.map((text) => `<p>${text}</p>`).join('\n')}</body></html>`,
      ),
  )

export default {
  '/erpReport/*': standIn,
  '/korvischool/*': standIn,
  '/korvimall/*': standIn,
  '/korvimallsingle/*': standIn,
  '/kv/place.html': anyone(() => new Plain(HTML, placePage.replace('__PLACES__', JSON.stringify(PLACES)))),
  '/kv/map.js': anyone(
    () => new Plain('text/javascript', mapScript.replace('__PLACES__', JSON.stringify(PLACES))),
  ),
  '/kv/userAgreement.html': textPage('用户协议', [
    '本页是演示公司的用户协议示例，不具有法律效力。',
    '演示公司的商品、客户、单据和金额均为虚构，重新启动后恢复原样，请勿录入真实数据。',
  ]),
  '/kv/privacyForApp.html': textPage('隐私条款', [
    '本页是演示公司的隐私条款示例，不具有法律效力。',
    '演示公司只在运行期间把您录入的内容保存在内存里，停止运行即全部清除。',
  ]),
} satisfies Area
