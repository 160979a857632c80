import { getNowFormatDate } from '@/domain/dates'
import { withAmount, withRecycling, type Recycling, type WithMaterials } from '@/domain/lineMaterials'
import { askPage } from './askPage'

async function editOn<L extends WithMaterials>(
  route: string,
  asked: { list: L | readonly L[]; billType?: string },
) {
  const data = await askPage(route, undefined, { materialInfo: (answer: { data: L[] }) => answer.data }, [
    'selectedMaterial',
    asked,
  ])
  return data?.map((line): L => ({ ...line, isInitMaterial: true }))
}

/**
 * Lets the user go through what comes along with a line, or with the goods of a promotion. Answers the same lines, or
 * nothing when he left them as they were.
 */
export async function editMaterials<L extends WithMaterials>(list: L | readonly L[]) {
  const data = await editOn('/pages/functions/entry/orderMaterialDetail', { list, billType: 'XSD' })
  return data?.map((line): L => {
    const materialDetail = line.materialDetail?.map(withAmount)
    return { ...line, materialDetail, materialDetailList: materialDetail }
  })
}

/** The same in the cart of an older bill, which charges nothing for materials. */
export const editOlderMaterials = <L extends WithMaterials>(list: L | readonly L[]) =>
  editOn('/pages/material/materialDetail', { list })

/** The shop that gives something back, and the warehouse that takes it. */
export interface RecyclingPlace {
  customerID?: string
  customerName?: string
  warehouseID?: string
  warehouseName?: string
}

/**
 * Lets the user write down what comes back together with a line: something new or, with its `number`, what he wrote
 * before. Answers the changed line.
 */
export async function editRecycling<L extends WithMaterials>(
  line: L,
  place: RecyclingPlace,
  number?: number,
) {
  const former = line.recoveryInfoList?.find(({ materialNumber }) => materialNumber === number)
  const answer = await askPage(
    '/pages/material/recyclingRecord/recyclingRecordIndex',
    { type: 4 },
    { materialInfo: (record: Recycling) => record },
    ['orderParams', { ...place, ...(former && { data: former }) }],
  )
  return answer && withRecycling(line, answer, getNowFormatDate(new Date()), number)
}
