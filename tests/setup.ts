import { ahead, setClock } from './clock.ts'

setClock(ahead)
