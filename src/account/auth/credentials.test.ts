/*
 * Checks which typed texts the value classes accept and in what form they keep them.
 */
import { expect, test } from 'vitest';
import { EmailAddress, Password, VerificationCode } from './credentials.ts';

// Each key emoji takes two UTF-16 units, so seven have a length of 14 and are still refused:
// characters count, not units.
test.each<[string, { tryParse(text: string): { value: string } | undefined }, string | undefined]>([
  [' Anna.B+tv@Mail.Example ', EmailAddress, 'anna.b+tv@mail.example'],
  ['anna@mail.e', EmailAddress, undefined],
  ['  ', EmailAddress, undefined],
  ['🔑'.repeat(8), Password, '🔑'.repeat(8)],
  ['🔑'.repeat(7), Password, undefined],
  ['  spaces', Password, '  spaces'],
  [' 012345 ', VerificationCode, '012345'],
  ['01234a', VerificationCode, undefined],
  ['0123456', VerificationCode, undefined],
])('"%s" as %o', (text, kind, value) => {
  expect(kind.tryParse(text)?.value).toBe(value);
});

// Covers both ways into a log, as text and as JSON.
test('a password is written nowhere by accident', () => {
  const password = Password.parse('hunter22');
  expect(`${String(password)} ${JSON.stringify({ password })}`).toBe('*** {"password":"***"}');
});
