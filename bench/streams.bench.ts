/*
 * Fills a host's search index with 200,000 made-up films, then times two ways to one of them: a
 * full-text query straight on the index database, and the app's own provider of candidates up to
 * its first result. The best time of the second is divided by the best of the first. Filling has
 * to come first, and titles are asked for by the same rule that made the entries, so each one can
 * be found.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Sqlite from 'better-sqlite3';
import { createHost } from '../host/create_host.ts';
import { movieCandidatesProvider } from '../src/catalog/discovery/movie_candidates.ts';
import { searchIndexRepositoryProvider } from '../src/catalog/search_index/search_index_providers.ts';
import { backendUrlProvider } from '../src/core/backend/backend_url.ts';
import { hostProvider } from '../src/core/environment/host_provider.ts';
import { Address } from '../src/platform/address/address.ts';
import {
  asyncProvider,
  override,
  overrideValue,
  ProviderContainer,
} from '../src/platform/providers/providers.ts';
import { SearchIndexEntry } from '../src/sources/offer/search_index_entry.ts';
import { sourcesRepositoryProvider } from '../src/sources/store/sources_repository.ts';
import { sourceOf } from '../src/sources/testing/source_of.ts';
import { StandInServer } from '../test/world/stand_in_server.ts';
import type { Measurement } from '../tools/measurement.ts';

const TITLE_COUNT = 200_000;
const BATCH_SIZE = 500;
const ROUNDS = 20;
const WORDS = 'Lamp Harbour Salt Road Winter Ferry Copper Rain Glass Orchard Paper Admiral'.split(
  ' ',
);

/** How long a film takes from its opening to the first stream, while the film database is silent. */
export async function measure(): Promise<Measurement[]> {
  const folder = mkdtempSync(join(tmpdir(), 'orvy_bench_'));
  const silent = await StandInServer.start();
  // An hour, far longer than the rounds should take: a stream that had to wait for this server
  // would not come in time.
  silent.disturb(/./, { delayMs: 3_600_000 });
  const host = await createHost({ dataFolder: folder });
  const providers = new ProviderContainer({
    overrides: [
      overrideValue(hostProvider, host),
      override(
        backendUrlProvider,
        asyncProvider(() => silent.origin),
      ),
    ],
  });
  let bare = Infinity;
  let opening = Infinity;
  try {
    await fill(providers);
    const index = new Sqlite(join(folder, 'support', 'orvy_source_search.db'), { readonly: true });
    const statement = index.prepare(
      `SELECT * FROM search_index_entries WHERE rowid IN
       (SELECT rowid FROM search_index_fts_v2 WHERE search_index_fts_v2 MATCH ?) LIMIT 128`,
    );
    // In turns, and the best of each: other programs disturb both alike.
    for (let round = 0; round < ROUNDS; round++) {
      // Another film each round, the last being 19 * 9,973 = 189,487, which must stay below
      // TITLE_COUNT. Round 1 looks for "Harbour Road 9973", as the query "harbour* road* 9973*".
      const title = titleOf(round * 9_973);
      const words = title.toLowerCase().split(' ');
      bare = Math.min(bare, await time(async () => void statement.all(`${words.join('* ')}*`)));
      opening = Math.min(opening, await time(() => firstStream(providers, title)));
    }
    index.close();
  } finally {
    // Users go before what they use: the providers hold the host, and its databases lie in the
    // folder, which goes last.
    providers.dispose();
    await host.close();
    await silent.close();
    rmSync(folder, { recursive: true });
  }
  return [
    {
      name: 'The first stream of a film among 200,000, against the bare full-text query',
      value: opening / bare,
      unit: 'times',
      atMost: 5,
    },
  ];
}

async function time(work: () => Promise<void>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

async function firstStream(providers: ProviderContainer, title: string): Promise<void> {
  const candidates = movieCandidatesProvider({ contentId: 'movie:1', title });
  let stop = (): void => undefined;
  // This function runs at once, so stop is set before the await goes on. A search that completes
  // without a candidate gives undefined, which fails below instead of counting as a time.
  const found = await new Promise<string | undefined>((resolve) => {
    stop = providers.listen(candidates, ({ value }) => {
      const [first] = value?.candidates ?? [];
      if (first || value?.complete) resolve(first?.title);
    });
  });
  stop();
  if (found !== title) throw new Error('The film was not found.');
}

async function fill(providers: ProviderContainer): Promise<void> {
  await providers.read(sourcesRepositoryProvider).upsertSource(sourceOf('s1', { type: 'm3u' }));
  await providers.read(searchIndexRepositoryProvider).stageAndReplace('s1', async (write) => {
    // 400 batches of 500. TITLE_COUNT must be a multiple of BATCH_SIZE, or the last batch would
    // run past it.
    for (let start = 0; start < TITLE_COUNT; start += BATCH_SIZE) {
      await write(Array.from({ length: BATCH_SIZE }, (_, index) => entryOf(start + index)));
    }
  });
}

function entryOf(number: number): SearchIndexEntry {
  const url = Address.parse(`http://panel.example/movie/anna/lamp/${number}.mkv`)!;
  const item = { title: titleOf(number), url, kind: 'movie', group: 'Films' } as const;
  return SearchIndexEntry.fromM3uItem(item, 's1', new Date())!;
}

/** Two words that thousands share, and a number. */
function titleOf(number: number): string {
  // The second word changes every 12 numbers: 14 gives "Salt Harbour 14". Pairs repeat after 144,
  // so only the number makes a title unique.
  const word = (place: number): string => WORDS[place % WORDS.length]!;
  return `${word(number)} ${word(Math.trunc(number / WORDS.length))} ${number}`;
}
