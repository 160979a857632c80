/*
 * Likes, new comments and deletions are sent to the server and then copied into the rows already
 * on screen. Rows are replaced, not mutated, so a record is found again by its billNo. When a
 * request fails, the list is renewed and searched for the wanted result: if it is there, the
 * action counts as done, otherwise the error goes on to the sender.
 */
import {
  commentOnVisit,
  deleteComment,
  likeVisit,
  type VisitComment,
  type VisitRecord,
} from '@/api/visitReports'
import { toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import { openOverlay } from '@/runtime/overlay'
import { readUser } from '@/store/session'
import type { PagedList } from '@/use/pagedList'
import { useSend } from '@/use/send'
import CommentBox from './CommentBox.vue'

/** What the owner says to visits. The list shows it without being read anew. */
export function useReactions(visits: PagedList<VisitRecord>) {
  const recordOf = ({ billNo }: VisitRecord) => visits.rows.find((row) => row.billNo === billNo)
  const commentsOn = (visit: VisitRecord) => recordOf(visit)?.commentList ?? []
  // Builds a new array with a new object for the matching row; a visit that has left the list
  // changes nothing.
  const change = (visit: VisitRecord, fields: Partial<VisitRecord>) =>
    (visits.rows = visits.rows.map((row) => (row.billNo === visit.billNo ? { ...row, ...fields } : row)))
  /** Without a good answer the server's list tells whether it was done all the same. */
  const orFound = (isDone: () => boolean) => async (error: unknown) => {
    // isDone reads visits.rows, so it can judge only after the renewal has ended.
    await visits.renew()
    if (!isDone()) throw error
    // In place of the request client's word about the lost answer.
    toast('')
  }

  const { send } = useSend({ back: 0 })

  const like = (visit: VisitRecord) =>
    send(
      async () => {
        // Fixed before the request, so the check after a failure compares with the same goal: 'Y'
        // becomes 'N', anything else becomes 'Y'.
        const isLike = visit.isLike === 'Y' ? 'N' : 'Y'
        await likeVisit({ billNo: visit.billNo, isLike }).then(
          () => change(visit, { isLike, ...(isLike === 'Y' && { likePeople: readUser()?.userName }) }),
          orFound(() => recordOf(visit)?.isLike === isLike),
        )
      },
      { success: '' },
    )

  const comment = (visit: VisitRecord) =>
    openOverlay(CommentBox, {
      send: (commentContent: string) =>
        send(
          async () => {
            // Taken before sending: if 2 comments have become 3 after a failure, the comment
            // counts as sent.
            const before = commentsOn(visit)
            await commentOnVisit({ billNo: visit.billNo, commentContent }).then(
              (added) => change(visit, { commentList: [added, ...before] }),
              orFound(() => commentsOn(visit).length > before.length),
            )
          },
          { success: '评论成功' },
        ),
    })

  const removeComment = (visit: VisitRecord, { valueId }: VisitComment) =>
    confirm({
      title: '操作',
      text: '确定要删除该评论么？',
      closeOnOverlay: false,
      async run() {
        // A function, as a renewal may replace the list in between. After a failure, 3 left of 3
        // means that the comment is gone, 2 of 3 that it still stands.
        const others = () => commentsOn(visit).filter((each) => each.valueId !== valueId)
        await deleteComment(valueId).then(
          () => change(visit, { commentList: others() }),
          orFound(() => others().length === commentsOn(visit).length),
        )
        toast('删除成功')
      },
    })

  return { like, comment, removeComment }
}
