/*
 * Answers which menus and buttons a user's type may use, and reads or replaces the shortcuts kept
 * on the user.
 */
import { buttonRights, menuRights } from '../company/menus.ts'
import { ACCOUNT, BUSINESS, fromJson, Refusal, signedIn, type Area } from '../route.ts'

export default {
  [`${ACCOUNT}getUserMenuAuth.html`]: signedIn(({ company, user }) =>
    menuRights(user.userTypeCode, company.settings),
  ),
  [`${BUSINESS}userDefineVue/selectButtonsByMenu.html`]: signedIn(({ user, body }) =>
    buttonRights(user.userTypeCode, Number(body.menuID)),
  ),

  [`${BUSINESS}sys/user/selectUserMenuAuth`]: signedIn(({ user }) => user.shortcuts),
  [`${BUSINESS}sys/user/addUserMenuAuth`]: signedIn(({ user, body }) => {
    const chosen = fromJson(body.menuContent)
    // Checked before the assignment, so a refused choice keeps the former shortcuts. An empty list
    // is accepted.
    if (!Array.isArray(chosen) || chosen.length > 8) throw new Refusal('最多只能选择八个')
    user.shortcuts = chosen
  }),
} satisfies Area
