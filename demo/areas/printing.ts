import { BUSINESS, Refusal, signedIn, type Area } from '../route.ts'

const PRINTERS = [
  { id: '701', name: '办公室打印机', description: '二楼办公室，A4', status: 'ONLINE', statusDesc: '在线' },
  {
    id: '702',
    name: '总仓发货打印机',
    description: '鹭岛总仓发货口，三联单',
    status: 'OFFLINE',
    statusDesc: '离线',
  },
]

export default {
  [`${BUSINESS}print/printer/list`]: signedIn(() => PRINTERS),
  [`${BUSINESS}print/task`]: signedIn(({ body }) => {
    if (!PRINTERS.some(({ id }) => id === body.logicPrinterId)) throw new Refusal('打印机不存在')
    return { billNo: body.billNo }
  }),
} satisfies Area
