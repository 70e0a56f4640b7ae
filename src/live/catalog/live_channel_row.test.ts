/*
 * Checks the conversion between a live channel and its table row in both directions, along with
 * the rules for group keys and for changing a channel's source. The channels are built from one
 * small sample, in which each test overrides just the fields it is about.
 */
import { expect, test } from 'vitest';
import { Address } from '../../platform/address/address.ts';
import { LiveChannel } from '../../sources/offer/live_channel.ts';
import { liveChannelFromRow, liveChannelToRow } from './live_channel_row.ts';

/**
 * The space at the end of the group name is deliberate: it shows that rows are stored with trimmed
 * names.
 */
function channel(values: Partial<LiveChannel> = {}): LiveChannel {
  return {
    id: 's1:m3u_a',
    name: 'News 24 HD',
    groupName: 'Info ',
    streamUrl: Address.parse('http://h.test/a.ts')!,
    protocol: 'mpegTs',
    isAdult: false,
    ...values,
  };
}

/**
 * The row is written for s2 although the id begins with s1, so a test can tell which source was
 * stored.
 */
function rowOf(values: Partial<LiveChannel> = {}) {
  return liveChannelToRow(channel(values), 's2', '2026-03-05T07:00:00.000Z');
}

test('a channel comes back from its row, with the key of its group', () => {
  const full = channel({
    groupName: 'Sports',
    groupKey: '12',
    sourceId: 's1',
    sourceName: 'Home',
    logoUrl: Address.parse('logos/a b.png'),
    epgChannelId: 'news.test',
    epgChannelName: 'News',
    channelNumber: 4,
    catchupDays: 7,
    catchupType: 'append',
    catchupSource: '?utc={utc}',
    isAdult: true,
  });
  // The write time may be empty, as it is not read back into the channel.
  expect(liveChannelFromRow(liveChannelToRow(full, 's1', ''))).toEqual(full);
});

test('a row is stored under the given source and found by the raw names', () => {
  expect(rowOf()).toMatchObject({
    id: 's1:m3u_a',
    source_id: 's2',
    group_name: 'Info',
    group_key: 'Info',
    search_text: 'news 24 hd info',
  });
});

// An empty key counts as no group even beside the name "News"; the name stands in only where the
// key is absent, as in the first case, and a blank name gives none either.
test.each<[Partial<LiveChannel>, string | undefined, string]>([
  [{ groupName: '  ' }, undefined, 'Ungrouped'],
  [{ groupName: 'News', groupKey: '' }, undefined, 'Ungrouped'],
  [{ groupName: 'News', groupKey: ' 12 ' }, '12', '12'],
])('the group of %j is %j, stored as %j', (values, key, storedKey) => {
  expect(LiveChannel.groupKeyOrName(channel(values))).toBe(key);
  expect(rowOf(values).group_key).toBe(storedKey);
});

// The address does not parse, the protocol is not spelled in a known way, and 2 counts as true
// like any number but 0.
test('damaged values of a row fall back, so that the list still shows', () => {
  const row = {
    ...rowOf(),
    stream_url: 'http://[bad',
    logo_url: '',
    protocol: 'MPEGTS',
    is_adult: 2,
  };
  const read = liveChannelFromRow(row);
  expect(read).toMatchObject({ logoUrl: undefined, protocol: 'unknown', isAdult: true });
  expect(read.streamUrl.toString()).toBe('');
  // A value of the wrong type is not smoothed over: it throws an error that names the column.
  expect(() => liveChannelFromRow({ ...row, name: 7 })).toThrow('name');
});

test('another source keeps the name of the old one unless it brings its own', () => {
  const old = channel({ sourceId: 's1', sourceName: 'Home' });
  expect(LiveChannel.withSource(old, 's2')).toEqual({ ...old, sourceId: 's2' });
  expect(LiveChannel.withSource(old, 's2', 'Club').sourceName).toBe('Club');
});
