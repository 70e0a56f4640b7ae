const OTHER_DIGITS = /[\u0660-\u0669\u06f0-\u06f9]/g;

/** Arabic titles have digits of their own; each is one character here, too. */
export function plainDigits(text: string): string {
  return text.replace(OTHER_DIGITS, (digit) => String(digit.charCodeAt(0) & 0xf));
}
