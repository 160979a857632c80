import type { Choice } from './choice'

interface Node extends Choice {
  /** 0: a large category, which the server calls a brand; 1: a part of one. */
  rank?: number
  parentId?: readonly (string | number)[]
}

type Join = (ids: readonly (string | number)[]) => string

/**
 * The chosen categories as the server asks for them: whole ones, and parts together with the ones they belong to. Some
 * paths want their ids joined with `quotedIds`.
 */
export const categoryFields = (nodes: readonly Node[], join: Join = (ids) => ids.join(',')) => {
  const once = (ids: readonly (string | number)[]) => join([...new Set(ids)])
  return {
    brandID: once(nodes.flatMap(({ rank, value, parentId }) => (rank ? (parentId?.[0] ?? []) : value))),
    itemTypeID: once(nodes.flatMap(({ rank, value }) => (rank ? value : []))),
  }
}
