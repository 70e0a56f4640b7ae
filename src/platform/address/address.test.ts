/*
 * Checks which texts parse as addresses, and that reading their parts leaves the text untouched.
 */
import { expect, test } from 'vitest';
import { Address } from './address.ts';

test.each([
  ['HTTP://User:p@Host.test:8080/Live/a%20b.TS?x=1#f', 'http', 'host.test', 8080, '/Live/a%20b.TS'],
  ['http://[2001:db8::1]:81/x', 'http', '[2001:db8::1]', 81, '/x'],
  ['logos/news 24.png?size=2', '', '', undefined, 'logos/news 24.png'],
  ['//cdn.test/a.m3u8', '', 'cdn.test', undefined, '/a.m3u8'],
  ['', '', '', undefined, ''],
])('%j is read as it stands', (text, scheme, host, port, path) => {
  const address = Address.parse(text);
  expect(address).toMatchObject({ scheme, host, port, path });
  // Scheme and host are read in lower case, yet the whole text keeps its capitals.
  expect(String(address)).toBe(text);
});

// Among these, 70000 exceeds the highest port, 65535, and "20:45" can't start with a scheme, which
// needs a letter first.
test.each(['://host/a', '20:45 Match', 'http://host:port/', 'http://host:70000/', 'http://[::1/'])(
  '%j is no address',
  (text) => {
    expect(Address.parse(text)).toBeUndefined();
  },
);
