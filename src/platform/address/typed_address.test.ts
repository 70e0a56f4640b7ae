/*
 * Runs typed addresses through completion and the web check together: slips in the beginning are
 * mended, look-alikes are left alone, and a missing scheme is chosen by the kind of server.
 */
import { expect, test } from 'vitest';
import { enteredAddress } from './entered_address.ts';

// Where two schemes are typed, the last one counts. Blanks go from the server only, so "my
// list.m3u" keeps its own.
test.each([
  ['http//tv.test', 'http://tv.test'],
  ['http:/tv.test/a', 'http://tv.test/a'],
  ['http;//tv.test', 'http://tv.test'],
  ['http ://tv.test', 'http://tv.test'],
  ['https:tv.test', 'https://tv.test'],
  ['Htp://tv.test', 'http://tv.test'],
  ['ttps://tv.test', 'https://tv.test'],
  [String.raw`http:\\tv.test`, 'http://tv.test'],
  ['//tv.test', 'https://tv.test'],
  ['http://https://tv.test', 'https://tv.test'],
  ['http:192.168.1.5:8080', 'http://192.168.1.5:8080'],
  ['http:// tv. test :8080/my list.m3u', 'http://tv.test:8080/my list.m3u'],
])('the slip in %j is mended', (typed, address) => {
  expect(enteredAddress(typed, 'https')).toBe(address);
});

// A scheme's name can also be a server or a user: in "http:8080/a" the digits after the colon are
// a port.
test.each([
  'http:8080/a',
  'http/a',
  'https.test//a',
  'tv.test/http//a',
  'tp:lamp@tv.test/a',
  'an na:p w@tv.test:8080//a?u=http://b.test',
])('nothing is mended in %j, with or without a scheme', (typed) => {
  expect(enteredAddress(`http://${typed}`, 'https')).toBe(`http://${typed}`);
  // The usual scheme is "http" here, so that both calls must give the same text.
  expect(enteredAddress(typed, 'http')).toBe(`http://${typed}`);
});

test.each(['ftp://tv.test', 'stremio://tv', 'http://', ' '])('%j is no web address', (typed) => {
  expect(enteredAddress(typed, 'http')).toBeUndefined();
});

// The private 172 range ends at 172.31, and "10.example.com" only begins like a private address.
test.each([
  ['192.168.1.20:7000/a', 'http'],
  ['172.16.0.1', 'http'],
  ['localhost:7000', 'http'],
  ['[fd00::1]:7000', 'http'],
  ['tv.local/a', 'http'],
  ['172.32.0.1', 'https'],
  ['10.example.com', 'https'],
  ['10.0.example.com:7000', 'https'],
])('%s is usually reached by %s', (typed, scheme) => {
  expect(enteredAddress(typed, 'https')).toBe(`${scheme}://${typed}`);
  // A typed scheme wins, even for a server at home.
  expect(enteredAddress(`https://${typed}`, 'https')).toBe(`https://${typed}`);
});
