/*
 * Opens the list of production dates and checks whether its item shows the stock or "**".
 */
import { createApp, nextTick } from 'vue'
import { expect, test } from 'vitest'
import { writeStored } from '@/platform/storage'
import DateField from './DateField.vue'

test.each([
  ['hidden', false, '2026-05-01 **'],
  ['told to everybody', true, '2026-05-01 8箱'],
])('stock that is %s stands so beside its production date', async (_, isStockOpen, text) => {
  // Both cases store the same setting, so isStockOpen alone makes the difference.
  writeStored('power', { isAllowShowVehicleInv: 'N' })
  const root = document.createElement('div')
  const dates = [{ productionDate: '2026-05-01', availableQty: 8, availableQtyFormat: '8箱' }]
  createApp(DateField, { dates, isStockOpen }).mount(root)
  root.querySelector('button')!.click()
  // What the click changes is rendered at the next flush.
  await nextTick()
  expect(root.querySelector('li')!.textContent).toBe(text)
})
