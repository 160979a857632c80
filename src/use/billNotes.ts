/*
 * Builds two menu operations for `useBill`, both of which end by reading the bill anew. A remark
 * goes straight from its dialog to the server; pictures are chosen, shown in a dialog, uploaded,
 * and then added to the bill by their addresses.
 */
import { addPictures, addRemark, type BillId } from '@/api/bills'
import NoteDialog from '@/components/bill/NoteDialog.vue'
import PicturesDialog from '@/components/bill/PicturesDialog.vue'
import { showLoading } from '@/platform/feedback'
import type { LocalFile } from '@/platform/media'
import { openOverlay } from '@/runtime/overlay'
import type { Operations } from './bill'
import { choosePhotos } from './photos'
import { useUploads } from './upload'

const MOST = 9

/** What can be added to any saved bill, whatever its status: a remark, and pictures. */
export function useBillNotes(id: () => BillId): Operations<object> {
  const { uploadAll } = useUploads()
  /** Chosen, but not stored yet: the next attempt begins with them. */
  let pictures: LocalFile[] = []

  async function upload() {
    // A failed upload gives undefined, and the loading sign goes away either way.
    const closeLoading = showLoading('图片上传中...')
    // The user has been told.
    return uploadAll(pictures)
      .catch(() => undefined)
      .finally(closeLoading)
  }

  return {
    追加备注: {
      async run() {
        const text = await openOverlay<string>(NoteDialog, {})
        return text ? addRemark(id(), text) : false
      },
      success: '追加成功',
      then: 'reload',
    },
    追加附件: {
      async run() {
        // With 5 pictures kept there is room for 4; with 9 there is none, and the chooser is
        // skipped.
        const room = MOST - pictures.length
        const picked = room ? await choosePhotos({ count: room }) : []
        // Choosing nothing ends the tap, but what was kept stays for the next one.
        if (room && !picked.length) return false
        pictures =
          (await openOverlay<LocalFile[]>(PicturesDialog, { pictures: [...pictures, ...picked] })) ?? []
        const addresses = pictures.length ? await upload() : undefined
        // `pictures` is left as it is here, so a failed upload can be tried again.
        if (!addresses) return false
        pictures = []
        return addPictures(id(), addresses)
      },
      success: '追加成功',
      then: 'reload',
    },
  }
}
