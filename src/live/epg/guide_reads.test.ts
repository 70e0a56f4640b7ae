/*
 * Checks what the repository reads from stored guides: what is on now and next, programmes in a
 * window, and the search for guide channels. Rows are written straight into the tables by
 * storeGuide, so no download takes part and the repository isn't told of new data. The clock
 * stands at 20:00 UTC, and the times in the short programme texts are meant against it. A test can
 * fill the shared bindings map at any point, since the repository asks for it through a function.
 */
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { startTemporaryHost, type TemporaryHost } from '../../../test/temporary_host.ts';
import type { EpgChannelBinding } from '../../watch_state/epg_channel_binding.ts';
import type { EpgChannelRef } from './epg_channel_ref.ts';
import { EpgRepository } from './epg_repository.ts';

const now = new Date('2026-03-05T20:00:00Z');

let machine: TemporaryHost;
let repository: EpgRepository;
let bindings: Map<string, EpgChannelBinding>;

beforeEach(async () => {
  machine = await startTemporaryHost();
  const { host, folder } = machine;
  bindings = new Map();
  repository = new EpgRepository({
    host,
    http: host.http,
    supportPath: async () => join(folder, 'support'),
    clock: () => now,
    bindings: { bindingsByChannel: async () => bindings },
  });
});

afterEach(() => machine.end());

/** Programmes as "19:30-20:10 Title", by the name of their channel. */
type Programmes = Readonly<Record<string, readonly string[]>>;

/**
 * A channel gets its name plus ".id" as its id in the guide, which is also the key of its
 * programmes. An empty list stores a channel without programmes, which is enough for the searches.
 */
async function storeGuide(guideId: string, channels: Programmes): Promise<void> {
  const database = await repository.database();
  await database.executeMany(
    'INSERT INTO epg_channels (guide_id, channel_id, display_names) VALUES (?, ?, ?)',
    Object.keys(channels).map((name) => [guideId, `${name}.id`, name]),
  );
  const programmes = Object.entries(channels).flatMap(([name, texts]) =>
    texts.map((text) => {
      const [, start = '', end = '', title = ''] = /^(\S+)-(\S+) (.*)$/.exec(text) ?? [];
      return [guideId, `${name}.id`, title, timeOf(start), timeOf(end)];
    }),
  );
  await database.executeMany(
    'INSERT INTO epg_programs (guide_id, channel_key, title, start_ms, end_ms) VALUES (?, ?, ?, ?, ?)',
    programmes,
  );
}

/**
 * Times are all on 5 March in UTC, so a programme can't run past midnight; the longest one here
 * ends at 23:59.
 */
const timeOf = (time: string): number => Date.parse(`2026-03-05T${time}:00Z`);
/**
 * Id and name are the same text, so results that are keyed by channel id can be compared by name.
 */
const channelOf = (name: string): EpgChannelRef => ({ channelId: name, name, sourceId: 's1' });
/**
 * The order is the order of asking: the guide of source s1 comes before the one that belongs to no
 * source.
 */
const guides = [{ id: 'own', sourceId: 's1' }, { id: 'all' }];

/**
 * Gives "current, next" for each channel, with "-" where there is none. A channel with neither is
 * missing from the result.
 */
async function nowNext(...names: readonly string[]): Promise<Record<string, string>> {
  const shown = await repository.nowNextForChannels(names.map(channelOf), guides);
  const texts = [...shown].map(([id, { current, next }]) => [
    id,
    `${current?.title ?? '-'}, ${next?.title ?? '-'}`,
  ]);
  return Object.fromEntries(texts) as Record<string, string>;
}

test('a channel shows what began last, and next what begins when that has ended', async () => {
  await storeGuide('own', {
    Pause: ['18:00-19:00 Old', '19:00-20:00 Over', '19:30-20:30 News', '21:00-22:00 Film'],
    Overlap: ['19:50-20:10 News', '19:55-20:40 Talk', '20:30-20:50 Late', '20:40-21:00 Film'],
    Later: ['21:00-22:00 Film', '22:00-23:00 Night'],
    Ended: ['18:00-20:00 Old'],
    Whole: ['00:00-23:59 Loop'],
  });
  // At 20:00, Over has just ended, so Pause shows News. In Overlap both News and Talk are on, and
  // Talk began later, at 19:55; it ends at 20:40, so Late at 20:30 is passed over and Film at
  // 20:40 is next. Ended stopped exactly at 20:00 and is left out, as is the unknown channel.
  expect(await nowNext('Pause', 'Overlap', 'Later', 'Ended', 'Whole', 'Unknown')).toEqual({
    Pause: 'News, Film',
    Overlap: 'Talk, Film',
    Later: '-, Film',
    Whole: 'Loop, -',
  });
});

test('texts that were written for a web page read as they are meant', async () => {
  await storeGuide('own', {
    One: ['19:30-20:30 Caf&eacute; &amp; &OElig;uvre &yuml;&#8230; &unknown; R&B'],
  });
  // A name that is no known entity and a bare ampersand stay as they are.
  expect(await nowNext('One')).toEqual({ One: 'Café & Œuvre ÿ… &unknown; R&B, -' });
});

test('the first guide that goes on is asked, but a binding alone', async () => {
  await storeGuide('own', { One: ['10:00-11:00 Old'], Two: ['19:00-21:00 Own two'] });
  await storeGuide('all', { One: ['19:00-21:00 One'], Two: ['19:00-21:00 Two'] });
  await storeGuide('off', { Three: ['19:00-21:00 Three'] });
  // The own guide has nothing for One after 11:00, so the next guide answers; for Two it has, so
  // the later guide isn't used.
  expect(await nowNext('One', 'Two')).toEqual({ One: 'One, -', Two: 'Own two, -' });
  const bind = (channelId: string, guideId: string, guideChannelKey: string) =>
    bindings.set(channelId, { channelId, guideId, guideChannelKey });
  bind('One', 'off', 'Three.id');
  bind('Two', 'off', 'Gone.id');
  // A binding reaches even a guide that isn't in the list. If its channel has no programmes, no
  // other guide steps in, so Two disappears.
  expect(await nowNext('One', 'Two')).toEqual({ One: 'Three, -' });

  // The own programme ends at 11:00, exactly where the window begins, so it lies outside and the
  // second guide is used.
  const window = { from: new Date(timeOf('11:00')), to: new Date(timeOf('20:00')) };
  bindings.clear();
  const shown = await repository.programmesInWindow([channelOf('One')], guides, window);
  expect(shown.get('One')?.map(({ title }) => title)).toEqual(['One']);
});

test('what was found of a channel is forgotten with the data it was found in', async () => {
  await storeGuide('all', { One: ['19:00-21:00 All'] });
  expect(await nowNext('One')).toEqual({ One: 'All, -' });
  await storeGuide('own', { One: ['19:00-21:00 Own'] });
  // Rows inserted directly don't clear what was remembered of the channel. Deleting any guide
  // does, even one that was never stored, and the own guide is then found first.
  await repository.deleteGuide('other');
  expect(await nowNext('One')).toEqual({ One: 'Own, -' });
});

test('guide channels are found by a part of their name or id, in every script, and else by another spelling', async () => {
  const names = [
    'CANAL+ SPORT HD',
    'Россия 1',
    'Два',
    'قناة الجزيرة مباشر',
    'BBC One',
    'TV Pink',
    'ABC (WABC) New York, NY',
  ];
  await storeGuide('own', Object.fromEntries(names.map((name) => [name, []])));
  const search = async (text: string, limit = 50) => {
    const found = await repository.searchGuideChannels({ guideIds: ['own'], text, limit });
    return found.map(({ displayName }) => displayName);
  };
  expect(await search('canal sport')).toEqual(['CANAL+ SPORT HD']);
  expect(await search('РОССИЯ')).toEqual(['Россия 1']);
  expect(await search('два.id')).toEqual(['Два']);
  expect(await search('الجزيره')).toEqual(['قناة الجزيرة مباشر']);
  // This text has no letter or digit to search by, so channels are offered up to the limit.
  expect(await search('★', 2)).toHaveLength(2);
  // The country in front and the mark of quality behind don't count, and the digit 1 matches the
  // word One.
  expect(await search('UK: BBC 1 FHD')).toEqual(['BBC One']);
  expect(await search('BBC One ⭐️ [Not 24/7]')).toEqual(['BBC One']);
  expect(await search('RS: PINK TV')).toEqual(['TV Pink']);
  expect(await search('US: ABC 7 NEW YORK (WABC)')).toEqual(['ABC (WABC) New York, NY']);
  // A different number is a different channel, so BBC One is no answer to this.
  expect(await search('bbc 2')).toEqual([]);
});

test.each([
  ['HR: TV DOMA HD', ['Doma TV (HR)', 'TV Doma (SK)']],
  ['PL: CANAL+ 4K ULTRA HD', ['Canal+ 4K Ultra HD (PL)', 'Canal+ Ultra HD (FR)']],
  [
    'SE: V SPORT ULTRA HD',
    ['V Sport Ultra HD (SE)', 'V Sport 1 (SE)', 'V Sport Ultra HD (DK)', 'V Sport Ultra HD (NO)'],
  ],
  ['5 USA HD', ['5USA (UK)', 'Radio 5 (US)']],
  ['DOMA TV SK', ['TV Doma (SK)', 'Doma TV (HR)']],
])('by hand, the country of "%s" comes first', async (text, expected) => {
  // The stored order differs from the expected ones: for SE, the Danish and Norwegian channels
  // come before both Swedish ones.
  const names = [
    'TV Doma (SK)',
    '5USA (UK)',
    'Radio 5 (US)',
    'Canal+ Ultra HD (FR)',
    'V Sport Ultra HD (DK)',
    'V Sport Ultra HD (NO)',
    'Canal+ 4K Ultra HD (PL)',
    'V Sport 1 (SE)',
    'V Sport Ultra HD (SE)',
    'Doma TV (HR)',
  ];
  await storeGuide('own', Object.fromEntries(names.map((name) => [name, []])));
  const search = async (limit: number) => {
    const found = await repository.searchGuideChannels({ guideIds: ['own'], text, limit });
    return found.map(({ displayName }) => displayName);
  };
  expect(await search(50)).toEqual(expected);
  // With a limit of 1 the best match must still come, so the ranking has to happen before the list
  // is cut.
  expect(await search(1)).toEqual(expected.slice(0, 1));
});
