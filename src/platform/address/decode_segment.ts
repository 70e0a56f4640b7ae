/** A part of an address in plain letters. */
export function decodeSegment(segment: string): string {
  try {
    return decodeURIComponent(segment);
  } catch {
    // A lone "%" is no escape.
    return segment;
  }
}
