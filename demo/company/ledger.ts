import dayjs from 'dayjs'
import type { Customer } from './customers.ts'
import type { Staff } from './people.ts'

/** Who gets a shop's bills in the chat app, by customer. One shop in seven has joined. */
export const createLedger = (customers: readonly Customer[], staff: readonly Staff[]) =>
  new Map(
    customers
      .filter((_, index) => index % 7 === 3)
      .map(({ customerID, createDate, salesmanID }) => [
        customerID,
        {
          openID: `oLH5t${customerID}kQx`,
          openDate: dayjs(createDate).add(9, 'day').format('YYYY-MM-DD 10:24'),
          inviterName: staff.find(({ id }) => id === salesmanID)!.userName,
        },
      ]),
  )
