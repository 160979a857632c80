/** What a page keeps of a photo slot; the slot leaves alone what it doesn't know. */
export interface ImageRecord {
  id: string | number | null
  enterpriseCode: string | null
  /** The kind of photo. */
  picType: string
  isRequired: string
  key: string
  /** Where the photo lies on this phone until it is uploaded; then its address. */
  localUrl: string
  /** Its address on the server. */
  remoteUrl: string
  /** The one of both to be looked at. */
  url: string
  /** Per cent. */
  progress: number
  lineNum: number
  /** "intention": taken on the visit of a prospect, without a kind. */
  from: string
  /** The shop on the photo; without a name it is the one that is being visited. */
  customerName: string
}

export const EMPTY_IMAGE: Readonly<ImageRecord> = {
  id: null,
  enterpriseCode: null,
  picType: '',
  isRequired: 'N',
  key: '',
  localUrl: '',
  remoteUrl: '',
  url: '',
  progress: 0,
  lineNum: 0,
  from: '',
  customerName: '',
}
