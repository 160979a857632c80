/*
 * Serves messages, notices and the feedback form. Neither messages nor notices are stored:
 * messages are derived from recent bills, notices from today's date, on every call. Only the read
 * marks persist, on the user, keyed by bill number.
 */
import dayjs from 'dayjs'
import type { Bill, BillType } from '../company/book.ts'
import { lastDays } from '../company/figures.ts'
import { pageOf } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

/**
 * Doubles as the filter: a bill whose type has no name here produces no message.
 */
const BILL_NAMES: Partial<Record<BillType, string>> = {
  XSD: '销售单',
  XST: '退货单',
  SKD: '收款单',
  XSY: '销售订单',
}

/** The bills of the last week, newest first: the owner hears of all, staff of their own. */
function messagesOf({ company, user }: UserCall) {
  // Staff see a bill if they wrote it or deliver it; user type '001' sees every bill.
  const isHis = ({ userID, deliverUserID }: Bill) =>
    user.userTypeCode === '001' || userID === user.id || deliverUserID === user.id
  // Built once, so that naming the customer does not search the whole list again for each bill.
  const customers = new Map(
    company.customers.map(({ customerID, customerName }) => [customerID, customerName]),
  )
  return company.book
    .between(...lastDays(company, 7))
    .filter((bill) => BILL_NAMES[bill.billType] && isHis(bill))
    .map((bill) => ({
      messageID: bill.billNo,
      sourceBillNo: bill.billNo,
      messageTitle: `${customers.get(bill.customerID!)}的${BILL_NAMES[bill.billType]}已提交，金额￥${bill.totalAmt}`,
      addDateTime: `${bill.date} ${bill.time}`,
      billType: bill.billType,
      billTypeName: BILL_NAMES[bill.billType],
      source: 'A',
    }))
    .sort((a, b) => b.addDateTime.localeCompare(a.addDateTime))
}

const NEWS = [
  ['综合开单支持一次录入销售、退货和换货', '在同一张单里完成，结算时自动合并金额。'],
  ['首页常用功能最多可以放八个', '点首页右侧的更多图标，挑选自己每天都用的功能。'],
  ['仓库盘点支持扫码录入', '扫商品条码即可定位到商品，不用再翻页查找。'],
  ['拜访照片自动加上时间和地点水印', '照片上传后不能修改，请在门店现场拍摄。'],
  ['订单配送新增部分签收', '客户少收的商品会自动退回仓库，请及时办理入库。'],
  ['蓝牙小票打印速度更快', '首次使用请在打印设置里重新连接打印机。'],
]

/** A notice for each month of the past year. */
const notices = (today: string) =>
  Array.from({ length: 12 }, (_, index) => {
    // Six texts serve twelve months, so index 6 starts again with the first.
    const [title, text] = NEWS[index % NEWS.length]!
    // Going to the first of the month before subtracting gives each notice a clean date: for 31
    // March, index 1 is 1 February. Ids run from '12' for the current month down to '1', so an id
    // belongs to a distance from today, not to a fixed month.
    const date = dayjs(today).startOf('month').subtract(index, 'month')
    return {
      id: String(12 - index),
      title_name: `鹭航通 ${date.format('YYYY年M月')}更新：${title}`,
      enterDate: date.format('YYYY-MM-DD'),
      context: `<h3>${title}</h3><p>${text}</p><ul><li>优化了若干页面的加载速度</li><li>修复了已知问题</li></ul>`,
    }
  })

export default {
  [`${BUSINESS}message/selectMessageList.html`]: signedIn((call) => {
    const { isRead, messageType } = call.body
    // Without `isRead` both kinds are kept; 'Y' keeps the read ones and any other value the
    // unread. Filtering precedes paging, so pages are filled with matching messages.
    const rows = messagesOf(call).filter(
      ({ messageID, billType }) =>
        (!messageType || messageType === billType) &&
        (!isRead || (isRead === 'Y') === call.user.readMessages.has(messageID)),
    )
    return pageOf(rows, call.body)
  }),
  [`${BUSINESS}message/updateMessageStatus.html`]: signedIn(({ user, body }) => {
    // Stored as text because the filter above looks up `messageID`, which is the bill number.
    user.readMessages.add(String(body.messageID))
  }),

  // The list comes as a JSON text inside the answer.
  '/Account/noticeDefine/selectNoticeDetail.html': signedIn(({ company, body }) =>
    JSON.stringify(pageOf(notices(company.today), body).map(({ context: _, ...row }) => row)),
  ),
  '/Account/noticeDefine/selectNoticeByid.html': signedIn(({ company, body }) => {
    // The ids are texts and compared strictly, so a number sent as `id` finds no notice.
    const notice = notices(company.today).find(({ id }) => id === body.id)
    if (!notice) throw new Refusal('公告不存在')
    return notice
  }),

  [`${BUSINESS}problemFeedback/selectFeedType.html`]: signedIn(() => [
    { value: 'A', text: '功能建议' },
    { value: 'B', text: '使用问题' },
    { value: 'C', text: '其他' },
  ]),
  [`${BUSINESS}problemFeedback/insertFeedback.html`]: signedIn(({ body }) => {
    if (!body.context || !body.mobile) throw new Refusal('请填写需求描述和手机号')
  }),
} satisfies Area
