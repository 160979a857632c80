/*
 * Prints up to 40 demo customers of salesman 1002 with at least 10 held of material 201, and their
 * arrears.
 */
import { it } from 'vitest'
import { createDemoServer } from './server.ts'
it('x', { timeout: 60000 }, () => {
  const { company } = createDemoServer()
  const rows = company.customers.map((c) => [c.customerName, c.salesmanID, company.materials.held(c.customerID, '201'), company.book.balanceOf(c.customerID).arrearAmt] as const)
  console.log(rows.filter((r) => r[2] >= 10 && r[1] === '1002').slice(0, 40))
})
