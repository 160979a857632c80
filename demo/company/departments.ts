/*
 * Keeps the departments of a company and who works in them. Membership isn't stored in a
 * department but as departmentID on the staff, whose array is shared with the owner of this class,
 * so assigning changes those people directly. Looking up an unknown id ends in a refusal, which
 * saving and removing rely on.
 */
import { Refusal } from '../route.ts'
import type { Staff } from './people.ts'

export interface Department {
  id: string
  departmentName: string
  /** The brands that it looks after. */
  brandIDs: string[]
}

/** Where people work at first, by their type. */
const FIRST: Record<string, string> = { '004': 'D1', '005': 'D2', '003': 'D3', '001': 'D4', '006': 'D4' }
export const firstDepartment = (userTypeCode: string) => FIRST[userTypeCode] ?? ''

export class Departments {
  readonly list: Department[] = ['业务部', '仓储部', '配送部', '办公室'].map((departmentName, at) => ({
    id: `D${at + 1}`,
    departmentName,
    brandIDs: [],
  }))
  private count = 0

  constructor(private readonly staff: Staff[]) {}

  with(id: unknown): Department {
    const department = this.list.find((each) => each.id === String(id))
    if (!department) throw new Refusal('该部门已不存在')
    return department
  }

  membersOf(id: string): Staff[] {
    return this.staff.filter(({ departmentID }) => departmentID === id)
  }

  /** Somebody belongs to one department at most. */
  assign(userIDs: readonly string[], departmentID: string) {
    // Overwriting the id also takes the person out of the former department. Ids that no staff
    // member has are passed over.
    for (const person of this.staff) if (userIDs.includes(person.id)) person.departmentID = departmentID
  }

  save(departmentName: string, brandIDs: string[], id?: string): Department {
    if (!departmentName) throw new Refusal('部门名称不能为空')
    // Its own entry is left out, so a department can be saved with its name unchanged.
    if (this.list.some((each) => each.departmentName === departmentName && each.id !== id))
      throw new Refusal('部门名称已存在')
    if (id) return Object.assign(this.with(id), { departmentName, brandIDs })
    const department = { id: `D${this.list.length + ++this.count}`, departmentName, brandIDs }
    this.list.push(department)
    return department
  }

  remove(id: string) {
    if (this.membersOf(id).length) throw new Refusal('该部门下还有员工，不能删除')
    // An unknown id is refused by with before splice runs; an index of -1 would remove the last
    // department instead.
    this.list.splice(this.list.indexOf(this.with(id)), 1)
  }

  get choices() {
    return this.list.map(({ id, departmentName }) => ({ value: id, text: departmentName }))
  }
}
