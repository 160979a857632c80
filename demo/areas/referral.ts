/*
 * Serves the referral pages from the fixed REFERRED list, filtered by whether a shop has signed,
 * and hands out poster and code pictures from the company's files. Nothing here is changed between
 * calls.
 */
import { pageOf } from '../lists.ts'
import { anyone, inMall, Refusal, type Area } from '../route.ts'

const CRM = '/mall-crm/crm/myCustomer/'

const REFERRED = [
  ['漳州百味轩食品商行', 'Y', '吴美玲', 12],
  ['泉州海丰饮料配送部', 'Y', '蔡志明', 6],
  ['龙岩客家老味道贸易有限公司', 'N', '曾永福', 0],
  ['莆田湄洲湾海产品批发中心（涵江分部）', 'N', '郑金莲', 0],
  ['同安顺达粮油', 'N', '叶阿水', 0],
] as const

export default {
  [`${CRM}sso/intentionList`]: inMall(({ user, body }) => {
    // Phones and dates are built from the index of the row. The months put one digit after a fixed
    // 0, so collectionDate holds for seven rows at most, and the fields of signed shops for the
    // first six.
    const list = REFERRED.map(([enterpriseName, sign, fzrName, numberOfPort], index) => ({
      enterpriseName,
      sign,
      fzrName,
      fzrPhone: `1380000200${index}`,
      referrerName: user.userName,
      referrerPhone: user.phone,
      collectionDate: `2025-0${index + 3}-12`,
      remark: index % 2 ? '' : '老客户介绍',
      ...(sign === 'Y' && {
        signDateFormat: `2025-0${index + 4}-01`,
        numberOfPort,
        lastTime: `2026-0${index + 1}-18 09:26`,
        overTime: `2027-0${index + 4}-01`,
      }),
    })).filter(({ sign }) => (sign === 'Y') === (Number(body.signStatus) === 1))
    return { list: pageOf(list, body) }
  }),
  [`${CRM}picListOss`]: anyone(({ company, origin }) =>
    company.files.named('poster').map((path) => ({ url: origin + path, x: 220, y: 780, w: 200, h: 200 })),
  ),
  [`${CRM}sso/getQRCode`]: inMall(({ company, origin }) => origin + company.files.named('join-code')[0]),
  [`${CRM}sso/promoterInfo`]: inMall(({ user }) => ({ fzrName: user.userName })),

  // Only pictures that lie here: the server fetches no address that a caller names.
  '/mall-app/app/imageToBase64': anyone(({ company, body }) => {
    // canParse goes first because new URL throws on text that is no URL. After that the path alone
    // looks up the file; the host plays no part.
    const file = URL.canParse(body.imgUrl) && company.files.get(new URL(body.imgUrl).pathname)
    if (!file) throw new Refusal('图片不存在')
    return `data:${file.type};base64,${Buffer.from(file.content as string).toString('base64')}`
  }),
} satisfies Area
