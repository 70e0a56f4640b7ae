/*
 * Checks that other schemes, and texts that aren't absolute URLs, end in ADDRESS_REFUSED.
 */
import { expect, test } from 'vitest';
import { openOutside } from './open_outside.ts';

test.each(['file:///etc/passwd', 'javascript:alert(1)', '--help', '/etc/passwd', ''])(
  '%j is refused',
  async (address) => {
    await expect(openOutside(address)).rejects.toMatchObject({ code: 'ADDRESS_REFUSED' });
  },
);
