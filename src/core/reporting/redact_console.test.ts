/*
 * Sends one call through a wrapped console and compares the single text that comes out. The table
 * covers placeholders, pairs of name and secret, nested values and maps; the last test covers an
 * error with its stack and cause.
 */
import { expect, test } from 'vitest';
import { redactConsole } from './redact_console.ts';

/** What a redacted console prints of one call. */
function printed(...values: unknown[]): string {
  const lines: unknown[][] = [];
  // Inherits from the real console, so the wrapped methods land on this object alone and the
  // global console keeps its own.
  const target = Object.create(console) as Console;
  // Must be set before the wrapping, which binds whatever method it finds at that moment.
  target.log = (...line: unknown[]) => void lines.push(line);
  redactConsole(target);
  target.log(...values);
  expect(lines).toHaveLength(1);
  return String(lines[0]);
}

// In the third row "anna" fills %s, 5 fills %d, %% becomes one percent sign and %c swallows the
// colour.
test.each<[unknown[], string]>([
  [['sent to http://u:p@h.test/live/u/p/1.ts', 3], 'sent to http://h.test/live/***/***/1.ts 3'],
  [['password:', 'hunter2'], 'password: ***'],
  [['%s has %d%% %cleft', 'anna', 5, 'color: red'], 'anna has 5% left'],
  [['100%'], '100%'],
  [
    [{ login: { password: 'a"b c' }, list: [1, 'x'] }],
    '{"login": ***"password": "***"}, "list": [1, "x"]}',
  ],
  [[new Map([['token', 'abc']]), undefined, null], '{"token": "***"} undefined null'],
])('a console prints %o redacted', (values, expected) => {
  expect(printed(...values)).toBe(expected);
});

test('an error is printed with its stack and its causes, and without their secrets', () => {
  const cause = new Error('http://h.test/anna/s3cret/42 refused');
  const text = printed(new Error('No list: token=abc', { cause }));
  expect(text).toMatch(/^Error: No list: token=\*\*\*\n\s+at .*redact_console/);
  expect(text).toContain('Caused by: Error: http://h.test/***/***/42 refused');
  expect(text).not.toMatch(/abc|s3cret/);
});
