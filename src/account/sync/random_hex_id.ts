const ID_BYTES = 16;

/** 32 lower-case hexadecimal digits: the id of a synchronised change. */
export function randomHexId(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(ID_BYTES));
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
}
