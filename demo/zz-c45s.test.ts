/*
 * Importing the module runs it, with 200 seconds to finish.
 */
import { test } from 'vitest'
test('x', { timeout: 200000 }, async () => { await import('/tmp/c45s/m.mjs') })
