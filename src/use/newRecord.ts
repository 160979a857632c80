import { toValue, watch, type Ref } from 'vue'
import { isRefusal, SessionLost } from '@/common/request'
import { toast } from '@/platform/feedback'
import { readStored } from '@/platform/storage'
import { onUnload, usePage } from '@/runtime/page'
import { writeDraftIn } from '@/store/drafts'
import { readUser } from '@/store/session'
import { mayGoAgain, sendNoted, useUnansweredIn } from './unanswered'

interface NewRecord<T> {
  /** Its drafts are stored there, each under an id of its own. */
  key: string
  /** What the user calls it. After a lost answer he may be asked about it another day: a file is called by its name. */
  name: string | (() => string)
  /** The shop, agreement or saved bill that it belongs to; a new file stands alone. */
  about?(): string | undefined
  /** All that has been filled in so far. */
  typed(): T
  /** Opens the list where it stands once it is saved. */
  look(): unknown
  /** What that list is called, where the record's name doesn't tell. */
  listedIn?: string
  /** Tells who lists such records that there may be a new one; without it the opener hears "uploadPage". */
  tell?(): void
}

/**
 * A record that is being filled in. A killed app and an ended session lose nothing of it; who closes the page drops what
 * he typed. After a lost answer it may have been saved: the user is asked before another one goes that is about the same.
 */
export function useNewRecord<T>({ key, name, about, typed, look, listedIn, ...others }: NewRecord<T>) {
  const { channel } = usePage()
  const { tell = () => channel.emit('uploadPage') } = others
  // Drafts on phones lie under these ids already.
  const user = readUser()?.id
  const ownId = (id = '') => `${user}/${id}`

  /** Where its draft lies, once it has begun. */
  let place: string | undefined
  const keep = (draft?: T) => void (place !== undefined && writeDraftIn(key, place, draft, 'waits'))
  watch(typed, (now) => keep(now))

  function drop() {
    keep()
    place = undefined
  }
  onUnload((isSessionOver) => isSessionOver || drop())

  async function send(
    call: () => Promise<unknown>,
    sent: string,
    unanswered: Ref<string | undefined>,
  ): Promise<unknown> {
    if (unanswered.value) {
      const answer = await mayGoAgain(unanswered.value, listedIn)
      if (answer === false) void look()
      if (!answer) return false
    }
    try {
      await sendNoted(unanswered, sent, call)
    } catch (error) {
      // When the session has ended, nobody is there to ask; somebody else may have signed in.
      if (isRefusal(error) || error instanceof SessionLost) throw error
      // In place of the request client's short word.
      toast('')
      tell()
      return send(call, sent, unanswered)
    }
    unanswered.value = undefined
    drop()
  }

  const find = (id: string): T | undefined => readStored<Record<string, T>>(key)?.[ownId(id)]
  return {
    /** Answers what was typed there before the app was killed. `id`: the shop or agreement, or what is copied. */
    begin(id = '') {
      place = ownId(id)
      return find(id)
    },
    /** What another one holds. */
    find,
    /** It belongs to another shop now. */
    move(id: string) {
      drop()
      place = ownId(id)
      keep(typed())
    },
    drop,
    /** Answers false when the user would rather not send it again. */
    async save(call: () => Promise<unknown>) {
      // What is filled in, and for whom, may change while it is on its way.
      const id = `${key}/${ownId(about?.())}`
      return send(
        call,
        toValue(name),
        useUnansweredIn('unansweredRecords', () => id),
      )
    },
  }
}
