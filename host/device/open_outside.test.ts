import { expect, test } from 'vitest';
import { openingCommand } from './open_outside.ts';

test('an address is one word that no shell reads', () => {
  const address = 'https://example.test/a?b=1&c=$(touch x)';
  expect(openingCommand(address, 'linux')).toEqual(['xdg-open', new URL(address).href]);
});

test.each(['file:///etc/passwd', 'javascript:alert(1)', '--help', '/etc/passwd', ''])(
  '%j is refused',
  (address) => {
    expect(() => openingCommand(address)).toThrow(
      expect.objectContaining({ code: 'ADDRESS_REFUSED' }),
    );
  },
);
