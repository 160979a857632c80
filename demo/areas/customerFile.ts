/*
 * Reads, adds, changes and lists customers for two sets of routes that share the same handlers. A
 * form passes through typed, which checks it and turns it into the fields of a customer; add puts
 * these into a new record, while update lays them over the existing one. fileOf goes the other way
 * and builds the client's view from the customer, its districts, its unit, its visits and the
 * ledger. Records are changed in place in company.customers, so the next read or list shows the
 * change.
 */
import { offsetDistance } from '../../src/domain/distance.ts'
import type { Company } from '../company.ts'
import { newCustomer, PRICE_PLANS, type Customer } from '../company/customers.ts'
import { customersMatching } from '../company/customersMatching.ts'
import { payerOf, unitOf } from '../company/units.ts'
import { amongQuoted, found, pageOf } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'
import { distanceText } from './customers.ts'

const text = (value: unknown) => String(value ?? '')
const LICENCE = { typeCode: '001', typeName: '营业执照' }
/** What no name may hold. */
const FORBIDDEN = `'"\\<>&%`

/** The whole file of a customer. */
function fileOf(company: Company, customer: Customer) {
  const { customerTypes, districts, book, ledger } = company
  const unit = unitOf(company, customer.customerID)
  // The fields named here are sent under another name or in another form. What remains in file
  // goes out as it is, so a field added to Customer reaches the client unless it is taken out
  // here.
  const { customerID, customerTypeName, contacts, contactNumber, domainID, createDate, licence, ...file } =
    customer
  // A customer holds one district id, which may be a big or a small one. If '1002' has the parent
  // '10', the file gets domainID '10' and smallDomainID '1002'; for a customer directly under '10'
  // the small fields are empty.
  const area = districts.find(({ id }) => id === domainID)!
  const big = area.parentId ? districts.find(({ id }) => id === area.parentId)! : area
  const [small] = area.parentId ? [area] : []
  // The order of the spreads matters: entries named below replace those of file, and the ledger
  // comes last and replaces both. A customer without a ledger entry adds nothing, as undefined may
  // be spread.
  return {
    ...file,
    id: customerID,
    classifyID: customerTypes.find((type) => type.text === customerTypeName)?.value ?? '',
    classifyName: customerTypeName,
    boss: contacts,
    phoneNumber: contactNumber,
    domainID: big.id,
    domainDesc: big.domainDesc,
    smallDomainID: small?.id ?? '',
    smallDomainDesc: small?.domainDesc ?? '',
    itemcodePriceName:
      PRICE_PLANS.find(({ fieldColumn }) => fieldColumn === file.itemcodePriceID)?.fieldIsShow ?? '',
    settlementCustomerId: unit.settlementCustomerId,
    settlementCustomerName: unit.settlementCustomerName,
    imageArrayList: licence ? [{ ...LICENCE, image: licence }] : [],
    entryDate: createDate,
    visitNum: book.visitsBetween(createDate, '9999-12-31').filter((visit) => visit.customerID === customerID)
      .length,
    lastVisitDate: book.lastVisits.get(customerID) ?? '',
    ...ledger.get(customerID),
  }
}

/** What a form fills in. What it leaves out is empty from then on, but the older one knows no unit that pays. */
function typed({ company, body }: UserCall, former?: Customer) {
  const { customerTypes, districts } = company
  // The default applies only when the field is absent, so a form without it keeps the former
  // payer, while an empty string counts as an answer.
  const { settlementCustomerId = former?.settlementCustomerId } = body
  const customerName = text(body.customerName)
  const type = customerTypes.find(({ value }) => value === text(body.classifyID))
  // The small district goes before the big one and is then the only id stored; fileOf finds the
  // big one again through parentId.
  const area = districts.find(({ id }) => id === text(body.smallDomainID || body.domainID))
  // The refusals come before any result is returned, so when one is thrown add has pushed nothing
  // and update has changed nothing.
  if (!customerName) throw new Refusal('客户名称不能为空')
  if ([...FORBIDDEN].some((character) => customerName.includes(character)))
    throw new Refusal('客户名称含有非法字符')
  if (!type) throw new Refusal('客户类别不存在')
  if (!area) throw new Refusal('片区不存在')
  // Only the first picture is kept as the licence; no array or an empty one leaves it ''. Among
  // the flags below, isEnabled is 'Y' unless the form says 'N', while the other two are 'N' unless
  // it says 'Y'.
  const [licence] = Array.isArray(body.imageArrayList) ? body.imageArrayList : []
  return {
    customerName,
    helpCode: text(body.helpCode),
    customerTypeName: type.text,
    domainID: area.id,
    contacts: text(body.boss),
    contactNumber: text(body.phoneNumber),
    address: text(body.address),
    longitude: Number(body.longitude),
    latitude: Number(body.latitude),
    itemcodePriceID: text(body.itemcodePriceID),
    customerCode: text(body.customerCode),
    numberVisit: text(body.numberVisit),
    checkArrearDate: text(body.checkArrearDate),
    isEnabled: body.isEnabled === 'N' ? 'N' : 'Y',
    isSecondBatch: body.isSecondBatch === 'Y' ? 'Y' : 'N',
    isMonthCheck: body.isMonthCheck === 'Y' ? 'Y' : 'N',
    settlementCustomerId: payerOf(company, text(settlementCustomerId), former),
    remark: text(body.remark),
    competitorUnit: text(body.competitorUnit),
    amountByMonth: text(body.amountByMonth),
    image: text(body.image),
    licence: text(licence?.image),
  }
}

/** Whatever id a copy brings along: it is a new customer, and chains have shops of the same name. */
function add(call: UserCall) {
  const { customers, today } = call.company
  // The new id is one more than that of the last customer, so '1007' is followed by '1008'. This
  // needs a list that is not empty, has numeric ids and ends with the highest one.
  const customerID = String(Number(customers.at(-1)!.customerID) + 1)
  // The named fields follow the spread of typed, so the form cannot set the id, the salesman or
  // the date of creation.
  customers.push(newCustomer({ ...typed(call), customerID, salesmanID: call.user.id, createDate: today }))
}
/** A copy on the older form also brings along who pays for the first one. */
const addOlder = (call: UserCall) => add({ ...call, body: { ...call.body, settlementCustomerId: '' } })
const update = signedIn((call) => {
  const customer = call.company.customerWith(call.body.id)
  // typed gets the customer as former, which lets it keep the payer. Its result holds no
  // customerID, salesmanID or createDate, so these survive the change.
  Object.assign(customer, typed(call, customer))
})
const read = signedIn(({ company, body }) => fileOf(company, company.customerWith(body.id)))

/**
 * Builds one handler for each direction. void drops what Object.assign returns, so the customer
 * record is not sent back as the answer.
 */
const switched = (isEnabled: 'Y' | 'N') =>
  signedIn(({ company, body }) => void Object.assign(company.customerWith(body.customerID), { isEnabled }))

const plans = signedIn(() => PRICE_PLANS)

/** The nearest first when the request says where the phone is. */
function list(call: UserCall) {
  const { longitude, latitude } = call.body
  const isLocated = longitude && latitude
  // A shop without a position is put infinitely far away, which sorts it behind those that have
  // one and leaves its distanceStr empty.
  const metresTo = (shop: Customer) =>
    shop.longitude && shop.latitude
      ? offsetDistance(shop.longitude, shop.latitude, Number(longitude), Number(latitude))
      : Infinity
  // Two shops without a position give Infinity - Infinity, which is NaN; || 0 makes that a tie.
  // When the phone sends no position, the metres are all 0 and the order of customersMatching
  // stays.
  const shops = customersMatching(call, amongQuoted)
    .map((shop) => ({ shop, metres: isLocated ? metresTo(shop) : 0 }))
    .sort((a, b) => a.metres - b.metres || 0)
  return pageOf(shops, call.body).map(({ shop, metres }) => ({
    value: shop.customerID,
    text: shop.customerName,
    image: shop.image,
    address: shop.address,
    longitude: shop.longitude || '',
    latitude: shop.latitude || '',
    distanceStr: isLocated && metres < Infinity ? distanceText(metres) : '',
  }))
}

/** Two generations of the client keep the same files. */
export default {
  [`${BUSINESS}customer/selectCustomerList`]: signedIn(list),
  [`${BUSINESS}customer/customerName`]: signedIn(() => FORBIDDEN),
  [`${BUSINESS}customer/selectCustomerInfoById`]: read,
  [`${BUSINESS}customer/addCustomerInfo`]: signedIn(add),
  [`${BUSINESS}customer/updateCustomerInfo`]: update,
  [`${BUSINESS}customer/cancelCustomer`]: switched('N'),
  [`${BUSINESS}customer/enableCustomer`]: switched('Y'),
  [`${BUSINESS}customer/selectItemPriceColumn`]: signedIn(() =>
    PRICE_PLANS.map(({ fieldColumn, fieldIsShow }) => ({ value: fieldColumn, text: fieldIsShow })),
  ),
  // Who settles for himself can settle for others.
  [`${BUSINESS}customer/settlementCustomerList`]: signedIn(({ company, body }) => ({
    records: found(
      company.customers
        .filter((customer) => !customer.settlementCustomerId)
        .map(({ customerID, customerName }) => ({ value: customerID, text: customerName })),
      body,
    ),
  })),

  [`${BUSINESS}pubcustomer/selectCustomerInfoById.html`]: read,
  [`${BUSINESS}pubcustomer/addCustomerInfo.html`]: signedIn(addOlder),
  [`${BUSINESS}pubcustomer/updateCustomerInfo.html`]: update,
  [`${BUSINESS}common/selectItemPriceColumn.html`]: plans,
  '/Account/mobileSearch/selectPricePlanColumnForMobile.html': plans,
} satisfies Area
