/**
 * A part of a text keeps the whole text in memory. What is kept for long is copied, or a few titles
 * would hold a guide of hundreds of megabytes.
 */
export function ownCopy(text: string): string {
  return `${text} `.slice(0, -1);
}
