/*
 * Checks that a password leaves an address both as a query parameter and before the host, while
 * lookalikes such as "password2" and a fragment stay as they were.
 */
import { expect, test } from 'vitest';
import { withoutPassword } from './without_password.ts';

test.each([
  [
    'http://tv.test/xmltv.php?username=anna&password=lamp',
    'http://tv.test/xmltv.php?username=anna&password=',
  ],
  ['http://tv.test/x?Password=a%26b&x=1#password=2', 'http://tv.test/x?Password=&x=1#password=2'],
  ['https://anna:l:a@mp@tv.test/x', 'https://anna@tv.test/x'],
  ['http://tv.test/a:b@c?password2=x', 'http://tv.test/a:b@c?password2=x'],
])('%s is kept as %s', (address, kept) => {
  expect(withoutPassword(address)).toBe(kept);
});
