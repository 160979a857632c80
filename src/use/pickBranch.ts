import type { Choice } from '@/domain/choice'
import { askPage } from './askPage'

/** A choice on a page with a tree of two levels: the upper record and, unless that was chosen itself, the lower one. */
export interface BranchChoice {
  parentID: Choice['value']
  parentName: string
  childID: Choice['value']
  childName: string
}

/** Chooses in a tree for a field of a form, which holds the two records as a list. */
export const pickBranch =
  (route: string) =>
  async ([parent, child]: readonly Choice[]): Promise<Choice[] | undefined> => {
    const chosen: BranchChoice = {
      parentID: parent?.value ?? '',
      parentName: parent?.text ?? '',
      childID: child?.value ?? '',
      childName: child?.text ?? '',
    }
    const answers = { domainInfo: ({ data }: { data: BranchChoice }) => data }
    const answer = await askPage(route, {}, answers, ['selectedDomain', chosen])
    if (!answer) return
    const { parentID, parentName, childID, childName } = answer
    return [{ value: parentID, text: parentName }, ...(childID ? [{ value: childID, text: childName }] : [])]
  }
