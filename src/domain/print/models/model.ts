/** What an enterprise wants on the receipts of a bill type, in order; kept on the server. */
export interface PrintModel {
  elements: ModelElement[]
  /** Its loops hold models of their own, to any depth. */
  isMultilayer: boolean
}

/** A text with the names of fields in double braces, and when it is to be seen. */
export interface ModelText {
  value?: unknown
  /** 1 centred, 2 right, anything else left. */
  float?: number
  /** Each field needs its own print flag too. */
  isShow?: boolean
  /** Only with the flag of this print item. */
  show?: string
  /** Only without the flag of this print item. */
  none?: string
  /** With a type, a text around a single field goes when the field is empty. */
  type?: string
  /** The row's number stands before the text. */
  isShowIndex?: boolean
}

/**
 * "text", "dividerConter" (a title in a line; spelt as the server does): `value` is the text.
 * "oneLineText", "textarea": a list of texts, one after another or in columns. "divider": a line.
 * "loop": a list of elements; in a multilayer model one submodel or several, as `valueType` says.
 */
export interface ModelElement extends ModelText {
  valueType?: 'Array' | 'Object' | (string & {})
  /** The field of a row that names its submodel. */
  valueKey?: string
}

export interface Submodel {
  show?: string
  hide?: string
  /** The list of the row above that is walked. */
  source?: string
  model?: ModelElement[]
}

/** The model as the server answers it; nothing when there is none, or none that can be read. */
export function readModel(answer?: { printModel?: string; isMultilayer?: string }): PrintModel | undefined {
  if (!answer?.printModel) return
  try {
    const elements: unknown = JSON.parse(answer.printModel)
    if (Array.isArray(elements) && elements.length)
      return { elements, isMultilayer: answer.isMultilayer === 'Y' }
  } catch (error) {
    console.warn('打印模板无法解析:', error)
  }
}
