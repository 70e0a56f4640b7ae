/** By the key of the page, for as long as the app runs. */
export const savedScrollOffsets = new Map<string, number>();

/** For when somebody else takes over: whatever opens next starts at its top. */
export function clearSavedScrollOffsets(): void {
  savedScrollOffsets.clear();
}
