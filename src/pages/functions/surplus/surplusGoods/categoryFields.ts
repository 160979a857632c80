import type { Choice } from '@/domain/choice'

interface Node extends Choice {
  /** 0: a large category, which the server calls a brand; 1: a part of one. */
  rank?: number
  parentId?: readonly (string | number)[]
}

const joined = (ids: readonly unknown[]) => [...new Set(ids)].join(',')

/** The chosen categories as the server asks for them: whole ones, and parts together with the ones they belong to. */
export const categoryFields = (nodes: readonly Node[]) => ({
  brandID: joined(nodes.flatMap(({ rank, value, parentId }) => (rank ? (parentId?.[0] ?? []) : value))),
  itemTypeID: joined(nodes.flatMap(({ rank, value }) => (rank ? value : []))),
})
