/*
 * Checks what the search index makes of playlist entries: title, year, quality, language, season
 * and protocol. The helper lets m3uEntryKind choose the kind, so its tests cover that choice
 * together with fromM3uItem; the one about relative addresses builds its item by hand.
 */
import { expect, test } from 'vitest';
import { Address } from '../../platform/address/address.ts';
import { m3uEntryKind } from '../m3u/client/m3u_entry_kind.ts';
import { type M3uItem, SearchIndexEntry } from './search_index_entry.ts';

function entryOf(title: string, group?: string, address = 'http://h.test/1.mkv') {
  const url = Address.parse(address)!;
  const item: M3uItem = { title, url, kind: m3uEntryKind(title, group, url), group };
  return SearchIndexEntry.fromM3uItem(item, 's1', new Date(0));
}

test('a film of a playlist is described by its title and group', () => {
  expect(entryOf('Astérix & Obélix : Mission Cléopâtre (2002) 1080p', 'FILMS VF')).toMatchObject({
    id: 's1_http://h.test/1.mkv',
    normalizedTitle: 'asterix obelix mission cleopatre',
    releaseYear: 2002,
    qualityHint: '1080p',
    languageCodes: new Set(['fr']),
    languageSignal: 'explicit',
    seasonNumber: undefined,
  });
  // Without a quality word in the title the whole group name serves as the hint.
  expect(entryOf('Movie', '4K FILMS')?.qualityHint).toBe('4K FILMS');
  expect(entryOf(' - ')).toBeUndefined();
});

test('a film keeps its id wherever a playlist with relative addresses lies', () => {
  // The stream is played from url, while the id comes from writtenUrl and so survives a change of
  // server.
  const [url, writtenUrl] = [Address.parse('http://cdn7.test/a.mkv')!, Address.parse('a.mkv')!];
  const item: M3uItem = { title: 'Heat', url, writtenUrl, kind: 'movie' };
  const entry = SearchIndexEntry.fromM3uItem(item, 's1', new Date(0));
  expect(entry).toMatchObject({ id: 's1_a.mkv', streamUrl: url });
});

test('an episode is found by the title of its series', () => {
  expect(entryOf('Stranger Things S01E02')).toMatchObject({
    searchTextNormalized: 'stranger things s01e02 stranger things',
    normalizedSeriesTitle: 'stranger things',
    seasonNumber: 1,
    episodeNumber: 2,
  });
});

test.each([
  ['FILMS', undefined],
  ['Series', 3],
])('in the group %s, "3-10 to Yuma (2007)" is of season %s', (group, seasonNumber) => {
  // Only an episode is searched for a season: in Series the "3-10" is read as one, in FILMS it
  // isn't.
  expect(entryOf('3-10 to Yuma (2007)', group)).toMatchObject({ seasonNumber });
});

test.each([
  ['http://h.test/live/1.ts?token=a.m3u8', 'mpegTs'],
  ['http://h.test/LIVE/1.M3U8', 'hlsManifest'],
  ['http://h.test/1.mkv#.ts', 'progressive'],
])('%s is streamed as %s', (url, protocol) => {
  // Only the path decides: neither the query's .m3u8 nor the fragment's .ts counts, and capitals
  // make no difference.
  expect(entryOf('Movie', undefined, url)?.protocol).toBe(protocol);
});
