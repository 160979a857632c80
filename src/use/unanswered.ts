import { computed, shallowRef } from 'vue'
import { readStored } from '@/platform/storage'
import { writeDraft } from '@/store/drafts'

type Notes = Record<string, string>

/**
 * What was sent and had no answer, in words, for bills that lie in no cart. `record` holds one note for each `id`, which
 * says what can't be sent again unasked.
 */
export function useUnansweredIn(record: string, id: () => string) {
  const notes = shallowRef(readStored<Notes>(record) ?? {})
  return computed<string | undefined>({
    get: () => notes.value[id()],
    set(text) {
      const { [id()]: _, ...others } = readStored<Notes>(record) ?? {}
      notes.value = text ? { ...others, [id()]: text } : others
      writeDraft(record, notes.value, 'waits')
    },
  })
}
