/** Which page of a list is asked for, and how many rows it has. */
export interface Paging {
  page: number
  size: number
}
