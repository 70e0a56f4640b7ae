/*
 * Checks which typed texts count as a panel's playlist link, and which account is read from them.
 */
import { expect, test } from 'vitest';
import { parseXtreamGetPhpLink } from './parse_xtream_link.ts';

// Covers a kept port, a missing scheme, capitals, swapped parameters, an encoded `&` and a
// fragment.
test.each([
  ['http://h:8080/get.php?username=u&password=ab&type=m3u_plus', 'http://h:8080', 'u', 'ab'],
  [' tv.test/panel/GET.PHP?password=a%26b&username=u ', 'http://tv.test', 'u', 'a&b'],
  ['HTTPS://TV.test/get.php?username=u&password=p#x', 'https://tv.test', 'u', 'p'],
])('%s is an account', (typed, server, username, password) => {
  expect(parseXtreamGetPhpLink(typed)).toEqual({ server, username, password });
});

// Nothing typed, a blank password, two other file names and a missing host.
test.each([
  '',
  'http://tv.test/get.php?username=u&password= ',
  'http://tv.test/get.php5?username=u&password=p',
  'http://tv.test/list.m3u?username=u&password=p',
  'http:///get.php?username=u&password=p',
])('%j is none', (typed) => {
  expect(parseXtreamGetPhpLink(typed)).toBeUndefined();
});
