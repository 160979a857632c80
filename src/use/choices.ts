import type { Choice } from '@/domain/choice'
import { isSameId } from '@/domain/values'
import { toast } from '@/platform/feedback'
import { hold } from '@/runtime/waiting'
import { chooseInSheet } from './chooseInSheet'
import { useLoaded } from './loaded'

/**
 * A short list of the server for a field of a form. One that didn't come is asked for again with a tap on the field.
 * `start`: "manual" where the list depends on the record, which has still to come.
 */
export function useChoices(
  title: string,
  load: () => Promise<readonly Choice[]>,
  { start = 'auto' as 'auto' | 'manual' } = {},
) {
  const choices = useLoaded<readonly Choice[]>(load, [], { start: 'manual' })
  let loading = start === 'auto' ? choices.reload() : Promise.resolve(false)
  return {
    reload: () => (loading = choices.reload()),

    async choose(list: readonly Choice[]) {
      if (!(await hold(loading.then((isThere) => isThere || (loading = choices.reload()))))) return
      if (!choices.value.length) return void toast(`没有${title}`)
      return chooseInSheet({ title, tableData: [...choices.value], selectDataList: [...list] })
    },

    /** What a saved bill names by its id, as the field holds it; nothing when it is no longer offered. */
    async find(id: unknown): Promise<Choice[]> {
      await loading
      return id ? choices.value.filter(({ value }) => isSameId(value, id)) : []
    },
  }
}
