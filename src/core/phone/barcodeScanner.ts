import { useDevice } from '../stores/device'
import { isPhoneShell } from './shell'

export const hasBarcodeScanner = () => useDevice().isMobile && isPhoneShell()

export interface ScannerOptions {
  preferFrontCamera?: boolean
  /** Shown over the camera's view. */
  prompt?: string
  /** The kinds of barcode that count, as "UPC_A,EAN_13"; every kind when left out. */
  formats?: string
}

export interface ScanResult {
  text: string
  /** The kind of barcode, as "CODE_39". */
  type: string
  /** The person left the scanner; there is no text then. */
  cancelled: boolean
}

/** Some phones read a UPC-A barcode as the EAN-13 that it also is, with a 0 in front. */
export const asUpcA = (code: string) => code.replace(/^0(?=\d{12}$)/, '')

const CANCELLED = 'OS-PLUG-BARC-0006'

/** The phone's barcode scanner. */
export class BarcodeScanService {
  constructor(private readonly options: ScannerOptions = {}) {}

  /** Shows the camera until it has read a barcode. Rejects when the phone refuses the camera. */
  async scan(): Promise<ScanResult> {
    const {
      CapacitorBarcodeScanner,
      CapacitorBarcodeScannerCameraDirection: directions,
      CapacitorBarcodeScannerTypeHint: kinds,
    } = await import('@capacitor/barcode-scanner')
    const { preferFrontCamera, prompt, formats } = this.options
    const wanted = formats?.split(',') ?? []

    // The scanner looks for one kind or for all of them.
    const kind = Object.values(kinds)
      .filter((kind) => typeof kind === 'number')
      .find((kind) => wanted.length === 1 && kinds[kind] === wanted[0])
    try {
      const { ScanResult: text, format } = await CapacitorBarcodeScanner.scanBarcode({
        hint: kind ?? kinds.ALL,
        scanInstructions: prompt,
        cameraDirection: preferFrontCamera ? directions.FRONT : directions.BACK,
      })
      const type = kinds[format]
      if (wanted.length > 1 && !wanted.includes(type)) throw new Error('This kind of barcode is not wanted here.')
      return { text, type, cancelled: false }
    } catch (failure) {
      if (failure instanceof Error && 'code' in failure && failure.code === CANCELLED) {
        return { text: '', type: '', cancelled: true }
      }
      throw failure
    }
  }
}
