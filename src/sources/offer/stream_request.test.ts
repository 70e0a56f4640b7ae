/*
 * Checks that headers written behind an address are parted from it, and that the given User-Agent
 * holds unless the address names its own.
 */
import { expect, test } from 'vitest';
import { Address } from '../../platform/address/address.ts';
import { streamProtocolOfUrl } from './stream_protocol.ts';
import { streamRequestOf } from './stream_request.ts';

// Each row gives the written ending, what stays in the address, and the headers it adds. A value
// with a line break or without text is dropped, "100%" stays as written, and "|b" without an
// equals sign remains in the query.
test.each<[string, string, Record<string, string>]>([
  ['', '', {}],
  ['|user-agent=Late%20TV/1', '', { 'User-Agent': 'Late TV/1' }],
  [
    '?a=1|Referer=http://b.test/&Origin=100%',
    '?a=1',
    { Referer: 'http://b.test/', Origin: '100%' },
  ],
  ['|Referer=a%0D%0AHost:b&X-Empty=', '', {}],
  ['?name=a|b', '?name=a|b', {}],
])('a stream whose address ends in %j is asked for as its server knows it', (end, rest, own) => {
  const written = Address.parse(`http://h.test/a.m3u8${end}`)!;
  const { url, headers } = streamRequestOf(written, 'Evening/1');
  expect(url.toString()).toBe(`http://h.test/a.m3u8${rest}`);
  expect(headers).toEqual({ 'User-Agent': 'Evening/1', ...own });
  expect(streamProtocolOfUrl(written)).toBe('hlsManifest');
});
