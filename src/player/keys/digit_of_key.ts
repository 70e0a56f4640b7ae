type TypedKey = Pick<KeyboardEvent, 'key' | 'code'>;

/** From 0 to 9; none for all other keys. Some keyboards have letters where others have digits. */
export function digitOfKey({ key, code }: TypedKey): number | undefined {
  const digit = /^\d$/.test(key) ? key : /^(?:Digit|Numpad)(\d)$/.exec(code)?.[1];
  return digit === undefined ? undefined : Number(digit);
}
