import type { TemplateBlock, TemplateText } from '@/domain/print/template'

/** As it is seen; each blank becomes a space. */
function textOf(node: Node) {
  const text = node instanceof HTMLElement ? node.innerText : node instanceof Text ? node.data : ''
  return text.trim() && text.replace(/\s/g, ' ')
}

const textsIn = (part: Element | null): TemplateText[] =>
  [...(part?.childNodes ?? [])].map((node) => ({
    text: textOf(node),
    align: node instanceof HTMLElement ? node.style.textAlign : undefined,
    startsLine: /^(H[1-6]|P)$/.test(node.nodeName),
  }))

/** A cell over several columns keeps its text in the first of them. */
const cellsIn = (part: Element, selector: string) =>
  [...part.querySelectorAll<HTMLTableCellElement>(selector)].flatMap((cell) => [
    [...cell.childNodes].map(textOf).join(''),
    ...new Array<string>(Math.max(0, cell.colSpan - 1)).fill(''),
  ])

function columnOf(column: HTMLElement) {
  const [, percent] = /^([\d.]+)%$/.exec(column.style.width) ?? []
  return { pixels: column.getBoundingClientRect().width, percent: percent ? Number(percent) : undefined }
}

/** Reads a form of the enterprise where it is drawn, as only there its columns have a width. */
export const readTemplate = (sheet: Element): TemplateBlock[] =>
  [...sheet.querySelectorAll('.main')].map((block) => {
    const body = block.querySelector('.tableBody')
    const titles = body ? cellsIn(body, 'thead td, thead th') : []
    return {
      head: textsIn(block.querySelector('.tableHead')),
      columns: [...(body?.querySelectorAll<HTMLElement>('colgroup col') ?? [])].map(columnOf),
      rows: [
        ...(titles.length ? [titles] : []),
        ...[...(body?.querySelectorAll('tbody tr') ?? [])].map((row) => cellsIn(row, 'td')),
      ],
      foot: textsIn(block.querySelector('.tableFooter')),
    }
  })
