import { loadInTime } from '../../core/loadInTime'

/** A page of paper, in inches, and how the printer draws it. */
export interface Paper {
  width: number
  height: number
  /** The printer's dots per inch. */
  dpi: number
  /** The page goes into the printer with its short side first, so that what stands on it lies on its side. */
  isTurned?: boolean
}

/** What the element shows, as a picture on a page of its own. */
export async function pageAsPdf(element: HTMLElement, { width, height, dpi, isTurned = false }: Paper) {
  const [{ toPng }, { jsPDF }] = await loadInTime(Promise.all([import('html-to-image'), import('jspdf')]))
  const picture = await toPng(element, { pixelRatio: dpi / 96, skipFonts: true })

  const pdf = new jsPDF({ orientation: 'p', unit: 'in', format: [width, height] })
  // The picture turns around its lower left corner, which therefore begins at the top of the page.
  const [top, rotation] = isTurned ? [-height, 270] : [0, 0]
  pdf.addImage(picture, 'PNG', 0, top, width, height, 'barcode', 'FAST', rotation)
  return pdf.output('blob')
}
