/*
 * Keeps the shape, label size and allowed characters of each kind of barcode in one table, and
 * finds a kind by the description of a data type. An instance copies its kind's entry, with a
 * width and height that the caller may replace, and then checks values against the pattern. The
 * description leads to a kind first, and the kind to an instance.
 */
import { constants } from '../../core/constants'

const { TypeDescriptions } = constants.DataTypes

/** Sizes are those of a label, and `regExp` matches a whole value. */
const symbologies = {
  code39: { is1D: true, isSquare: false, width: 50, height: 10, regExp: /^[0-9A-Z\-.$/+%\s]{1,43}$/ },
  code128: { is1D: true, isSquare: false, width: 50, height: 10, regExp: /^[\x00-\x7f]*$/ },
  datamatrix: { is1D: false, isSquare: true, width: 30, height: 30, regExp: /^[\x20-\xff]*$/ },
  interleaved2of5: { is1D: true, isSquare: false, width: 50, height: 10, regExp: /^\d+$/ },
  pdf417: { is1D: false, isSquare: false, width: 1500, height: 20, regExp: /^[\t\n\r\x20-\x7f]*$/ },
  qrcode: { is1D: false, isSquare: true, width: 50, height: 50, regExp: /^[\x20-\xff]*$/ },
  upca: { is1D: true, isSquare: false, width: 50, height: 10, regExp: /^\d{12}$/ },
  upce: { is1D: true, isSquare: false, width: 50, height: 10, regExp: /^0(\d{5}|\d{9}|\d{10}|\d{11})$/ },
}

/**
 * Taken from the keys of the table, so a kind added there can be passed to the constructor at
 * once.
 */
export type BarcodeType = keyof typeof symbologies

/**
 * Undefined is allowed as a key, so a missing description can be looked up like any other.
 */
const typesByDescription = new Map<string | undefined, BarcodeType>([
  [TypeDescriptions.CODE_39_BARCODE, 'code39'],
  [TypeDescriptions.CODE_128_BARCODE, 'code128'],
  [TypeDescriptions.DATA_MATRIX_BARCODE, 'datamatrix'],
  [TypeDescriptions.ITF_BARCODE, 'interleaved2of5'],
  [TypeDescriptions.PDF_417_BARCODE, 'pdf417'],
  [TypeDescriptions.QR_CODE, 'qrcode'],
  [TypeDescriptions.UPCA_BARCODE, 'upca'],
  [TypeDescriptions.UPCE_BARCODE, 'upce'],
])

/** The kind of barcode that a data type stands for, by its description. */
export const findBarcodeType = (typeDescription?: string) => typesByDescription.get(typeDescription)

/** What is known of one kind of barcode. */
export class BarcodeSymbology {
  readonly is1D: boolean
  readonly isSquare: boolean
  readonly regExp: RegExp
  width: number
  height: number

  constructor(type: BarcodeType = 'datamatrix', width?: number, height?: number) {
    const symbology = symbologies[type]
    this.is1D = symbology.is1D
    this.isSquare = symbology.isSquare
    this.regExp = symbology.regExp
    // Only null or undefined falls back to the table: a width of 0 is kept.
    this.width = width ?? symbology.width
    this.height = height ?? symbology.height
  }

  get regExpString() {
    return String(this.regExp)
  }

  validate(value?: string | null) {
    // An empty text throws as well, so the patterns that end in * never get to accept one here.
    if (!value) throw new Error('Cannot validate a null value')
    // The pattern is shared by all instances of a kind. It has no g or y flag, so a test leaves no
    // position behind for the next one.
    return this.regExp.test(value)
  }

  static getBarcodeTypeFromDataType = (typeDescription?: string) => findBarcodeType(typeDescription) ?? 'datamatrix'
}
