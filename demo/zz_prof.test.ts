/*
 * Times three rounds of creating a demo server, getting its company's book and asking that for
 * bills.
 */
import { it } from 'vitest'
import { createDemoServer } from './server.ts'
it('prof', () => {
  for (let i = 0; i < 3; i++) {
    const t = performance.now()
    const { company } = createDemoServer()
    const t1 = performance.now()
    company.book
    const t2 = performance.now()
    company.book.billsWith('300001')
    console.log('PROF', t1 - t, t2 - t1, performance.now() - t2)
  }
})
