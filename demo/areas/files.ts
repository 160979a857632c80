import { anyone, BUSINESS, Plain, Refusal, signedIn, type Area } from '../route.ts'

const LARGEST = 110 * 1024 * 1024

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

export const files: Area = {
  // Older than the envelope, and without session headers: the address of the file is the whole answer.
  '/android/AcceptPictureServlet2': anyone(async ({ company, origin, body }) => {
    const { file } = body
    const path =
      file instanceof Blob && file.size <= LARGEST
        ? company.files.save({ type: file.type, content: new Uint8Array(await file.arrayBuffer()) })
        : undefined
    return new Plain(
      'application/json',
      JSON.stringify(path ? { code: 'SUCCESS', result: origin + path } : { code: 'ERROR' }),
    )
  }),
  '/android/files/*': anyone(({ company, path }) => {
    const file = company.files.get(path)
    if (!file) throw new Refusal('文件不存在', 404)
    return new Plain(file.type, file.content)
  }),

  [`${BUSINESS}print/printer/list`]: signedIn(() => PRINTERS),
  [`${BUSINESS}print/task`]: signedIn(({ body }) => {
    if (!PRINTERS.some(({ id }) => id === body.logicPrinterId)) throw new Refusal('打印机不存在')
    return { billNo: body.billNo }
  }),
}
