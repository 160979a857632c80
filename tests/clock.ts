const { TEST_DAY = '2026-05-20' } = process.env

/** All tests take place on one day, whenever they run. Workers get the difference from the process that starts them. */
export const ahead = Number(
  (process.env.TEST_CLOCK_AHEAD ??= String(Date.parse(`${TEST_DAY}T14:00`) - Date.now())),
)

/** Puts the clock of a process or a page ahead; it goes on from there. */
export function setClock(milliseconds: number) {
  const { now } = Date
  const later = () => now() + milliseconds
  Date.now = later
  globalThis.Date = new Proxy(Date, {
    construct: (date, values, made) => Reflect.construct(date, values.length ? values : [later()], made),
  })
}
