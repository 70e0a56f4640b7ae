/*
 * Fills a temporary data folder with an index of 200,000 titles, starts the app on it and works
 * its search through key presses. The fill uses a host of its own and closes it before the app
 * starts, so the app meets a finished index. One word is typed while the page's longest task is
 * recorded; then the query is narrowed and the page's work at rest is sampled. App, world and
 * folder are taken down in that order, whether or not the measuring succeeded.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { createHost } from '../host/create_host.ts';
import { fillDataFolder } from '../src/app/root/testing/fill_data_folder.ts';
import { RunningApp } from '../src/app/root/testing/running_app.ts';
import { searchIndexRepositoryProvider } from '../src/catalog/search_index/search_index_providers.ts';
import { entryOf } from '../src/catalog/search_index/testing/entries.ts';
import { hostProvider } from '../src/core/environment/host_provider.ts';
import { overrideValue, ProviderContainer } from '../src/platform/providers/providers.ts';
import type { SearchIndexEntry } from '../src/sources/offer/search_index_entry.ts';
import { sourceOf } from '../src/sources/testing/source_of.ts';
import { jsonAnswer } from '../test/world/backend/answers.ts';
import { startWorld, type World } from '../test/world/world.ts';
import type { Measurement } from '../tools/measurement.ts';
import { longestTask } from './longest_task.ts';

const TITLES = 200_000;
/**
 * TITLES has to be a multiple of this, because fill writes full pieces only: 200,000 / 10,000
 * gives 20 of them.
 */
const PIECE = 10_000;
const FOUND_AT_ONCE = 20;
/** By then what each start does in the background has ended. */
const START_WORK_MS = 8000;
const BETWEEN_LETTERS_MS = 500;
const REST_MS = 3000;
const ROUNDS = 3;

/** Whether the remote stays quick while results come and go with each letter, and what they cost at rest. */
export async function measure(): Promise<Measurement[]> {
  const folder = await mkdtemp(join(tmpdir(), 'orvy_bench_'));
  const world = await startWorld();
  let longest = Infinity;
  let atRest = Infinity;
  try {
    await fill(folder, world);
    // Film and series alternate: index 0 is a movie with a title, index 1 a tv entry with a name.
    // Their names are those of the first indexed titles, Evening Title 0 to 19.
    const found = Array.from({ length: FOUND_AT_ONCE }, (_, index) => ({
      id: 700_000 + index,
      media_type: index % 2 ? 'tv' : 'movie',
      ...(index % 2 ? { name: nameOf(index) } : { title: nameOf(index) }),
    }));
    world.backend.server.disturb('/tmdb/search/multi', { answer: jsonAnswer({ results: found }) });
    const backend = world.backend.url;
    const app = await RunningApp.start({ dataFolder: folder, surface: 'tv', backend });
    try {
      await openSearch(app.page);
      // The pauses after the letters belong to the measured span, so work that a letter sets off a
      // little later counts too.
      longest = await longestTask(app.page, () => type(app.page, 'evening', 'evening'));
      // Few enough that the end of the list is near.
      await type(app.page, ' title 12345', 'evening title 12345');
      // Letter case aside, eleven indexed names begin with the query by now: number 12345 and
      // numbers 123450 to 123459.
      atRest = await workAtRest(app.page);
    } finally {
      await app.close();
    }
  } finally {
    await world.close();
    // The app has to be closed before its folder goes. Node tries again when removal meets a
    // passing error such as EBUSY or ENOTEMPTY.
    await rm(folder, { recursive: true, maxRetries: 5 });
  }
  return [
    {
      name: 'The longest task of the page while a word is typed into the search',
      value: longest,
      unit: 'ms',
      atMost: 50,
    },
    {
      name: 'Processor time of its results at rest, of the time that passes',
      value: 100 * atRest,
      unit: '%',
      atMost: 3,
    },
  ];
}

/** The least of some rounds: what else a page does now and then is none of the search's. */
async function workAtRest(page: Page): Promise<number> {
  const browser = await page.context().newCDPSession(page);
  await browser.send('Performance.enable');
  // Both metrics are running totals in seconds, so only the difference of two readings tells
  // something. With 0.06 s of tasks in 3 s the share is 0.02, which measure reports as 2 %.
  const read = async () => {
    const { metrics } = await browser.send('Performance.getMetrics');
    const valueOf = (wanted: string) => metrics.find(({ name }) => name === wanted)!.value;
    return { time: valueOf('Timestamp'), work: valueOf('TaskDuration') };
  };
  let least = Infinity;
  for (let round = 0; round < ROUNDS; round++) {
    const before = await read();
    await wait(REST_MS);
    const after = await read();
    // Divides by the time the browser itself saw pass, not by REST_MS, since the timer and the
    // readings add some of their own.
    least = Math.min(least, (after.work - before.work) / (after.time - before.time));
  }
  return least;
}

/**
 * Goes from the hero through the rail to the on-screen keyboard. A key pressed before the focus
 * has arrived would act on the wrong element, hence the waits. Down and Enter go together, and the
 * focus on the first letter confirms both.
 */
async function openSearch(page: Page): Promise<void> {
  const focusIsOn = (id: string) => page.locator(`[data-focus-id="${id}"]:focus`).waitFor();
  // Until its titles have come, the focus may still be led to them.
  await focusIsOn('hero:play');
  await page.keyboard.press('ArrowLeft');
  await focusIsOn('rail:Home');
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await focusIsOn('kb:A');
  await page.getByRole('heading', { name: 'Trending' }).waitFor();
  await wait(START_WORK_MS);
}

/**
 * The letters are only what is pressed now, while the query is all that the field then holds. They
 * differ on the second call, which continues the first word.
 */
async function type(page: Page, letters: string, query: string): Promise<void> {
  for (const letter of letters) {
    await page.keyboard.press(letter === ' ' ? 'Space' : letter);
    await wait(BETWEEN_LETTERS_MS);
  }
  await page.getByRole('heading', { name: `Results for "${query}"` }).waitFor();
  // This further second still falls into the span that longestTask watches, so work that follows
  // the heading is not missed.
  await wait(2 * BETWEEN_LETTERS_MS);
}

async function fill(folder: string, { pictures }: World): Promise<void> {
  // Nobody answers there, so what was indexed stays.
  const configValues = { baseUrl: 'http://127.0.0.1:9' };
  await fillDataFolder(folder, [sourceOf('panel', { configValues, indexState: 'ready' })]);
  const host = await createHost({ dataFolder: folder });
  const providers = new ProviderContainer({ overrides: [overrideValue(hostProvider, host)] });
  // Each piece is awaited before the next is made, so only 10,000 entries are built at a time: 0
  // to 9,999 first, 190,000 to 199,999 last.
  await providers.read(searchIndexRepositoryProvider).stageAndReplace('panel', async (write) => {
    for (let first = 0; first < TITLES; first += PIECE) {
      const numbers = Array.from({ length: PIECE }, (_, index) => first + index);
      await write(numbers.map((number) => titleOf(number, pictures.origin)));
    }
  });
  // The repository works through the host, so the container goes first and the host after it.
  providers.dispose();
  await host.close();
}

/**
 * Odd numbers are series and even ones films, the same split as in the answers that measure
 * prepares, so equal names also agree in kind.
 */
function titleOf(number: number, pictures: string): SearchIndexEntry {
  return entryOf(nameOf(number), {
    sourceId: 'panel',
    mediaKind: number % 2 ? 'series' : 'movie',
    posterUrl: `${pictures}/t/p/w342/poster_${number}.jpg`,
  });
}

function nameOf(number: number): string {
  return `Evening Title ${number}`;
}
