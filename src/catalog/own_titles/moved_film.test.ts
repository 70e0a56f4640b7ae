/*
 * Checks that a kept film whose address has changed is matched with its present index entry, and
 * that the entry leads back to the kept id. Entries are written to an index over a fresh database
 * for each test, then looked up by name, year and the end of the address. The later cases show
 * where the search must give nothing rather than a wrong film.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  createSourceDatabaseWorld,
  type SourceDatabaseWorld,
} from '../../core/storage/source_database/testing/source_database_world.ts';
import { SearchIndexRepository } from '../search_index/search_index_repository.ts';
import { entryOf } from '../search_index/testing/entries.ts';
import { findMovedFilm, formerFilmId } from './moved_film.ts';

let world: SourceDatabaseWorld;
let index: SearchIndexRepository;
beforeEach(async () => {
  world = await createSourceDatabaseWorld();
  index = new SearchIndexRepository(world.access);
});
afterEach(() => world.end());

/** Where films lie, by their places in a playlist. */
const lists: Record<string, (place: number) => { before: string; now: string }> = {
  'a panel': (n) => ({
    before: `http://a.tv/movie/anna/one/${n}.mkv`,
    now: `http://b.tv:80/movie/anna/two/${n}.mkv`,
  }),
  'files of another kind': (n) => ({
    before: `http://a.tv/movie/anna/one/${n}.mkv`,
    now: `http://a.tv/movie/anna/two/${n}.mp4`,
  }),
  'addresses with options': (n) => ({
    before: `http://a.tv/${n}.mkv?t=one|User-Agent=TV`,
    now: `http://a.tv/${n}.mkv?t=two`,
  }),
  'one file for all': (n) => ({
    before: `http://a.tv/play.php?p=one&id=${n}`,
    now: `http://a.tv/play.php?p=two&id=${n}`,
  }),
  'a folder for each': (n) => ({
    before: `http://a.tv/one/${n}/index.m3u8`,
    now: `http://a.tv/two/${n}/index.m3u8`,
  }),
};

test.each(Object.entries(lists))('with %s each film is found again', async (_, placeOf) => {
  // The first two films share name and year, so only their addresses tell them apart; the third
  // differs by year as well. With a folder for each, the file is "index.m3u8" for all: for film 0
  // its own new address shares four parts with the old one, that of film 1 only three.
  const years = [2021, 2021, 1984];
  const present = years.map((year, place) =>
    entryOf(`Dune (${year})`, { id: `list_1_${placeOf(place).now}`, sourceId: 'list_1' }),
  );
  await index.writeEntries(present);
  const kept = years.map((year, place) => ({
    entryId: `list_1_${placeOf(place).before}`,
    name: 'Dune',
    year,
  }));
  const found = await Promise.all(kept.map((film) => findMovedFilm(index, film)));
  expect(found.map((film) => film?.id)).toEqual(present.map(({ id }) => id));
  // The way back works only because the old ids were never written: a kept id that the index still
  // has is not a former one.
  const former = await Promise.all(present.map((film) => formerFilmId(index, film, kept)));
  expect(former).toEqual(kept.map(({ entryId }) => entryId));
});

/**
 * The file is the same for each folder given, so what comes before it decides the outcome.
 */
const number = (address: string) => `list_1_${address}/7.mkv`;

test.each([
  ['on the same server', 'http://b.tv/movie/anna/one'],
  ['of the same user', 'http://a.tv/movie/bob/two'],
])('what another device brought without a name is found by its number %s', async (_, address) => {
  // The first case shares only the host with this entry, the second only the folder. One of the
  // two is enough.
  await index.writeEntries([
    entryOf('Dune', { id: number('http://b.tv/movie/bob/two'), sourceId: 'list_1' }),
  ]);
  expect(await findMovedFilm(index, { entryId: number(address) })).toMatchObject({ title: 'Dune' });
});

test('a film that is called like a file is found again', async () => {
  const present = entryOf('It.2017.1080p.BluRay.x264-GRP', {
    id: number('http://b.tv/movie/bob/two'),
    sourceId: 'list_1',
  });
  // The second title begins with the same word, and must not be taken for the kept film.
  await index.writeEntries([present, entryOf('It Follows', { sourceId: 'list_1' })]);
  const kept = { entryId: number('http://a.tv/movie/anna/one'), name: 'It' };
  expect(await findMovedFilm(index, kept)).toMatchObject({ id: present.id });
});

test('a film whose file is called like all others is not looked for under their names', async () => {
  const entryId = (place: number) => `list_1_http://a.tv/${place}/index.m3u8`;
  // All three pass the look at the file. "Heat" and "Alien" then fail by name; the nameless one
  // goes on to the search by number, which ends at once because "index.m3u8" is no number.
  const kept = ['Heat', 'Alien', undefined].map((name, place) => ({
    entryId: entryId(place),
    name,
  }));
  // Set before the search, to show that it ends without opening the index.
  const ask = vi.spyOn(index, 'open');
  const film = entryOf('Dune', { id: entryId(9), sourceId: 'list_1' });
  expect(await formerFilmId(index, film, kept)).toBeUndefined();
  expect(ask).not.toHaveBeenCalled();
});

// Each row changes one thing about a film that would otherwise be found. The last leaves out the
// name, so that only the number is left, and neither host nor folder agrees.
test.each([
  ['that is called otherwise', { name: 'Heat' }],
  ['of another year', { name: 'Dune', year: 1984 }],
  ['with another number', { name: 'Dune', entryId: 'list_1_http://a.tv/movie/anna/one/8.mkv' }],
  ['whose file only begins alike', { name: 'Dune', entryId: 'list_1_http://a.tv/7.1984' }],
  ['of another source', { name: 'Dune', entryId: 'list_2_http://a.tv/movie/anna/one/7.mkv' }],
  ['without a name, from another server and of another user', {}],
])('no other film is taken for one %s', async (_, kept) => {
  await index.writeEntries([
    entryOf('Dune (2021)', { id: number('http://b.tv/movie/bob/two'), sourceId: 'list_1' }),
  ]);
  // The row is spread last, so that its own entryId replaces the usual one.
  const film = { entryId: number('http://a.tv/movie/anna/one'), ...kept };
  expect(await findMovedFilm(index, film)).toBeUndefined();
});
