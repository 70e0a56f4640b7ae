import { expect, test } from 'vitest';
import { Address } from '../../../platform/address/address.ts';
import { streamAddress } from './stream_addresses.ts';
import { xtreamCatchupUrl } from './xtream_catchup_url.ts';

const HOUR_MS = 3_600_000;
const now = new Date('2026-03-05T09:00:00Z');

function replay(
  url: string,
  hoursAgo = 2,
  hours = 1,
  days?: number,
  catchupSource?: string,
): string | undefined {
  const start = new Date(now.getTime() - hoursAgo * HOUR_MS);
  const programme = { start, durationMs: hours * HOUR_MS, now };
  const channel = { streamUrl: Address.parse(url)!, catchupDays: days, catchupSource };
  return xtreamCatchupUrl(channel, programme)?.toString();
}

test('only what cannot stand in a path is encoded, for programmes of the past too', () => {
  const account = { baseUrl: 'http://h.test/tv', username: 'a@b.c', password: "p#?/% é$&'+~" };
  const live = streamAddress(account, 'live', 7, 'ts').toString();
  expect(live).toBe("http://h.test/tv/live/a@b.c/p%23%3F%2F%25%20%C3%A9$&'+~/7.ts");
  expect(replay(live)).toBe(
    "http://h.test/tv/timeshift/a@b.c/p%23%3F%2F%25%20%C3%A9$&'+~/60/2026-03-05:07-00/7.ts",
  );
});

test.each<[string, Parameters<typeof replay>, string | undefined]>([
  [
    'a short address',
    ['http://u/u/u/7.ts?x=1'],
    'http://u/timeshift/u/u/60/2026-03-05:07-00/7.ts?x=1',
  ],
  ['a film', ['http://h/movie/u/p/7.ts'], undefined],
  ['an address without an account', ['http://h/p/7.ts'], undefined],
  ['a file without a number', ['http://h/live/u/p/x.ts'], undefined],
  [
    '20 seconds',
    ['http://h/live/u/p/7', 2, 0.005],
    'http://h/timeshift/u/p/1/2026-03-05:07-00/7.ts',
  ],
  ['30 hours', ['http://h/live/u/p/7', 2, 30], 'http://h/timeshift/u/p/1440/2026-03-05:07-00/7.ts'],
  [
    'a panel in summer time',
    ['http://h/live/u/p/7', -2400, 1, undefined, 'Europe/Paris'],
    'http://h/timeshift/u/p/60/2026-06-13:11-00/7.ts',
  ],
  [
    'a panel where it was still yesterday',
    ['http://h/live/u/p/7', 2, 1, 7, 'America/Los_Angeles'],
    'http://h/timeshift/u/p/60/2026-03-04:23-00/7.ts',
  ],
  [
    'a panel whose zone nobody knows',
    ['http://h/live/u/p/7', 2, 1, 7, 'Home/Cellar'],
    'http://h/timeshift/u/p/60/2026-03-05:07-00/7.ts',
  ],
  ['more days ago than are kept', ['http://h/live/u/p/7.ts', 8 * 24, 1, 7], undefined],
  ['tomorrow', ['http://h/live/u/p/7.ts', -24, 1, 7], undefined],
])('%s is replayed where it can be', (_, programme, expected) => {
  expect(replay(...programme)).toBe(expected);
});
