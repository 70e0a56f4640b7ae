import type { IncomingHttpHeaders } from 'node:http';

const strictUtf8 = new TextDecoder('utf-8', { fatal: true });

/** Node reads each byte of a header as one character; most servers mean UTF-8. */
export function utf8Text(value: string): string {
  if (!/[\x80-\xff]/.test(value)) return value;
  try {
    return strictUtf8.decode(Buffer.from(value, 'latin1'));
  } catch {
    // It was Latin-1 after all.
    return value;
  }
}

export function plainHeaders(headers: IncomingHttpHeaders): Record<string, string> {
  return Object.fromEntries(
    Object.entries(headers).map(([name, value = '']) => [
      name,
      utf8Text(Array.isArray(value) ? value.join(', ') : value),
    ]),
  );
}
