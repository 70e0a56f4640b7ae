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
  expect(series.withSeries(episode('EN - Night Shift 1x02', 'Shows'))).toMatchObject([
    { mediaKind: 'episode', seriesId: first!.seriesId },
  ]);
});

test('an episode without a number belongs to no series', () => {
  const pilot = episode('Pilot', 'Series');
  expect(new PlaylistSeries().withSeries(pilot)).toEqual([pilot]);
});
