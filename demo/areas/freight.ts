/*
 * Lets users publish, find and close freight orders of two types, 1 for shipping orders and 2 for
 * vehicle orders. `callsOf` builds the same set of handlers for both; the type it closes over goes
 * along to `company.freight`, which keeps the orders. Lists run through `asked`, where a test
 * given by the caller joins the filters of the request. An order is on offer while its state is 1;
 * cancelling asks for state 0, completing for 2.
 */
import { cityAt, lengthOf, PACKAGINGS, VEHICLE_MODELS, type FreightOrder } from '../company/freight.ts'
import { idsIn, pageOf, search } from '../lists.ts'
import { BUSINESS, signedIn, type Area, type UserCall } from '../route.ts'

const modelOf = (value: string) => VEHICLE_MODELS.find((model) => model.value === value)?.text ?? ''

/**
 * Start and goal are the first and last stop, so an order needs at least one; with a single stop
 * both are the same.
 */
const rowOf = (order: FreightOrder) => ({
  ...order,
  vehicleModelDesc: modelOf(order.vehicleModel),
  origin: order.locationList[0]!.address,
  destination: order.locationList.at(-1)!.address,
})

/** What the filters of the list let through. */
function asked({ company, body }: UserCall, isOffered: (order: FreightOrder) => boolean) {
  const { cityName, loadingStartTime: from, loadingEndTime: until } = body
  const isFound = search(body.keyWords)
  const models = idsIn(body.vehicleModel)
  const rows = company.freight.orders.filter((order) => {
    // Only the day is compared, as text. With the time left on, an order that loads in the course
    // of the last day would sort after `until` and be lost.
    const day = order.loadingStartTime.slice(0, 10)
    return (
      isOffered(order) &&
      (!cityName || order.city === cityName) &&
      isFound(order.contactsPerson, order.contactsPhone) &&
      (!models.length || models.includes(order.vehicleModel)) &&
      (!from || (day >= from && day <= until))
    )
  })
  // Cut to the page first, so that only the rows shown are built.
  return { records: pageOf(rows, body).map(rowOf) }
}

/** Orders of one kind; who looks for a counterpart isn't shown what is his own. */
const offers = (type: 1 | 2) =>
  signedIn((call) =>
    asked(
      call,
      (order) =>
        order.type === type &&
        order.orderState === 1 &&
        (call.body.isMate !== 'Y' || order.ownerID !== call.user.id),
    ),
  )

const callsOf = (type: 1 | 2, name: string): Area => ({
  [`${BUSINESS}select${name}List`]: offers(type),
  [`${BUSINESS}release${name}`]: signedIn(({ company, user, sessions, body }) => {
    // Must come before `publish`. The result isn't looked at, so a wrong code stops the order only
    // by throwing.
    sessions.checkCode(String(body.contactsPhone), body.vCode)
    company.freight.publish(type, user, body)
  }),
  [`${BUSINESS}get${name}Detail`]: signedIn(({ company, user, body }) => {
    const order = company.freight.with(type, body.id)
    const { goodsPicture, ownerID } = order
    // Pictures replace the array from `rowOf` with JSON text, or with an empty text when there are
    // none, so this field has to follow the spread.
    return {
      ...rowOf(order),
      goodsPicture: goodsPicture.length ? JSON.stringify(goodsPicture) : '',
      isMe: ownerID === user.id ? 'Y' : 'N',
    }
  }),
  [`${BUSINESS}cancel${name}`]: signedIn(({ company, user, body }) =>
    company.freight.end(type, user, body.id, 0),
  ),
  [`${BUSINESS}complete${name}`]: signedIn(({ company, user, body }) =>
    company.freight.end(type, user, body.id, 2, body.imgArr),
  ),
})

export default {
  ...callsOf(1, 'ShippingOrder'),
  ...callsOf(2, 'VehicleOrder'),
  [`${BUSINESS}selectPublishOrderList`]: signedIn((call) =>
    asked(call, ({ ownerID }) => ownerID === call.user.id),
  ),
  [`${BUSINESS}selectVehicleModelList`]: signedIn(({ body }) => pageOf(VEHICLE_MODELS, body)),
  [`${BUSINESS}selectPackagingMethodList`]: signedIn(() => PACKAGINGS),
  [`${BUSINESS}getAddressByCoordinate`]: signedIn(({ body }) =>
    cityAt(Number(body.longitude), Number(body.latitude)),
  ),
  [`${BUSINESS}getDistanceByCoordinate`]: signedIn(({ body }) => lengthOf(body.locationList)),
  [`${BUSINESS}getVerificationCodeByOrderDelivery`]: signedIn(({ sessions, body }) =>
    sessions.sendCode(String(body.contactsPhone)),
  ),
  [`${BUSINESS}verificationPhoneCodeByOrderDelivery`]: signedIn(({ sessions, body }) =>
    sessions.checkCode(String(body.contactsPhone), body.verificationCode),
  ),
} satisfies Area
