/*
 * Feeds made-up playlist episodes to PlaylistSeries one at a time and checks when a series row
 * comes in front of them. The order of the calls matters, since one instance numbers the series
 * and remembers which country came first.
 */
import { expect, test } from 'vitest';
import { Address } from '../../../platform/address/address.ts';
import { SearchIndexEntry } from '../../offer/search_index_entry.ts';
import { PlaylistSeries } from './playlist_series.ts';

const episode = (title: string, group: string) => {
  const url = Address.parse(`http://h.test/${encodeURI(title)}.mkv`)!;
  const item = { title, group, url, kind: 'episode' } as const;
  return SearchIndexEntry.fromM3uItem(item, 's1', new Date(0))!;
};

test('a series is shown, hidden and sorted by language as its first episode is', () => {
  const series = new PlaylistSeries();
  const [row, first] = series.withSeries(episode('Night Shift S01E01', 'XXX VF'));
  expect(row).toMatchObject({
    mediaKind: 'series',
    title: 'Night Shift',
    groupTitle: 'XXX VF',
    languageCodes: new Set(['fr']),
    seriesId: first!.seriesId,
  });
  // A list must match in length too, so this also proves that no second series row comes.
  expect(series.withSeries(episode('EN - Night Shift 1x02', 'Shows'))).toMatchObject([
    { mediaKind: 'episode', seriesId: first!.seriesId },
  ]);
});

test('a series is another one than its namesake of another country, whose id stays as it was', () => {
  const series = new PlaylistSeries();
  const names = ['FR - Ghosts', '[UK] Ghosts (US)', 'Ghosts (UK)', 'Ghosts (US)', 'Ghosts'];
  const rows = names.flatMap((name) => series.withSeries(episode(`${name} S01E01`, 'Series')));
  const listed = rows.filter(({ mediaKind }) => mediaKind === 'series');
  // "FR - Ghosts" names no country, so "us" is the first and keeps the plain id; "uk" then gets
  // one of its own. The ids end in "_" because no year follows.
  expect(listed.map(({ id }) => id)).toEqual(['m3u_series_s1_ghosts_', 'm3u_series_s1_ghosts uk_']);
  const numbers = rows.flatMap(({ mediaKind, seriesId }) =>
    mediaKind === 'episode' ? [seriesId] : [],
  );
  expect(numbers).toEqual([1, 1, 2, 1, 1]);
});

test('an episode without a number belongs to no series', () => {
  const pilot = episode('Pilot', 'Series');
  expect(new PlaylistSeries().withSeries(pilot)).toEqual([pilot]);
});
