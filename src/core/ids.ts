// Browsers offer crypto.randomUUID on secure pages only; getRandomValues is there on plain http as well.

/** A random version-4 UUID. */
export function uuid4() {
  const bytes = crypto.getRandomValues(new Uint8Array(16))
  bytes[6] = (bytes[6] & 0x0f) | 0x40
  bytes[8] = (bytes[8] & 0x3f) | 0x80
  const digits = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')
  return digits.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')
}

/** A random text of that many hex digits. No block of eight digits begins with a zero. */
export function hex(length = 32) {
  let digits = ''
  while (digits.length < length) digits += hexBlock(Math.min(8, length - digits.length))
  return digits
}

function hexBlock(length: number) {
  const digits = Array.from(crypto.getRandomValues(new Uint8Array(length)), (byte) => byte % 16)
  while (digits[0] === 0) digits[0] = crypto.getRandomValues(new Uint8Array(1))[0] % 16
  return digits.map((digit) => digit.toString(16)).join('')
}
