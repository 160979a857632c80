import type { Company } from '../company.ts'
import { listed, recorded } from '../lists.ts'
import { BUSINESS, signedIn, type Area } from '../route.ts'

/** Each with the types of user that work there. */
export const DEPARTMENTS = [
  { value: 'D1', text: '业务部', types: ['004'] },
  { value: 'D2', text: '仓储部', types: ['005'] },
  { value: 'D3', text: '配送部', types: ['003'] },
  { value: 'D4', text: '办公室', types: ['001', '006'] },
]

const departments = () => DEPARTMENTS.map(({ value, text }) => ({ value, text }))

const choices = ({ staff }: Company, isAsked: (userTypeCode: string) => boolean = () => true) =>
  staff
    .filter(({ isEnabled, userTypeCode }) => isEnabled === 'Y' && isAsked(userTypeCode))
    .map(({ id, userName }) => ({ value: id, text: userName }))

export default {
  // The office works at the desk, not with the app.
  [`${BUSINESS}common/selectUserInfoComboListWithPage.html`]: listed(({ company, body }) =>
    choices(company, (type) => body.accountType !== 'B' || type !== '006'),
  ),
  [`${BUSINESS}dropDown/selectUserListForVue`]: recorded(({ company }) => choices(company)),
  [`${BUSINESS}common/selectDepartmentInfoComboList.html`]: listed(departments),
  [`${BUSINESS}dropDown/selectDepartmentDownList`]: recorded(departments),
  [`${BUSINESS}common/getSalesmanGroupDepartmentList`]: signedIn(({ company }) =>
    DEPARTMENTS.map(({ value, text, types }) => ({
      value,
      text,
      childrenList: choices(company, (type) => types.includes(type)),
    })),
  ),
} satisfies Area
