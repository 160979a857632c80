/*
 * Describes the filters for a list of shops and turns a chosen area into the two fields a request
 * takes.
 */
import type { Choice } from '@/domain/choice'
import type { Criterion } from '@/domain/filterCriteria'

export const shopFilters = {
  notVisitedDays: {
    prop: 'notVisitedDays',
    type: 'select',
    placement: 'out',
    submitText: '拜访',
    submitName: 'visitDay',
  },
  domainList: { type: 'tree-select', placement: 'out', submitText: '片区' },
  lineList: { prop: 'lineList', type: 'select', placement: 'out', submitText: '线路', submitName: 'lineID' },
  more: { placement: 'out', submitText: '筛选' },
  customerClassify: {
    prop: 'customerClassify',
    type: 'select',
    submitText: '类别',
    submitName: 'classifyID',
  },
  customerLabel: { prop: 'customerLabel', type: 'select', submitText: '标签', submitName: 'label' },
} satisfies Record<string, Criterion>

/** The server takes a large area and a part of one under different names. */
export function areaFields([area]: readonly Choice[]) {
  // Both fields are returned each time, so the one not used is sent empty. Rank 1 fills
  // smallDomainID, a different or absent rank fills domainID, and an empty choice leaves both
  // blank.
  const id = area?.value ?? ''
  return area?.rank === 1 ? { domainID: '', smallDomainID: id } : { domainID: id, smallDomainID: '' }
}
