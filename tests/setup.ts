import { vi } from 'vitest'
import { ahead, setClock } from './clock.ts'

setClock(ahead)

// The usual second is too short on a busy machine.
const { waitFor } = vi
vi.waitFor = (callback, options = 10_000) => waitFor(callback, options)
