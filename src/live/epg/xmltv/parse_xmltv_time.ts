const MINUTE_MS = 60_000;
const [PLUS, MINUS, BLANK, ZERO] = [0x2b, 0x2d, 0x20, 0x30];

/**
 * "20260305210000 +0100" in milliseconds since 1970; a time without a zone is one of UTC. Read digit
 * by digit: guides have millions of times, and a pattern would take longer than all else.
 */
export function parseXmltvTime(text: string): number | undefined {
  const at = skipBlanks(text, 0);
  const seconds = readDigits(text, at + 12, 2);
  // Values out of range carry over: hour 24 is the next day's 00.
  const time = Date.UTC(
    readDigits(text, at, 4),
    readDigits(text, at + 4, 2) - 1,
    readDigits(text, at + 6, 2),
    readDigits(text, at + 8, 2),
    readDigits(text, at + 10, 2),
    seconds || 0,
  );
  if (Number.isNaN(time)) return undefined;
  return time - readOffsetMinutes(text, at + (Number.isNaN(seconds) ? 12 : 14)) * MINUTE_MS;
}

/** None, or one in another form, is that of UTC. */
function readOffsetMinutes(text: string, from: number): number {
  const at = skipBlanks(text, from);
  const sign = text.charCodeAt(at);
  if (sign !== PLUS && sign !== MINUS) return 0;
  const minutes = readDigits(text, at + 1, 2) * 60 + readDigits(text, at + 3, 2);
  return (sign === MINUS ? -minutes : minutes) || 0;
}

function readDigits(text: string, from: number, count: number): number {
  let value = 0;
  for (let at = from; at < from + count; at++) {
    const digit = text.charCodeAt(at) - ZERO;
    if (!(digit >= 0 && digit <= 9)) return NaN;
    value = value * 10 + digit;
  }
  return value;
}

function skipBlanks(text: string, from: number): number {
  let at = from;
  while (text.charCodeAt(at) <= BLANK) at++;
  return at;
}
