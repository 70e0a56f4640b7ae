/** How long the device buzzes, in milliseconds. */
const BUZZES = { selectionClick: 8, lightImpact: 15, mediumImpact: 25 } as const;

/** Lets the device be felt; most can't, and then nothing happens. */
export function playHaptic(kind: keyof typeof BUZZES): void {
  if (typeof navigator.vibrate === 'function') navigator.vibrate(BUZZES[kind]);
}
