/*
 * Builds ten companies one after another and prints the CPU time that each took to give its book,
 * then the size of the last book.
 */
import { it } from 'vitest'
import { Company } from './company.ts'
it('measures', { timeout: 60000 }, () => {
  const times: number[] = []
  for (let i = 0; i < 10; i++) {
    const c = new Company('x')
    const t1 = process.cpuUsage()
    const b = c.book
    // cpuUsage counts microseconds: 43600 becomes 44 ms.
    times.push(Math.round(process.cpuUsage(t1).user / 1000))
    if (i < 9) continue
    let n = 0,
      l = 0
    for (const bills of b.byDate.values()) {
      n += bills.length
      for (const x of bills) l += x.lines.length
    }
    // gc is there only under --expose-gc.
    globalThis.gc?.()
    console.log(
      'book cpu ms',
      times.join(' '),
      'bills',
      n,
      'lines',
      l,
      'heap MB',
      Math.round(process.memoryUsage().heapUsed / 1e6),
    )
  }
})
