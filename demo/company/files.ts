import { randomUUID } from 'node:crypto'
import joinCode from '../pictures/joinCode.svg?raw'
import seal from '../pictures/seal.svg?raw'

interface StoredFile {
  type: string
  content: string | Uint8Array
}

const FOLDER = '/android/files/'
// Only what can't carry a script: these files are served from the app's own address.
const ACCEPTED: Record<string, string> = {
  'image/jpeg': 'jpg',
  'image/png': 'png',
  'image/gif': 'gif',
  'image/webp': 'webp',
  'video/mp4': 'mp4',
  'video/webm': 'webm',
  'video/quicktime': 'mov',
}

const poster = (ground: string, title: string, text: string, height = 844) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="640" height="${(640 * height) / 390}" viewBox="0 0 390 ${height}"
  preserveAspectRatio="xMidYMid slice" font-family="sans-serif" text-anchor="middle" fill="#fff">
  <path fill="${ground}" d="M0 0h390v${height}H0z"/>
  <circle cx="320" cy="150" r="190" opacity=".12"/><circle cx="40" cy="${height - 110}" r="230" opacity=".1"/>
  <text x="195" y="290" font-size="40" font-weight="700">${title}</text>
  <text x="195" y="340" font-size="19">${text}</text></svg>`

const PICTURES = {
  'advert-1.svg': poster('#0073df', '夏日饮品季', '整箱订货 次日送达'),
  'advert-2.svg': poster('#1bb3a1', '新品零食上架', '扫码补货 一步到位'),
  'poster-1.svg': poster('#fe2948', '生意有出路', '就找鹭航通', 682.5),
  'poster-2.svg': poster('#f7792a', '好友同行', '扫码开通 鹭航通', 682.5),
  'join-code.svg': joinCode,
  'seal.svg': seal,
}

/** Uploads carry no session, so anybody in the network can send them: beyond this the oldest make room for new ones. */
const ROOM = 500 * 1024 * 1024

/** Pictures and videos: the company's own and what phones sent, kept while the server runs. */
export class Files {
  private readonly own = new Map<string, StoredFile>(
    Object.entries(PICTURES).map(([name, content]) => [FOLDER + name, { type: 'image/svg+xml', content }]),
  )
  private readonly sent = new Map<string, StoredFile>()

  constructor(private readonly room = ROOM) {}

  /** The path of the stored file, or undefined for a kind that isn't taken. */
  save({ type, content }: StoredFile): string | undefined {
    const extension = ACCEPTED[type]
    if (!extension) return undefined
    const path = `${FOLDER}${randomUUID()}.${extension}`
    this.sent.set(path, { type, content })

    let size = [...this.sent.values()].reduce((sum, file) => sum + file.content.length, 0)
    for (const [oldest, file] of this.sent) {
      if (size <= this.room) break
      this.sent.delete(oldest)
      size -= file.content.length
    }
    return path
  }

  get(path: string): StoredFile | undefined {
    return this.own.get(path) ?? this.sent.get(path)
  }

  /** Addresses of the company's own pictures whose names begin so. */
  named(start: string): string[] {
    return [...this.own.keys()].filter((path) => path.startsWith(FOLDER + start))
  }
}
