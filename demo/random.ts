/** Random numbers that are the same at every start: a demo company that one can get to know. */
export class Random {
  constructor(private seed: number) {}

  /** From 0 up to, but not, 1 (mulberry32). */
  next(): number {
    this.seed = (this.seed + 0x6d2b79f5) | 0
    let t = Math.imul(this.seed ^ (this.seed >>> 15), 1 | this.seed)
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296
  }

  /** Numbers of their own for what may need more or fewer: these here go on as if it had needed none. */
  branch(): Random {
    return new Random(this.next() * 4294967296)
  }

  /** A whole number; both ends can come. */
  int(from: number, to: number): number {
    return from + Math.floor(this.next() * (to - from + 1))
  }

  pick<T>(list: readonly T[]): T {
    return list[Math.floor(this.next() * list.length)]!
  }

  chance(probability: number): boolean {
    return this.next() < probability
  }
}
