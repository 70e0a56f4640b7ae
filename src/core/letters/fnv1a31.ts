/** A short number for a text, the same on every device. Different texts may share one. */
export function fnv1a31(text: string): number {
  let hash = 0x811c9dc5;
  for (let at = 0; at < text.length; at++) {
    // A plain product would lose its last bits.
    hash = Math.imul(hash ^ text.charCodeAt(at), 16_777_619) & 0x7fffffff;
  }
  return hash;
}
