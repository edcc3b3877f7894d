/** Standard Base64 of the bytes. */
export function toBase64(bytes: Uint8Array) {
  return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))
}

/** Standard Base64 of the text's UTF-8 bytes. */
export const textToBase64 = (text: string) => toBase64(new TextEncoder().encode(text))

/** The form for addresses and tokens: "-" and "_" in place of "+" and "/", no padding. */
export const toBase64Url = (bytes: Uint8Array) =>
  toBase64(bytes).replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '')

/** The text whose UTF-8 bytes are written in either form of Base64. */
export function textFromBase64(text: string) {
  const binary = atob(text.replaceAll('-', '+').replaceAll('_', '/'))
  return new TextDecoder('utf-8', { fatal: true }).decode(Uint8Array.from(binary, (char) => char.charCodeAt(0)))
}
