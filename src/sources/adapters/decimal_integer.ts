const DECIMAL = /^[+-]?\d+$/;

/** The whole number a text stands for; none for "12abc" or one too large to be exact. */
export function decimalInteger(text: string | undefined): number | undefined {
  if (text === undefined || !DECIMAL.test(text)) return undefined;
  const number = Number(text);
  return Number.isSafeInteger(number) ? number : undefined;
}
