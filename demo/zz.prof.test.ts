/*
 * Samples the CPU while three companies give their books, and prints the 25 functions and 25 lines
 * with the largest shares of the samples.
 */
import { Session } from 'node:inspector/promises'
import { it } from 'vitest'
import { Company } from './company.ts'
it('profiles', { timeout: 60000 }, async () => {
  // A first book before the profiler starts keeps one-time loading out of the samples.
  new Company('x').book
  const s = new Session(); s.connect()
  await s.post('Profiler.enable'); await s.post('Profiler.setSamplingInterval', { interval: 500 }); await s.post('Profiler.start')
  for (let i = 0; i < 3; i++) new Company('x').book
  const { profile } = await s.post('Profiler.stop')
  const self = new Map<string, number>(), lines = new Map<string, number>()
  let total = 0
  for (const n of profile.nodes as any[]) {
    const f = n.callFrame.url.split('/').pop()
    const k = `${n.callFrame.functionName} ${f}:${n.callFrame.lineNumber}`
    // A function has a node for each call path, so its hits are added up.
    self.set(k, (self.get(k) ?? 0) + n.hitCount); total += n.hitCount
    for (const { line, ticks } of n.positionTicks ?? []) lines.set(`${f}:${line}`, (lines.get(`${f}:${line}`) ?? 0) + ticks)
  }
  // 30 of 1200 ticks give 2.5%.
  const top = (m: Map<string, number>) => [...m].sort((a, b) => b[1] - a[1]).slice(0, 25).map(([k, v]) => `${((v / total) * 100).toFixed(1)}% ${k}`).join('\n')
  console.log(total, '\n' + top(self) + '\n--\n' + top(lines))
  const { writeFileSync } = await import('node:fs')
})
