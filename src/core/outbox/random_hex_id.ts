const OP_ID_BYTES = 16;

/** Two lower-case hexadecimal digits a byte; by default the id of a synchronised change. */
export function randomHexId(byteCount = OP_ID_BYTES): string {
  const bytes = crypto.getRandomValues(new Uint8Array(byteCount));
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
}
