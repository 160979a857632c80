import { anyone, Plain, Refusal, type Area } from '../route.ts'

const LARGEST = 110 * 1024 * 1024

export default {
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
} satisfies Area
