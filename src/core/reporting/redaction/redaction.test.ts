/*
 * Pins down the two strengths of redaction side by side: the log form, which keeps hosts, and the
 * report form, which also removes hosts, people, folders and title numbers. Further tests cover
 * the time that long texts take, texts that are one address, and the deep copy of values. The
 * expected texts are exact, so a change to one pattern or to the order of replacements shows up
 * here.
 */
import { expect, test } from 'vitest';
import { Address } from '../../../platform/address/address.ts';
import { logRedactor } from './log_redactor.ts';
import { scrubText, scrubUrlText } from './scrub_text.ts';
import { scrubValue } from './scrub_value.ts';

/**
 * Shared by both tables, so the forms can be compared: the log line keeps the host and the email,
 * the report loses both.
 */
const LINE =
  'open http://u:p@tv.example.net:80/live/anna/s3cret/42.ts?token=abc&type=m3u_plus&output=ts#x by bob@mail.example password=hunter2';

// The row with 24 and 23 letters marks the limit for secret segments: 24 without a dot are hidden,
// 23 stay. Port 99999 makes the address unreadable, and then all of it becomes "***" instead of
// passing through.
test.each([
  [
    LINE,
    'open http://tv.example.net:80/live/***/***/42.ts?type=m3u_plus&output=ts by bob@mail.example password=***',
  ],
  ['http://h.test/anna/s3cret/42.m3u8?type=%zz', 'http://h.test/***/***/42.m3u8'],
  ['http://h.test/timeshift/u/p/95/a.ts', 'http://h.test/timeshift/***/***/95/a.ts'],
  ['http://h.test/?Type=a%20b&password=x', 'http://h.test/?Type=a b'],
  [`http://h.test/${'a'.repeat(24)}/${'b'.repeat(23)}`, `http://h.test/***/${'b'.repeat(23)}`],
  ['http://u:p@[2001:db8::1]:80/live/u/p/1.ts', 'http://[2001:db8::1]:80/live/***/***/1.ts'],
  ['http://h.test:99999/live/u/p/1.ts', '***'],
  ['Authorization: Basic dTpw, next', 'Authorization: ***, next'],
  ['with bearer abc.def==', 'with bearer ***'],
  ['{"username":"anna","mac":"00:1A"}', '{"username":"***","mac":"***"}'],
])('a log line keeps hosts and loses secrets: %s', (text, expected) => {
  expect(logRedactor(text)).toBe(expected);
});

// Some rows guard against too much or too little matching. "nottmdb.org" merely ends like a known
// domain and must lose its host, while "/settings/sources/:id" is a route of the app and must not
// be taken for a folder. The apostrophe in "O'Neil" must not end the path early, or the rest of
// the name would stay.
test.each([
  [LINE, 'open http://[source-host]/…/42.ts by [redacted-email] password=[Filtered]'],
  ['http://h.test', 'http://[source-host]'],
  [`http://h.test/list/${'a1'.repeat(12)}`, 'http://[source-host]/…/***'],
  ['http://u:p@[2001:db8::1]/live/u/p/1.ts', 'http://[source-host]/…/1.ts'],
  ['https://API.tmdb.org:443/3/movie?api_key=x', 'https://api.tmdb.org:443/3/movie'],
  ['https://api.tmdb.org/3/tv/1396/season/1', 'https://api.tmdb.org/3/tv/***/season/1'],
  ['https://v3.strem.io/meta/movie/tt0133093.json', 'https://v3.strem.io/meta/movie/***.json'],
  ['http://h.test/tmdb/movie/603', 'http://[source-host]/…/***'],
  ['no credits of tv/1396, cid=movie:603', 'no credits of tv/***, cid=movie:***'],
  ['https://nottmdb.org/3/movie', 'https://[source-host]/…/movie'],
  ["Failed host lookup: 'tv.example.net'", "Failed host lookup: '[source-host]'"],
  ["Failed host lookup: '10.0.0.7'", "Failed host lookup: '[ip]'"],
  ['getaddrinfo ENOTFOUND tv.example.net', 'getaddrinfo ENOTFOUND [source-host]'],
  ['connect ECONNREFUSED 10.0.0.7:8080', 'connect ECONNREFUSED [ip]:8080'],
  ['source src_a1B2 or stremio:xyz_1', 'source src_*** or stremio:***'],
  ['from bob@mail.example-anna@mail.example', 'from [redacted-email]'],
  ['The disk is full: /home/anna/.local/share/orvy/a.json', 'The disk is full: a.json'],
  [
    "rename '/home/Anna O'Neil/a.json' -> '/home/Anna O'Neil/b.json'",
    "rename 'a.json' -> 'b.json'",
  ],
  [
    '/Users/anna/a.db was damaged; it is kept as /Users/anna/b',
    'a.db was damaged; it is kept as b',
  ],
  [String.raw`open 'C:\\Users\\Anna M\\orvy/a.db'`, "open 'a.db'"],
  ['at file:///home/anna/orvy/main.js:1:2', 'at main.js:1:2'],
  ['/settings/sources/:id', '/settings/sources/:id'],
])('a report loses hosts and people too: %s', (text, expected) => {
  expect(scrubText(text)).toBe(expected);
});

// Guards against patterns that start over at each character: with 200,000 repeats, quadratic work
// would far exceed the second allowed. The texts hold nothing private, so they must also come back
// unchanged.
test.each(['a', '/', ' /a', ' /a b'])('a long text of %j takes no time', (part) => {
  const start = performance.now();
  const text = part.repeat(200_000);
  expect(scrubText(text)).toBe(text);
  expect(performance.now() - start).toBeLessThan(1000);
});

// Known hosts keep host and path but lose query and fragment. "search=velvet.json" is hidden for
// its equals sign, although it has a dot. The last text only contains an address, so it goes the
// way of plain text.
test('a text that is an address keeps its report form, any other is scrubbed as text', () => {
  expect(scrubUrlText(' https://image.tmdb.org/live/u/p/1.ts?x=1#y ')).toBe(
    'https://image.tmdb.org/live/***/***//1.ts',
  );
  expect(scrubUrlText('https://v3.strem.io/catalog/movie/top/search=velvet.json')).toBe(
    'https://v3.strem.io/catalog/movie/top/***',
  );
  expect(scrubUrlText('see http://h.test/a/b')).toBe('see http://[source-host]/…/b');
});

// The set becomes a list, the date an ISO text and the error its own text; the password is
// filtered by its key alone, as "hunter2" looks like any word.
test('values are copied deeply, scrubbed, and may hold themselves', () => {
  const value: Record<string, unknown> = {
    servers: new Set([Address.parse('http://u:p@h.test/get.php?username=u')]),
    at: new Date(0),
    count: 3,
    password: 'hunter2',
    error: new Error('password=hunter2'),
  };
  // Added afterwards, since a literal can't refer to itself while it is being built.
  value.self = value;
  expect(scrubValue(value)).toEqual({
    servers: ['http://[source-host]/…/get.php'],
    at: '1970-01-01T00:00:00.000Z',
    count: 3,
    password: '[Filtered]',
    error: 'Error: password=[Filtered]',
    self: '[circular]',
  });
});
