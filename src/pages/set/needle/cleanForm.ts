import createPurifier from 'dompurify'

const purifier = createPurifier(window)

/** Lines and tables; of all else only the text stays. */
const TAGS =
  'div p h1 h2 h3 h4 h5 h6 br span font b strong i em u table caption colgroup col thead tbody tfoot tr th td'
const ATTRIBUTES =
  'class style width height align valign border cellpadding cellspacing colspan rowspan span size'
const WITH = {
  ALLOWED_TAGS: TAGS.split(' '),
  ALLOWED_ATTR: ATTRIBUTES.split(' '),
  ALLOW_ARIA_ATTR: false,
  ALLOW_DATA_ATTR: false,
}

/** Other styles could load a picture. */
const LOOKS =
  /^(display|float|(min-|max-)?(width|height)|(text|vertical)-align|white-space|line-height|font-|color|background-color|border-(?!image)|padding-|margin-)/
purifier.addHook('afterSanitizeAttributes', (node) => {
  const { style } = node as HTMLElement
  for (const name of [...style]) if (!LOOKS.test(name)) style.removeProperty(name)
})

/** The HTML of a form, as it may stand on the page: it is drawn, but loads and runs nothing. */
export const cleanForm = (html: string) => purifier.sanitize(html, WITH)
