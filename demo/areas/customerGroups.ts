/*
 * Serves the groups that customers are sorted by, and adds new districts and customer types.
 * Districts lie in one flat list of two levels: bigDistricts and partsOf pick the levels out by
 * parentId, and the routes build combos and trees from them. Both adding functions first collect
 * the names that exist already and answer with code 1 and that list; only when it is empty do they
 * write. The ids they give out are derived from the current length of the lists.
 */
import type { Company } from '../company.ts'
import type { District } from '../company/customers.ts'
import { customersMatching } from '../company/customersMatching.ts'
import { LABELS } from '../company/groups.ts'
import { amongQuoted, listed, recorded } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

const bigDistricts = ({ districts }: Company) => districts.filter(({ parentId }) => !parentId)
/**
 * The match is strict, so an id that is undefined or unknown gives an empty list, not an error.
 */
const partsOf = ({ districts }: Company, id: unknown) => districts.filter(({ parentId }) => parentId === id)
const choice = ({ id, domainDesc }: District) => ({ value: id, text: domainDesc })

/** With the customers that pass the filters of a list. A chooser begins with a row that stands for all of them. */
export function areaTree(call: UserCall) {
  const { company, body } = call
  // The district filters are taken out before the customers are matched, so the counts of the
  // other areas do not fall to 0 when one area is chosen.
  const { domainID, smallDomainID, ...filters } = body
  const customers = customersMatching({ ...call, body: filters }, amongQuoted)
  // Customers are counted by the start of their district id: '10' counts those in '10' itself and
  // in '1001'. This works because addDistricts begins the id of a part with that of its parent.
  const areas = bigDistricts(company).map(({ id, domainDesc }) => ({
    id,
    domainDesc,
    domainLevel: 1,
    customerCount: customers.filter((customer) => customer.domainID.startsWith(id)).length,
    secondList: partsOf(company, id).map((part) => ({
      id: part.id,
      domainDesc: part.domainDesc,
      domainLevel: 2,
      parentDomainID: id,
      parentDomainDesc: domainDesc,
    })),
  }))
  return body.queryType === 'A' ? [{ id: '', domainDesc: '全部', domainLevel: 0 }, ...areas] : areas
}

function addDistricts({ company, body: { parent, child = [] } }: UserCall) {
  const { districts } = company
  // A parent without an id is a new big district. One with an id must exist already, or the next
  // line refuses it.
  const known = districts.find(({ id }) => id === parent?.id)
  if (!parent?.domainDesc || (parent.id && !known)) throw new Refusal('大片区不存在')
  const names: string[] = child.map(({ domainDesc }: { domainDesc: string }) => domainDesc)
  const errorList = names
    .filter((name) => known && partsOf(company, known.id).some(({ domainDesc }) => domainDesc === name))
    .map((name) => ({ level: 2, name, msg: `小片区“${name}”已存在` }))
  if (!known && bigDistricts(company).some(({ domainDesc }) => domainDesc === parent.domainDesc))
    errorList.push({ level: 1, name: parent.domainDesc, msg: `大片区“${parent.domainDesc}”已存在` })
  // Nothing has been written up to here, so one name that exists already holds back the whole
  // request.
  if (errorList.length) return { code: 1, errorList }

  // With three big districts the next id is '13'. A known parent keeps its id, and its name in the
  // request is not stored.
  const id = known?.id ?? String(10 + bigDistricts(company).length)
  if (!known) districts.push({ id, domainDesc: parent.domainDesc, parentId: '' })
  for (const domainDesc of names) {
    // Counted anew on each turn, because the push below lengthens the list: under '13' the parts
    // become '1301', then '1302'.
    const number = partsOf(company, id).length + 1
    districts.push({ id: id + String(number).padStart(2, '0'), domainDesc, parentId: id })
  }
  return { code: 0, errorList: [] }
}

function addCustomerTypes({ company: { customerTypes }, body }: UserCall) {
  const names: string[] = (body.list ?? []).map(({ classifyName }: { classifyName: string }) => classifyName)
  // An absent list is refused like an empty one, and a single blank name refuses them all.
  if (!names.length || names.some((name) => !name)) throw new Refusal('请输入客户类别')
  const errorList = names
    .filter((name) => customerTypes.some(({ text }) => text === name))
    .map((name) => ({ msg: `客户类别“${name}”已存在` }))
  if (errorList.length) return { code: 1, errorList }
  // The length grows with each push, so with five types stored two new ones get '906' and '907'.
  for (const text of names) customerTypes.push({ value: String(901 + customerTypes.length), text })
  return { code: 0, errorList: [] }
}

/** What customers are sorted by: districts, types and labels. */
export default {
  [`${BUSINESS}common/selectDomainInfoComboList.html`]: listed(
    ({ company, body: { domainLevel, parentDomainID } }) =>
      (domainLevel === 1 ? bigDistricts(company) : partsOf(company, parentDomainID)).map(choice),
  ),
  [`${BUSINESS}dropDown/selectDomainList`]: recorded(({ company }) => bigDistricts(company).map(choice)),
  [`${BUSINESS}common/selectDomainInfoTreeComboList.html`]: signedIn(({ company }) =>
    bigDistricts(company).map((big) => ({ ...choice(big), subList: partsOf(company, big.id).map(choice) })),
  ),
  [`${BUSINESS}customer/selectDomainTreeList`]: signedIn(areaTree),
  [`${BUSINESS}mobile/insertDomain.html`]: signedIn(addDistricts),

  [`${BUSINESS}common/selectCustomerTypeComboList.html`]: listed(({ company }) => company.customerTypes),
  [`${BUSINESS}mobile/insertCustomerType.html`]: signedIn(addCustomerTypes),
  [`${BUSINESS}common/selectLabelList.html`]: listed(() => LABELS),
  [`${BUSINESS}dropDown/selectLabelList`]: recorded(() => LABELS),
} satisfies Area
