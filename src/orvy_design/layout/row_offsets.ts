/** Where each of a list's rows begins, and after them where the list ends. */
export type RowOffsets = readonly number[];

export function rowOffsetsOf(heights: readonly number[]): RowOffsets {
  const offsets = [0];
  for (const height of heights) offsets.push((offsets.at(-1) ?? 0) + height);
  return offsets;
}

/** The rows that a part of the list shows, the last one excluded. */
export function rowsBetween(
  offsets: RowOffsets,
  top: number,
  bottom: number,
): { readonly first: number; readonly end: number } {
  const count = offsets.length - 1;
  const first = firstIndex(count, (row) => (offsets[row + 1] ?? 0) > top);
  return { first, end: firstIndex(count, (row) => (offsets[row] ?? 0) >= bottom) };
}

/** The first of them for which it is true, as it is for all that follow; their number when there is none. */
function firstIndex(count: number, isTrue: (index: number) => boolean): number {
  let [low, high] = [0, count];
  while (low < high) {
    const middle = (low + high) >> 1;
    if (isTrue(middle)) high = middle;
    else low = middle + 1;
  }
  return low;
}
