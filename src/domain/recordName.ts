/** What the names of customers and suppliers are written with; chains have "_" and "." in theirs. */
const NAME = /^[\u4e00-\u9fa5A-Za-z0-9()（）_.*]+$/

export const isRecordName = (name: string) => NAME.test(name)

/** What is wrong with a name, if anything. `noun`: what the record is called. */
export function nameComplaint(name: string | undefined, noun: string): string | undefined {
  if (!name) return `请输入${noun}名称`
  if (!isRecordName(name)) return `请输入正确的${noun}名称`
}
