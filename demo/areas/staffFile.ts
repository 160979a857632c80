/*
 * Answers the requests that list and change user accounts, departments and warehouses, as a table
 * from request path to handler. Reading needs only a signed-in user, while every change goes
 * through withRight, which checks one button of a menu before the handler runs. The handlers
 * change the company's own objects in place, so staff and warehouses keep their identity across
 * edits. Who uses a vehicle is written only on the warehouse, as salesmanID, and giveVehicle keeps
 * that link single for account and warehouse edits alike. A password reset takes two calls in
 * order: selectNewPassword draws and remembers a password, then resetPassword applies it.
 */
import { randomInt } from 'node:crypto'
import type { Company } from '../company.ts'
import { mayPress } from '../company/menus.ts'
import { createPerson, type Staff } from '../company/people.ts'
import { createWarehouses, WAREHOUSE_TYPES, type Warehouse } from '../company/warehouses.ts'
import { found, idsIn, pageOf, search } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

/** The files of people, departments and warehouses. */

const [USERS, HOUSES, DEPARTMENTS] = [8, 9, 11]
/**
 * These are the only codes that saveUser accepts. The client gets them in this order, and an
 * account with another code shows an empty type name.
 */
const TYPES = [
  { value: '001', text: '老板' },
  { value: '003', text: '司机' },
  { value: '004', text: '业务员' },
  { value: '005', text: '库管' },
  { value: '006', text: '文员' },
]
/**
 * Only null and undefined become an empty string; 0 becomes '0'. Ids from a body can thus be
 * compared with stored string ids even when they arrive as numbers: 12 finds '12'.
 */
const text = (value: unknown) => String(value ?? '')

/** Answers whoever may press this button of a menu. */
const withRight = (menu: number, button: string, handle: (call: UserCall) => unknown) =>
  signedIn((call) => {
    // This is thrown before the handler starts, so a refused call changes nothing. The button's
    // label is both what mayPress checks and part of the message.
    if (!mayPress(call, menu, button)) throw new Refusal(`您没有${button}的权限`)
    return handle(call)
  })

/**
 * Refuses instead of returning undefined, so callers can change the result at once. It returns the
 * stored account itself, not a copy.
 */
function personWith({ staff }: Company, id: unknown): Staff {
  const person = staff.find((each) => each.id === text(id))
  if (!person) throw new Refusal('该用户已不存在')
  return person
}
/**
 * Accounts carry no vehicle field, so the link is looked up from the warehouse side. The first
 * match is enough because giveVehicle leaves a person at most one.
 */
const vehicleOf = ({ warehouses }: Company, { id }: Staff) =>
  warehouses.find(({ salesmanID }) => salesmanID === id)
const typeName = ({ userTypeCode }: Staff) => TYPES.find(({ value }) => value === userTypeCode)?.text ?? ''

/** What a reset will give each account, as it was shown. */
const passwords = new WeakMap<Staff, string>()

/**
 * Names of the department, districts and vehicle are looked up at each request, so a renamed one
 * shows at once. Links that lead nowhere give empty strings, and the districts go out as JSON text
 * rather than as a nested list.
 */
function userFile(company: Company, person: Staff) {
  const vehicle = vehicleOf(company, person)
  const areas = company.districts.filter(({ id }) => person.areaIDs.includes(id))
  return {
    ...{ userName: person.userName, accountName: person.accountName, phone: person.phone },
    ...{ accountType: person.accountType, isEnabled: person.isEnabled },
    ...{ sysUserTypeID: person.userTypeCode, userTypeDesc: typeName(person) },
    domainID: JSON.stringify(areas.map(({ id, domainDesc }) => ({ value: id, text: domainDesc }))),
    departmentID: person.departmentID,
    departmentName:
      company.departments.list.find(({ id }) => id === person.departmentID)?.departmentName ?? '',
    warehouseID: vehicle?.warehouseID ?? '',
    warehouseName: vehicle?.warehouseName ?? '',
  }
}

/** A vehicle has one user, and a user one vehicle. */
function giveVehicle({ warehouses }: Company, person: Staff, warehouseID: string) {
  // One pass settles both sides. If A belongs to '1' and B to '2', giving A to person '2' sets A
  // to '2' and B to ''; person '1' is left without a vehicle. A warehouseID that matches no
  // warehouse only takes the person's vehicle away.
  for (const house of warehouses) {
    if (house.warehouseID === warehouseID) house.salesmanID = person.id
    else if (house.salesmanID === person.id) house.salesmanID = ''
  }
}

/**
 * Creates an account, or changes former when it is given. All refusals come before the first
 * write, so a refused form leaves no half-saved account. The form must be complete on an edit too:
 * a phone, account type or department left out is stored as empty.
 */
function saveUser({ company, body }: UserCall, former?: Staff) {
  const { userName, accountName, phone, sysUserTypeID } = body
  if (!userName || !accountName) throw new Refusal('员工名和登录名不能为空')
  if (!TYPES.some(({ value }) => value === sysUserTypeID)) throw new Refusal('请选择用户类型')
  // The account being edited is skipped by identity, so it may keep its own name and phone. Phones
  // are compared only when one is given, which lets several accounts go without.
  const isTaken = (person: Staff) =>
    person !== former && (person.accountName === accountName || (!!phone && person.phone === phone))
  if (company.staff.some(isTaken)) throw new Refusal('登录名或电话已被使用')
  const facts = {
    ...{ userName: text(userName), accountName: text(accountName), phone: text(phone) },
    userTypeCode: text(sysUserTypeID),
  }
  const [owner] = company.staff
  // One above the highest id, not the length of the list: ids 1, 2 and 7 give 8. The list must
  // hold at least one account and only numeric ids, because Math.max of nothing is -Infinity and
  // one NaN spoils the result.
  const id = Math.max(...company.staff.map((person) => Number(person.id))) + 1
  // A new account begins with the password that all made-up ones have.
  const person = former ?? createPerson({ ...facts, password: owner!.password }, id)
  // Writes into the existing object instead of replacing it. The remembered passwords are keyed by
  // that object, and updateEnabled compares it with the signed-in user.
  Object.assign(person, facts, {
    accountType: text(body.accountType),
    departmentID: text(body.departmentID),
    areaIDs: idsIn(body.domainID),
  })
  if (!former) company.staff.push(person)
  // Runs on edits as well, so a form that names no warehouse releases the vehicle that the person
  // had.
  giveVehicle(company, person, text(body.warehouseID))
}

const houseWith = ({ warehouses }: Company, id: unknown): Warehouse => {
  const house = warehouses.find(({ warehouseID }) => warehouseID === text(id))
  if (!house) throw new Refusal('该仓库已不存在')
  return house
}
/**
 * The order matters: saveWarehouse takes positions 1 to 3 (volume, loadWeight and oilWear) as the
 * fields that must be numeric. A new field belongs at the end, or that slice must change with it.
 */
const HOUSE_TEXTS = [
  'driverNumber',
  'volume',
  'loadWeight',
  'oilWear',
  'phone',
  'warehouseAddr',
  'remark',
] as const

function saveWarehouse({ company, body }: UserCall, former?: Warehouse) {
  // The cast checks nothing at run time; the lookup in WAREHOUSE_TYPES below is what turns unknown
  // types away.
  const type = text(body.warehouseType) as keyof typeof WAREHOUSE_TYPES
  if (!body.warehouseName) throw new Refusal('仓库名称不能为空')
  if (!(type in WAREHOUSE_TYPES)) throw new Refusal('请选择仓库类型')
  // Empty or missing values count as 0 and pass, '12.5' passes, and 'abc' becomes NaN and is
  // refused. The values are still stored as text.
  if (HOUSE_TEXTS.slice(1, 4).some((field) => Number.isNaN(Number(body[field] || 0))))
    throw new Refusal('体积、载重和油耗必须是数字')
  const id = Math.max(...company.warehouses.map(({ warehouseID }) => Number(warehouseID))) + 1
  // A new warehouse starts from a copy of the first generated one, which fills the fields that the
  // form doesn't have. Its id and user are replaced so that it shares neither with the pattern.
  const house = former ?? { ...createWarehouses([])[0]!, warehouseID: String(id), salesmanID: '' }
  // Takes only 'Y' or 'N' and otherwise the fallback. That is 'Y' for isEnabled, but the
  // warehouse's present value for isOverInv and isOverOut.
  const flag = (value: unknown, otherwise: 'Y' | 'N') => (value === 'Y' || value === 'N' ? value : otherwise)
  // Without this flag the coordinates are left out of the assignment altogether, so an ordinary
  // edit keeps the stored place.
  const isPlaced = body.newLocation === 'Y'
  Object.assign(house, {
    ...Object.fromEntries(HOUSE_TEXTS.map((field) => [field, text(body[field])])),
    warehouseName: text(body.warehouseName),
    warehouseType: type,
    isEnabled: flag(body.isEnabled, 'Y'),
    isOverInv: flag(body.isOverInv, house.isOverInv),
    isOverOut: flag(body.isOverOut, house.isOverOut),
    ...(isPlaced && { longitude: text(body.longitude), latitude: text(body.latitude) }),
  })
  if (!former) company.warehouses.push(house)
  // Only type 'C' can have a user; for other types this is false and the named salesman is
  // ignored.
  const person = type === 'C' && company.staff.find((each) => each.id === text(body.salesmanID))
  // Cleared first, so that a warehouse with no known salesman, or one that is no longer of type
  // 'C', ends without a user. giveVehicle then sets the new one and releases any other vehicle of
  // that person.
  house.salesmanID = ''
  if (person) giveVehicle(company, person, house.warehouseID)
}

const MOBILE = '/Account/userDefineMobile/'
const VUE = '/Account/userDefineVue/'
const PROFILE = `${BUSINESS}mobileUserProfile/`
const DEPARTMENT = `${BUSINESS}Account/departmentDefineVue/`
const HOUSE = `${BUSINESS}wareHouseDefineVue/`

export default {
  [`${PROFILE}selectInvOutList`]: signedIn(({ company, body }) => {
    const isFound = search(body.keyWords)
    const [departments, types] = [idsIn(body.departmentID), idsIn(body.sysUserTypeID)]
    // A filter that is left empty lets everyone through, while trial accounts never appear.
    // Filtering comes before paging, so that pages are cut from the matches.
    const people = company.staff.filter(
      (person) =>
        !person.isTrial &&
        isFound(person.userName, person.accountName, person.phone) &&
        (!body.isEnabled || person.isEnabled === body.isEnabled) &&
        (!departments.length || departments.includes(person.departmentID)) &&
        (!types.length || types.includes(person.userTypeCode)),
    )
    return pageOf(people, body).map((person) => ({
      ...{ id: person.id, value: person.id, text: person.userName, userName: person.userName },
      ...{ userTypeDesc: typeName(person), phone: person.phone, isEnabled: person.isEnabled },
    }))
  }),
  [`${VUE}selectUserTypeForNewMobile.html`]: signedIn(() => TYPES),
  [`${VUE}selectUserByIDForNewMobile.html`]: signedIn(({ company, body }) =>
    userFile(company, personWith(company, body.userID)),
  ),
  ['/Account/departmentDefineVue/queryDepartmentForNewMobile.html']: signedIn(
    ({ company }) => company.departments.choices,
  ),
  [`${MOBILE}addUserForNewMobile.html`]: withRight(USERS, '添加', (call) => saveUser(call)),
  [`${MOBILE}updateUserForNewMobile.html`]: withRight(USERS, '编辑', (call) =>
    saveUser(call, personWith(call.company, call.body.id)),
  ),
  [`${PROFILE}updateEnabled`]: withRight(USERS, '作废', ({ company, sessions, user, body }) => {
    const person = personWith(company, body.id)
    // Applies whatever isEnabled asks for, so nobody can change this flag on their own account.
    if (person === user) throw new Refusal('不能作废自己的账号')
    // Anything other than 'N' enables the account. Sessions are ended only when it is disabled.
    person.isEnabled = body.isEnabled === 'N' ? 'N' : 'Y'
    if (person.isEnabled === 'N') sessions.end(person)
  }),
  [`${PROFILE}selectNewPassword`]: withRight(USERS, '编辑', ({ company, body }) => {
    // The upper bound is exclusive, so the number runs from 100000 to 999999 and always has six
    // digits.
    const password = String(randomInt(100_000, 1_000_000))
    // Nothing changes on the account yet. Asking again overwrites the remembered value, so only
    // the password shown last can be applied.
    passwords.set(personWith(company, body.id), password)
    return password
  }),
  [`${PROFILE}resetPassword`]: withRight(USERS, '编辑', ({ company, sessions, body }) => {
    const person = personWith(company, body.id)
    const password = passwords.get(person)
    if (!password) throw new Refusal('请先查看新密码')
    person.password = password
    // Forgetting the password makes it good for one reset; the next needs a fresh
    // selectNewPassword, or it is refused.
    passwords.delete(person)
    sessions.end(person)
  }),
  ['/Account/wareHouseDefine/selectWarehouseForNewMobile.html']: signedIn(({ company, body }) =>
    company.warehouses
      .filter(
        ({ warehouseType, salesmanID }) =>
          warehouseType === 'C' && (body.isAllVehicleWarehouse !== 'Y' || !salesmanID),
      )
      .map(({ warehouseID, warehouseName, salesmanID }) => ({
        ...{ warehouseID, warehouseName },
        salesmanName: company.staff.find(({ id }) => id === salesmanID)?.userName ?? '',
      })),
  ),
  ['/Account/domainDefine/getDomainListForNewMobile.html']: signedIn(({ company }) =>
    company.districts.map(({ id, domainDesc }) => ({ value: id, text: domainDesc })),
  ),

  [`${DEPARTMENT}selectDepartment.html`]: signedIn(({ company, body }) =>
    found(company.departments.choices, body).map((choice) => ({
      ...choice,
      id: choice.value,
      departmentName: choice.text,
    })),
  ),
  [`${DEPARTMENT}selectDepartmentUserAndBrands.html`]: signedIn(({ company, body }) => {
    const { id, brandIDs } = company.departments.with(body.departmentID)
    return {
      brands: company.brands
        .filter(({ value }) => brandIDs.includes(value))
        .map(({ value, text: name }) => ({ id: value, name })),
      users: company.departments
        .membersOf(id)
        .map((person) => ({ id: person.id, userName: person.userName })),
    }
  }),
  [`${DEPARTMENT}addDepartment.html`]: withRight(DEPARTMENTS, '添加', ({ company, body }) => {
    // The department is saved first because its id is needed to assign the users.
    const { id } = company.departments.save(text(body.departmentName), idsIn(body.brandID))
    company.departments.assign(idsIn(body.userID), id)
  }),
  [`${DEPARTMENT}updateDepartment.html`]: withRight(DEPARTMENTS, '编辑', ({ company, body }) => {
    // Changes the name and brands only; members are moved by the two userRelation requests below.
    company.departments.save(text(body.departmentName), idsIn(body.brandID), text(body.departmentID))
  }),
  [`${DEPARTMENT}userRelationDepartment.html`]: withRight(DEPARTMENTS, '编辑', ({ company, body }) => {
    company.departments.assign(idsIn(body.userID), company.departments.with(body.departmentID).id)
  }),
  [`${DEPARTMENT}removeUserRelationDepartment.html`]: withRight(DEPARTMENTS, '编辑', ({ company, body }) =>
    company.departments.assign(idsIn(body.userID), ''),
  ),
  [`${DEPARTMENT}deleteDepartment.html`]: withRight(DEPARTMENTS, '编辑', ({ company, body }) =>
    company.departments.remove(text(body.departmentID)),
  ),

  [`${HOUSE}wareHouseDetail.html`]: signedIn(({ company, body }) => {
    const house = houseWith(company, body.id)
    return {
      ...house,
      warehouseTypeStr: WAREHOUSE_TYPES[house.warehouseType],
      salesmanName: company.staff.find(({ id }) => id === house.salesmanID)?.userName ?? '',
    }
  }),
  [`${HOUSE}addWareHouse.html`]: withRight(HOUSES, '添加', (call) => saveWarehouse(call)),
  [`${HOUSE}updateWareHouse.html`]: withRight(HOUSES, '编辑', (call) =>
    saveWarehouse(call, houseWith(call.company, call.body.id)),
  ),
} satisfies Area
