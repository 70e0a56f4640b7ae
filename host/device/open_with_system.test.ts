/*
 * Checks that an address full of shell characters stays one unchanged argument on Linux.
 */
import { expect, test } from 'vitest';
import { openingCommand } from './open_with_system.ts';

test('an address is one word that no shell reads', () => {
  const address = 'https://example.test/a?b=1&c=$(touch x)';
  expect(openingCommand(address, 'linux')).toEqual(['xdg-open', address]);
});
