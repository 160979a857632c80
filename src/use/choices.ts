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
  const choices = useLoaded<readonly Choice[]>(load, [], { start })
  return {
    reload: choices.reload,

    async choose(list: readonly Choice[]) {
      const offered = await hold(choices.whenRead())
      if (!offered) return
      if (!offered.length) return void toast(`没有${title}`)
      return chooseInSheet({ title, tableData: [...offered], selectDataList: [...list] })
    },

    /**
     * What a saved record names, as the field holds it; nothing when it is no longer offered. While nobody knows what is
     * offered, the record keeps its own.
     */
    async find(id?: string, text?: string): Promise<Choice[]> {
      if (!id) return []
      const offered = await choices.whenRead()
      if (offered) return offered.filter(({ value }) => isSameId(value, id))
      return text ? [{ value: id, text }] : []
    },
  }
}
