/*
 * Checks the replay address for each form of catch-up a playlist can name. `urlOf` builds a
 * channel and a programme from a few options and returns the address as text, so a case states
 * only what differs from the defaults. The clock is fixed, which lets the expected addresses be
 * written out in full.
 */
import { expect, test } from 'vitest';
import { Address } from '../../../platform/address/address.ts';
import { m3uCatchupUrl } from './m3u_catchup_url.ts';

const HOUR_MS = 3_600_000;
const start = new Date('2026-03-05T20:00:00.900Z');
/**
 * The start in whole seconds; its 900 ms must be dropped, not rounded up.
 */
const from = 1_772_740_800;
/**
 * 25 hours after the start, well within the 3 days that a case gets by default.
 */
const now = new Date((from + 90_000) * 1000);

interface Case {
  readonly stream?: string;
  readonly type?: string;
  readonly source?: string;
  readonly days?: number;
  readonly startsAt?: Date;
  readonly durationMs?: number;
}

function urlOf(options: Case): string | undefined {
  const { stream = 'http://h.test/live/a.m3u8', type, source } = options;
  // Asking whether `days` is present tells an explicit undefined, which means no catch-up, from an
  // option left out, which means 3 days.
  const channel = {
    streamUrl: Address.parse(stream)!,
    catchupDays: 'days' in options ? options.days : 3,
    catchupType: type,
    catchupSource: source,
  };
  const { startsAt = start, durationMs = HOUR_MS } = options;
  const programme = { start: startsAt, durationMs, now };
  // The time zone matters only for the panel's archive: 20:00 UTC appears there as 21-00, the
  // March time in Paris.
  return m3uCatchupUrl(channel, programme, 'Europe/Paris')?.toString();
}

// 3 days are 72 hours: an age of 71 hours fits, one minute over 72 doesn't, and a negative age
// means that the programme hasn't begun.
test.each([
  ['2 days and 23 hours ago', 71 * HOUR_MS, true],
  ['3 days and a minute ago', 72 * HOUR_MS + 60_000, false],
  ['in a minute', -60_000, false],
])('with 3 days of catch-up, a programme that began %s: %s ms, %s', (_, ageMs, canPlay) => {
  const url = urlOf({ startsAt: new Date(now.getTime() - ageMs) });
  expect(url !== undefined).toBe(canPlay);
});

// Each case gives the options and the address expected. Some numbers need working out: 5,730,000
// ms are 5730 seconds, and `{duration:60}` makes 95 of them, since 95.5 is rounded down. The
// 90,000 seconds since the start become 1500 with `{offset:60}`, while `${offset}` gives the
// programme's length of 3600. Unknown fields such as `{x}` stay as they are, and `%7e` must keep
// its spelling.
test.each<[string, Case, string | undefined]>([
  ['no catch-up', { days: undefined, type: 'shift' }, undefined],
  ['the usual way', {}, `http://h.test/live/a.m3u8?utc=${from}&lutc=${from + 90_000}`],
  [
    'a stream with parameters',
    { type: 'shift', stream: 'http://H.test/a b.ts?utc=1&token=%7e&token=2' },
    `http://H.test/a b.ts?token=%7e&token=2&utc=${from}&lutc=${from + 90_000}`,
  ],
  [
    'a whole template',
    { source: ' http://c.test/?s={utc}&e={lutc}&d=${offset}&n={x} ' },
    `http://c.test/?s=${from}&e=${from + 3600}&d=3600&n={x}`,
  ],
  [
    'a query',
    { source: '?at=${start}', stream: 'http://h.test/a.ts?b=c' },
    `http://h.test/a.ts?at=${from}`,
  ],
  [
    'a file beside it',
    { source: '{Y}-{m}-{d}/{H}{M}{S}.ts' },
    'http://h.test/live/2026-03-05/200000.ts',
  ],
  [
    'fields in every form',
    { source: '?${utc}-${lutc}-${now}-{now}-${duration}-{duration:60}', durationMs: 5_730_000 },
    `http://h.test/live/a.m3u8?${from}-${from + 5730}-${from + 90_000}-${from + 90_000}-5730-95`,
  ],
  [
    'the time since the beginning, and the length',
    { source: '?{offset:60}-{offset}-${offset}' },
    'http://h.test/live/a.m3u8?1500-90000-3600',
  ],
  [
    'a query for a stream that has one',
    { type: 'append', source: '?utc={utc}', stream: 'http://h.test/tv/?token=a|Referer=b' },
    `http://h.test/tv/?token=a&utc=${from}`,
  ],
  [
    'a parameter for a stream without any',
    { type: 'append', source: '&utc={utc}', stream: 'http://h.test/tv/a.ts' },
    `http://h.test/tv/a.ts?utc=${from}`,
  ],
  [
    'the end of a path',
    { type: 'append', source: '/{utc}.ts', stream: 'http://h.test/tv' },
    `http://h.test/tv/${from}.ts`,
  ],
  [
    'the archive of a panel',
    { type: 'xc', stream: 'http://h.test/anna/lamp/7.ts|User-Agent=Evening' },
    'http://h.test/timeshift/anna/lamp/60/2026-03-05:21-00/7.ts',
  ],
  ['a panel that names no account', { type: 'xc', stream: 'http://h.test/7.ts' }, undefined],
  ['a path', { source: '../dvr/{utc}?x' }, `http://h.test/dvr/${from}?x`],
  ['a path of the server', { source: '/dvr/{duration}' }, 'http://h.test/dvr/3600'],
  ['a template that is no address', { source: 'http://h.test:port/' }, undefined],
])('%s', (_, options, expected) => {
  expect(urlOf(options)).toBe(expected);
});

// A length of 0 is raised to 1 second and 48 hours are cut to 86400. The path "/" has no file name
// to replace, so there is no archive.
test.each([
  ['/tv//index.m3u8?token=a', HOUR_MS, `/tv/archive-${from}-3600.m3u8?token=a`],
  ['/tv/mpegts', 0, `/tv/archive-${from}-1.m3u8`],
  ['/tv/video.ts', 48 * HOUR_MS, `/tv/archive-${from}-86400.ts`],
  ['/', HOUR_MS, undefined],
])('the Flussonic archive of %s', (path, durationMs, expected) => {
  const url = urlOf({ type: 'Flussonic', stream: `http://u:p@h.test:81${path}`, durationMs });
  expect(url).toBe(expected && `http://u:p@h.test:81${expected}`);
});
