const MINUTE_MS = 60_000;
const [PLUS, MINUS, BLANK, ZERO, COLON] = [0x2b, 0x2d, 0x20, 0x30, 0x3a];
const ZONE_NAME = /[a-z]+/iy;

/** In hours from UTC, as guides mean them: some of these names have other meanings far away. */
const ZONES: readonly (readonly [hours: number, names: string])[] = [
  [-8, 'PST AKDT'],
  [-7, 'MST PDT'],
  [-6, 'CST MDT'],
  [-5, 'EST CDT'],
  [-4, 'AST EDT'],
  [-3, 'ADT BRT'],
  [1, 'CET MET BST WEST'],
  [2, 'CEST MEST EET SAST'],
  [3, 'EEST MSK TRT'],
  [8, 'AWST'],
  [9, 'JST KST'],
  [10, 'AEST'],
  [11, 'AEDT'],
  [12, 'NZST'],
  [13, 'NZDT'],
];
const HOURS_BY_ZONE = new Map(
  ZONES.flatMap(([hours, names]) => names.split(' ').map((name) => [name, hours])),
);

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

/** "+0100", "+01:00", "+100", "+1:00", "+01" or "CET"; none, or one that nobody knows, is that of UTC. */
function readOffsetMinutes(text: string, from: number): number {
  const at = skipBlanks(text, from);
  const sign = text.charCodeAt(at);
  if (sign !== PLUS && sign !== MINUS) return at < text.length ? namedOffsetMinutes(text, at) : 0;
  const end = skipDigits(text, at + 1, 4);
  const hasColon = text.charCodeAt(end) === COLON;
  // The last two of more than two digits are the minutes.
  const hoursEnd = hasColon || end <= at + 3 ? end : end - 2;
  const minutes =
    readDigits(text, at + 1, hoursEnd - at - 1) * 60 +
    (readDigits(text, hasColon ? end + 1 : hoursEnd, 2) || 0);
  return (sign === MINUS ? -minutes : minutes) || 0;
}

function namedOffsetMinutes(text: string, at: number): number {
  ZONE_NAME.lastIndex = at;
  const [name = ''] = ZONE_NAME.exec(text) ?? [];
  return (HOURS_BY_ZONE.get(name.toUpperCase()) ?? 0) * 60;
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

function skipDigits(text: string, from: number, atMost: number): number {
  let at = from;
  while (at < from + atMost && text.charCodeAt(at) >= ZERO && text.charCodeAt(at) < COLON) at++;
  return at;
}

function skipBlanks(text: string, from: number): number {
  let at = from;
  while (text.charCodeAt(at) <= BLANK) at++;
  return at;
}
