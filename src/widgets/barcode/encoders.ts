import { code128, code39, datamatrix, interleaved2of5, pdf417, qrcode, upca, upce } from 'bwip-js/browser'

// By name, so that the build leaves out a hundred others.
export { drawingSVG } from 'bwip-js/browser'
export const encoders = { code128, code39, datamatrix, interleaved2of5, pdf417, qrcode, upca, upce }
