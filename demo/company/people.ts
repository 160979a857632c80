import { randomBytes } from 'node:crypto'
import { firstDepartment } from './departments.ts'

export interface Staff {
  id: string
  userName: string
  accountName: string
  phone: string
  /** "001" owner, "003" driver, "004" salesman with a vehicle, "005" warehouse keeper, "006" office. */
  userTypeCode: string
  password: string
  mallPassword: string
  /** "A" at the desk, "B" on the phone, "C" in the chat app. */
  accountType: string
  departmentID: string
  /** Ids of the districts that he looks after. */
  areaIDs: string[]
  /** "N" once the account is cancelled. */
  isEnabled: 'Y' | 'N'
  /** Signed up with a phone number only. */
  isTrial: boolean
  mobileSettings: { isShowItemPic: string; isPrintPreview: string }
  /** The menus chosen for the home tab, as the client saved them. */
  shortcuts: unknown[]
  readMessages: Set<string>
  /** What he set for his bills and lists, by function. */
  ownSettings: Map<string, unknown>
}

// The first four are the accounts to play with.
const PEOPLE = [
  ['boss', '陈建国', '001'],
  ['sales', '林小燕', '004'],
  ['keeper', '王德福', '005'],
  ['driver', '张大勇', '003'],
  ['huangzq', '黄志强', '004'],
  ['wuyl', '吴雅丽', '004'],
  ['caijh', '蔡家豪', '004'],
  ['xumf', '许美芳', '004'],
  ['liuzy', '刘振宇', '004'],
  ['zhengxl', '郑晓玲', '004'],
  ['guowb', '郭文彬', '004'],
  ['yesz', '叶水中', '005'],
  ['suyq', '苏永全', '003'],
  ['hongtl', '洪天来', '003'],
  ['linsy', '林淑云', '006'],
  ['zhuanghm', '庄惠敏', '006'],
] as const

export const createPerson = (
  person: Pick<Staff, 'accountName' | 'userName' | 'userTypeCode' | 'phone' | 'password'>,
  id: number,
): Staff => ({
  id: String(id),
  ...person,
  mallPassword: randomBytes(12).toString('base64url'),
  accountType: person.userTypeCode === '006' ? 'A' : 'B',
  departmentID: firstDepartment(person.userTypeCode),
  areaIDs: [],
  isEnabled: 'Y',
  isTrial: false,
  mobileSettings: { isShowItemPic: 'Y', isPrintPreview: 'N' },
  shortcuts: [],
  readMessages: new Set(),
  ownSettings: new Map(),
})

export const createStaff = (password: string): Staff[] =>
  PEOPLE.map(([accountName, userName, userTypeCode], index) => {
    const phone = String(13800000001 + index)
    return createPerson({ accountName, userName, userTypeCode, phone, password }, 1001 + index)
  })
