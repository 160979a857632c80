import page from '../hosted/page.html?raw'
import { anyone, Plain, type Area, type Call } from '../route.ts'

const HTML = 'text/html;charset=utf-8'

/** One page stands in for all; it knows by its own address which one it is. */
const standIn = anyone(({ company, origin }: Call) => {
  const { customerID, customerName } = company.customers[0]!
  const bills = company.book.between(company.today, company.today)
  const samples = {
    customer: { text: customerName, value: customerID },
    billNo: bills.find(({ billType }) => billType === 'XSD')?.billNo ?? '',
    imageUrl: origin + company.files.named('poster')[0],
  }
  return new Plain(
    HTML,
    page.replace('__SAMPLES__', () => JSON.stringify(samples).replaceAll('<', '\\u003c')),
  )
})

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
  '/kv/userAgreement.html': textPage('用户协议', [
    '本页是演示公司的用户协议示例，不具有法律效力。',
    '演示公司的商品、客户、单据和金额均为虚构，重新启动后恢复原样，请勿录入真实数据。',
  ]),
  '/kv/privacyForApp.html': textPage('隐私条款', [
    '本页是演示公司的隐私条款示例，不具有法律效力。',
    '演示公司只在运行期间把您录入的内容保存在内存里，停止运行即全部清除。',
  ]),
} satisfies Area
