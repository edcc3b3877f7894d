import { computed, shallowRef } from 'vue'
import { inTime } from '../../core/inTime'
import { BarcodeSymbology, type BarcodeType } from './BarcodeSymbology'

export interface BarcodeDrawing {
  /** The address of the picture. */
  source: string
  /** Its width in narrowest bars or squares, with the white around them. */
  columns: number
}

/** The renderer is large, and few screens draw barcodes. */
const renderer = shallowRef<typeof import('./encoders')>()
let loading: Promise<void> | undefined

export const canDrawBarcodes = computed(() => Boolean(renderer.value))

/** Without a connection barcodes stay mere texts, and the next call tries again. */
export function loadBarcodeRenderer() {
  return (loading ??= inTime(import('./encoders')).then(
    (loaded) => void (renderer.value = loaded),
    (failure) => {
      loading = undefined
      console.error('Barcodes can not be drawn.', failure)
    },
  ))
}

function render(type: BarcodeType, text: string, { encoders, drawingSVG }: typeof import('./encoders')) {
  const { is1D, isSquare } = new BarcodeSymbology(type)
  // The renderer draws square barcodes twice as large as the others.
  const unit = isSquare ? 2 : 1
  // Scanners find no barcode without white around it.
  const paddingwidth = (is1D ? 10 : 4) * unit
  const paddingheight = is1D ? 0 : paddingwidth
  const options = { bcid: type, text, scale: 1, paddingwidth, paddingheight, backgroundcolor: 'ffffff' }
  const picture = encoders[type](options, drawingSVG())

  const [, columns] = /viewBox="0 0 (\d+)/.exec(picture) ?? []
  // Bars may be as high as there is room; squares stay square.
  const fit = is1D ? 'preserveAspectRatio="none"' : ''
  const sharp = picture.replace('<svg', `<svg shape-rendering="crispEdges" ${fit}`)
  return { source: `data:image/svg+xml,${encodeURIComponent(sharp)}`, columns: Number(columns) / unit }
}

type Outcome = { drawing?: BarcodeDrawing; fault?: string }
/** A form checks its barcodes after every change of the record. */
const outcomes = new Map<string, Outcome>()

/**
 * The barcode of a text, or in words why that kind of barcode can't hold it. Neither for an empty text, nor until the
 * renderer has been loaded; components that ask are drawn anew then.
 */
export function drawBarcode(type: BarcodeType, text: string): Outcome {
  if (!renderer.value || !text) return {}
  const key = `${type} ${text}`
  const known = outcomes.get(key)
  if (known) return known

  let outcome: Outcome
  try {
    outcome = { drawing: render(type, text, renderer.value) }
  } catch (failure) {
    // The renderer puts the name of its rule in front.
    outcome = { fault: String(failure instanceof Error ? failure.message : failure).replace(/^[^:]*: /, '') }
  }
  outcomes.set(key, outcome)
  return outcome
}
