/** The largest whole number from `low` to `high` that fits, when all smaller ones do too. */
export function largestFitting(
  low: number,
  high: number,
  fits: (count: number) => boolean,
): number | undefined {
  let largest: number | undefined;
  while (low <= high) {
    const middle = Math.ceil((low + high) / 2);
    if (fits(middle)) {
      largest = middle;
      low = middle + 1;
    } else {
      high = middle - 1;
    }
  }
  return largest;
}
