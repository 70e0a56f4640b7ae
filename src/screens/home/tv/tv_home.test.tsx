/*
 * Drives the TV home and the billboard in a browser by key presses, and checks where the focus
 * ends up and that content arriving late doesn't shift it on the screen. Overridden providers give
 * the answers, the catalogs are made here, and a test swaps them while the page is open. Checks on
 * the focus poll, since it may move a little later, while some positions are read straight after
 * the swap.
 */
import { useEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { continueWatchingProvider } from '../../../account/watching/continue_watching.ts';
import { titleLogoProvider } from '../../../catalog/tmdb/tmdb_providers.ts';
import type { HomeCatalog, HomeRow } from '../../../catalog/tmdb/tmdb_titles.ts';
import { TURN_MS } from '../../../orvy_design/hero/use_rotation.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import {
  AsyncValue,
  asyncProvider,
  type Override,
  overrideFamily,
  overrideValue,
  streamProvider,
} from '../../../platform/providers/providers.ts';
import { withResolvers } from '../../../platform/providers/with_resolvers.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { unseenSourceIssuesProvider } from '../../../sources/problems/unseen_source_issues.ts';
import { sourcesNotifierProvider } from '../../../sources/store/sources_notifier.ts';
import {
  stremioCatalogItemsProvider,
  stremioHomeCatalogsProvider,
} from '../../../sources/stremio/catalog/home_catalogs.ts';
import type { StremioMetaPreview } from '../../../sources/stremio/client/stremio_meta_preview.ts';
import { favoriteRecordsProvider } from '../../../watch_state/favorite_records_provider.ts';
import type { HomeActions } from '../actions/use_home_actions.ts';
import { homeCatalogLoadingProvider } from '../data/home_catalog.ts';
import { tmdbHomeCatalogProvider } from '../data/tmdb_home_catalog.ts';
import { TvBillboard } from './tv_billboard.tsx';
import { TvHomeBody } from './tv_home_body.tsx';

const { host, render } = testRoot();

const doNothing = () => {};
const nothing = AsyncValue.data([]);
/**
 * The lists start empty and already answered, so a test sees just what it adds. A test that passes
 * its own override for one of these providers counts on the later one winning.
 */
const overrides = [
  overrideValue(continueWatchingProvider, nothing),
  overrideValue(favoriteRecordsProvider, nothing),
  overrideValue(sourcesNotifierProvider, nothing),
  overrideValue(stremioHomeCatalogsProvider, nothing),
  overrideValue(unseenSourceIssuesProvider, []),
  overrideValue(homeCatalogLoadingProvider, false),
  overrideValue(tmdbHomeCatalogProvider, AsyncValue.data<HomeCatalog>({ rows: [] })),
  overrideFamily(titleLogoProvider, () => asyncProvider(() => undefined)),
];

/**
 * Eight films with keys such as movies:2, from which the cards make their focus labels. They have
 * no poster, so the cards draw their placeholders.
 */
function row(id: string): HomeRow {
  const items = Array.from({ length: 8 }, (_, index) => ({
    key: `${id}:${index}`,
    title: `${id} ${index}`,
    overview: '',
    provider: 'tmdb',
    mediaType: 'movie' as const,
    genreIds: [],
  }));
  return { id, title: id, items };
}

const own: HomeCatalog = { rows: [row('local-movies'), row('local-series')] };
/**
 * The own rows are the same objects at the end of the larger catalog. Swapping one for the other
 * thus adds or removes two rows above them, while their cards keep their keys.
 */
const whole: HomeCatalog = { rows: [row('trending'), row('movies'), ...own.rows] };

const focused = () => (document.activeElement as HTMLElement | null)?.dataset['focusId'];
const press = (...keys: string[]) => userEvent.keyboard(keys.map((key) => `{${key}}`).join(''));
const focusIs = (id: string) => expect.poll(focused).toBe(id);
/** Where the middle of what has the focus lies: its edges move while it grows. */
const middle = () => {
  const { top, height } = document.activeElement!.getBoundingClientRect();
  return top + height / 2;
};

/** The home as it is at first; the answer shows another one. */
async function open(
  first: HomeCatalog,
  others: readonly Override[] = [],
): Promise<(next: HomeCatalog) => void> {
  let change: ((next: HomeCatalog) => void) | undefined;
  const Home = () => {
    const [catalog, setCatalog] = useState(first);
    useEffect(() => {
      // The setter gets out of the component this way, so that the test can change the catalog
      // from outside; the wait below is for this effect.
      change = setCatalog;
    }, []);
    return <TvHomeBody catalog={catalog} />;
  };
  host.style.cssText = 'position: fixed; inset: 0; width: 960px; height: 540px';
  render(onPage(<Home />, { surface: 'tv', overrides: [...overrides, ...others] }));
  await vi.waitFor(() => expect(change).toBeDefined());
  host.querySelector<HTMLElement>('[data-focus-id]')!.focus();
  // React has updated the DOM when this returns, so a position can be measured right after.
  return (next) => flushSync(() => change?.(next));
}

test('from the rows, back leads to Play, and up from the first row as well', async () => {
  await open(whole);
  const outside = vi.fn<() => void>();
  // Counts the Escapes that nothing on the page has dealt with. The first one is used up by going
  // to Play, the second gets through.
  document.addEventListener('keydown', ({ key, defaultPrevented }) => {
    if (key === 'Escape' && !defaultPrevented) outside();
  });
  await press('ArrowDown', 'ArrowDown', 'ArrowRight', 'ArrowRight');
  await focusIs('home-card:movies:2');
  await press('Escape');
  await focusIs('hero:play');
  expect(outside).not.toHaveBeenCalled();
  await press('Escape');
  expect(outside).toHaveBeenCalledOnce();
  await press('ArrowDown', 'ArrowRight', 'ArrowRight');
  await focusIs('top10-card:trending:2');
  await press('ArrowUp');
  await focusIs('hero:play');
});

test('without a billboard, back leads to the first card and from there out of the home', async () => {
  await open(own);
  await press('ArrowDown', 'ArrowRight', 'Escape');
  await focusIs('home-card:local-movies:0');
});

test('rows that come late move nothing under the eyes of whoever has begun', async () => {
  const show = await open(own);
  await press('ArrowRight');
  const before = middle();
  // Two rows now come in above the one with the focus, whose middle may be off by less than a
  // pixel.
  show(whole);
  await focusIs('home-card:local-movies:1');
  expect(Math.abs(middle() - before)).toBeLessThan(1);
  // Taking them away again is held against the same first position, so a shift on the way in can't
  // hide one on the way out.
  show(own);
  expect(Math.abs(middle() - before)).toBeLessThan(1);
});

test('rows of addons that answer late move nothing, either', async () => {
  const films = Array.from({ length: 8 }, (_, index) => ({ id: `tt000${index}`, name: 'A film' }));
  // The catalogs are listed in this order, which is not that of the answers: "first" and "below"
  // come before the focus moves there, "late" and "last" are then put in above it.
  const answers = new Map(
    ['last', 'late', 'first', 'below'].map((id) => [
      id,
      withResolvers<readonly StremioMetaPreview[]>(),
    ]),
  );
  const comes = async (id: string) => {
    answers.get(id)?.resolve(films);
    await expect.element(page.getByRole('heading', { name: id })).toBeInTheDocument();
  };
  const addons = [...answers.keys()].map((id) => ({
    sourceId: id,
    sourceName: id,
    catalog: { type: 'movie', id: 'films' },
  }));
  await open(own, [
    overrideValue(stremioHomeCatalogsProvider, AsyncValue.data(addons)),
    overrideFamily(stremioCatalogItemsProvider, ({ sourceId }) =>
      asyncProvider(() => answers.get(sourceId)?.promise ?? []),
    ),
  ]);
  await comes('first');
  await comes('below');
  await press('ArrowDown', 'ArrowDown');
  expect(document.activeElement?.closest('section')?.textContent).toMatch('first');
  // While the page is still scrolling there.
  await comes('late');
  // The scroll comes to rest with the middle of the focus at 45 percent of the height, 243 of 540
  // pixels. Only then is there a steady position to compare with.
  await expect.poll(() => Math.abs(middle() - 0.45 * 540)).toBeLessThanOrEqual(1);
  const before = middle();
  await comes('last');
  // Half pixels are rounded.
  expect(Math.abs(middle() - before)).toBeLessThanOrEqual(1);
});

test('the last film of an addon gives way to the one before, not to its series in a row of the same name', async () => {
  const titles = Array.from({ length: 3 }, (_, index) => ({
    id: `tt000${index}`,
    name: `${index}`,
  }));
  // Keeps the emitter of either stream, so that the films can be answered anew while the series
  // stay as they are.
  const tell = new Map<string, (titles: readonly StremioMetaPreview[]) => void>();
  // Both catalogs share source, id and name and differ in type alone; their titles have equal ids,
  // too.
  const catalogs = ['movie', 'series'].map((type) => ({
    sourceId: 'addon',
    sourceName: 'Addon',
    catalog: { type, id: 'top', name: 'Popular' },
  }));
  await open(own, [
    overrideValue(stremioHomeCatalogsProvider, AsyncValue.data(catalogs)),
    overrideFamily(stremioCatalogItemsProvider, ({ catalogType }) =>
      streamProvider((_ref, emit) => {
        tell.set(catalogType, emit);
        emit(titles);
      }),
    ),
  ]);
  // The labels are the same in both rows, so the index of the section is needed to tell them
  // apart.
  const place = () => {
    const { activeElement } = document;
    const rows = [...host.querySelectorAll('section')];
    return [rows.findIndex((each) => each.contains(activeElement)), activeElement?.ariaLabel];
  };
  await press('ArrowDown', 'ArrowDown', 'ArrowRight', 'ArrowRight');
  expect(place()).toEqual([2, '2']);
  // The focused film "2" drops out of row 2. A focus that went by name or id alone could land on
  // the series "2" in the next row.
  tell.get('movie')!(titles.slice(0, 2));
  await expect.poll(place).toEqual([2, '1']);
});

test('whoever only waits is led to the titles of the day when they come', async () => {
  // No key is pressed before the swap, unlike in the test with late rows, where one arrow key is
  // enough to keep the focus where it is.
  const show = await open(own);
  show(whole);
  await focusIs('hero:play');
});

test('OK on the billboard gives its title the whole time again', async () => {
  // The billboard reads performance.now() for its hold, so that clock has to move along with the
  // timers.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  onTestFinished(() => void vi.useRealTimers());
  const playTitle = vi.fn<HomeActions['playTitle']>();
  // Only playTitle is called in this test, so the other actions may be missing.
  const actions = { playTitle } as Partial<HomeActions> as HomeActions;
  const focusedTitle = { color: doNothing, uncolor: doNothing, warmUp: doNothing };
  const { items } = row('day');
  const billboard = <TvBillboard owner={{}} {...{ items, actions, focusedTitle }} />;
  render(onPage(billboard, { surface: 'tv', overrides }));
  const button = await page.getByRole('button', { name: 'Play' }).findElement();
  flushSync(() => button.focus());
  const playAfter = (delayMs: number) => {
    flushSync(() => vi.advanceTimersByTime(delayMs));
    const ok = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true });
    flushSync(() => button.dispatchEvent(ok));
    return playTitle.mock.lastCall?.[0].title;
  };
  // Without the restart by the first press, the second would come 2 * TURN_MS - 2000 after the
  // start and play "day 1", provided a turn lasts at least 2.6 seconds. The last wait ends a
  // second after the change, past the hold of 600 ms, so that press counts for the new title.
  expect(playAfter(TURN_MS - 1000)).toBe('day 0');
  expect(playAfter(TURN_MS - 1000)).toBe('day 0');
  expect(playAfter(TURN_MS + 1000)).toBe('day 1');
});

test('when a series follows a film, "Episodes" takes over from "More Info"', async () => {
  const show = await open(whole);
  await press('ArrowRight');
  await focusIs('hero:info');
  const [films, ...others] = whole.rows;
  // The keys stay and only the kind changes, so the info button goes away while it has the focus,
  // and its successor, the node of the first button, takes over.
  const series = films!.items.map((item) => ({ ...item, mediaType: 'tv' as const }));
  show({ rows: [{ ...films!, items: series }, ...others] });
  await focusIs('hero:play');
});
