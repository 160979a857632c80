/*
 * Holds the visits under way in memory, at most one for each user, and hands each to the book when
 * it ends. begin adds the entry, at looks it up for whatever is filed during the visit, and end
 * removes it. A visit is thus either in the map or in the book, which is why the searches by
 * number and by rating read both.
 */
import { offsetDistance } from '../../src/domain/distance.ts'
import { thisMinute } from '../clock.ts'
import type { Company } from '../company.ts'
import { Refusal } from '../route.ts'
import type { Visit } from './book.ts'
import type { Customer } from './customers.ts'
import type { Staff } from './people.ts'

/** The visits that have begun and not ended, one for each user; then the book has them. */
export class OpenVisits {
  private readonly byUser = new Map<string, Visit>()

  constructor(private readonly company: Company) {}

  of = ({ id }: Staff) => this.byUser.get(id)

  /** The user's open visit, for what is filed under its number. */
  at(user: Staff, billNo: unknown, customerID: unknown): Visit {
    const visit = this.of(user)
    if (visit?.billNo !== billNo) throw new Refusal('该拜访已签退')
    // Also catches a call with neither an open visit nor a number, where the test above compares
    // undefined with undefined: String() never gives undefined.
    if (visit?.customerID !== String(customerID)) throw new Refusal('该拜访属于其他客户')
    return visit
  }

  /** Open or ended. */
  withNumber(billNo: unknown): Visit | undefined {
    const { book, today } = this.company
    return [...this.byUser.values(), ...book.visitsBetween('', today)].find(
      (visit) => visit.billNo === billNo,
    )
  }

  /** The latest visit to a customer that was rated. */
  lastRated(customerID: string): Visit | undefined {
    const { book, today } = this.company
    const visits = [...book.visitsBetween('', today), ...this.byUser.values()]
    // Open visits come last in the list, so a rated one wins over those in the book. A rating of 0
    // would count, as only undefined is skipped.
    return visits.filter((visit) => visit.customerID === customerID && visit.rating !== undefined).at(-1)
  }

  begin(user: Staff, customer: Customer, at: Pick<Visit, 'longitude' | 'latitude' | 'photos'>): Visit {
    const { today, book, settings } = this.company
    const open = this.of(user)
    if (open)
      throw new Refusal(`您正在拜访${this.company.customerWith(open.customerID).customerName}，请先签退`)
    const distance = offsetDistance(customer.longitude, customer.latitude, at.longitude, at.latitude)
    // Renamed to limit, because a local offsetDistance would hide the imported function called
    // just above.
    const { isAllowOffsetDistance, offsetDistance: limit } = settings
    // A limit of 0 turns the check off. The unrounded distance counts: 500.4 is refused at a limit
    // of 500, though it would be stored as 500.
    if (isAllowOffsetDistance === 'Y' && limit > 0 && distance > limit) throw new Refusal('超出签到偏差距离')

    const visit: Visit = {
      ...at,
      billNo: book.nextNumber('DXD', today),
      date: today,
      beginTime: thisMinute().time,
      endTime: '',
      userID: user.id,
      customerID: customer.customerID,
      distance: Math.round(distance),
      likes: [],
      comments: [],
    }
    this.byUser.set(user.id, visit)
    return visit
  }

  end(user: Staff, billNo: unknown) {
    const visit = this.of(user)
    if (!visit || visit.billNo !== billNo) throw new Refusal('该拜访已签退')
    this.byUser.delete(user.id)
    // The book gets a copy with the end time; the object that begin returned keeps its empty
    // endTime.
    this.company.book.visit({ ...visit, endTime: thisMinute().time })
  }
}
