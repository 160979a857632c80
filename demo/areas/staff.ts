/*
 * Offers staff and departments as value and text pairs for the app's pickers. The same choices are
 * wrapped in the different answer shapes its lists expect, and one route nests the staff under
 * their departments.
 */
import type { Company } from '../company.ts'
import type { Staff } from '../company/people.ts'
import { listed, recorded } from '../lists.ts'
import { BUSINESS, signedIn, type Area } from '../route.ts'

/**
 * People who aren't enabled never appear; a caller can only narrow the list further.
 */
const choices = ({ staff }: Company, isAsked: (person: Staff) => boolean = () => true) =>
  staff
    .filter((person) => person.isEnabled === 'Y' && isAsked(person))
    .map(({ id, userName }) => ({ value: id, text: userName }))

/**
 * The user type '006' is left out only when accountType is 'B'. A department without enabled staff
 * still appears, with an empty childrenList.
 */
export default {
  // The office works at the desk, not with the app.
  [`${BUSINESS}common/selectUserInfoComboListWithPage.html`]: listed(({ company, body }) =>
    choices(company, ({ userTypeCode }) => body.accountType !== 'B' || userTypeCode !== '006'),
  ),
  [`${BUSINESS}dropDown/selectUserListForVue`]: recorded(({ company }) => choices(company)),
  [`${BUSINESS}common/selectDepartmentInfoComboList.html`]: listed(
    ({ company }) => company.departments.choices,
  ),
  [`${BUSINESS}dropDown/selectDepartmentDownList`]: recorded(({ company }) => company.departments.choices),
  [`${BUSINESS}common/getSalesmanGroupDepartmentList`]: signedIn(({ company }) =>
    company.departments.choices.map(({ value, text }) => ({
      value,
      text,
      childrenList: choices(company, ({ departmentID }) => departmentID === value),
    })),
  ),
} satisfies Area
