/** 1 a new app, 2 a new resource package, 3 both, 4 a new app that must be installed. */
export type UpdateKind = 1 | 2 | 3 | 4

export interface UpdateOffer {
  result: {
    /** Above 0 when an update is offered. */
    code: number
    message: string
    /** It needs nothing from the user. */
    is_silently: boolean
  }
}

/** The phone's store brings new apps; pages come with them, so a resource package alone offers nothing. */
export async function askForUpdate(kind: UpdateKind): Promise<UpdateOffer> {
  return { result: { code: kind === 2 ? 0 : 1, message: '', is_silently: false } }
}
