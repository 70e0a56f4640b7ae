/*
 * Renders the whole HomeScreen in a browser with its data providers replaced, and checks what
 * appears while answers are still on their way. Most tests hold a promise open, look at the
 * waiting state, then settle it and look again. The shared overrides answer at once with nothing
 * or with one film, and each test adds its own after them. Several rely on a later override of the
 * same provider replacing an earlier one.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { continueWatchingProvider } from '../../account/watching/continue_watching.ts';
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import { FakeTime } from '../../core/environment/testing/fake_time.ts';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { mergeGroups } from '../../live/groups/live_catalog_index.ts';
import { liveCatalogIndexProvider } from '../../live/groups/live_catalog_index_provider.ts';
import { onPage } from '../../orvy_design/testing/on_page.tsx';
import {
  AsyncValue,
  asyncProvider,
  override,
  overrideFamily,
  overrideValue,
  provider,
} from '../../platform/providers/providers.ts';
import { withResolvers } from '../../platform/providers/with_resolvers.ts';
import { nextFrame } from '../../platform/testing/next_frame.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { unseenSourceIssuesProvider } from '../../sources/problems/unseen_source_issues.ts';
import { unreadSourceIdsProvider } from '../../sources/store/active_sources.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import {
  stremioCatalogItemsProvider,
  stremioHomeCatalogsProvider,
} from '../../sources/stremio/catalog/home_catalogs.ts';
import type { StremioMetaPreview } from '../../sources/stremio/client/stremio_meta_preview.ts';
import { favoriteRecordsProvider } from '../../watch_state/favorite_records_provider.ts';
import { progressOf } from '../../watch_state/testing/records.ts';
import { homeCatalogProvider } from './data/home_catalog.ts';
import { tmdbHomeCatalogProvider } from './data/tmdb_home_catalog.ts';
import { HomeScreen } from './home_screen.tsx';

const { host, render } = testRoot();

/**
 * An answer that is there and empty, which the home treats differently from one still loading.
 */
const nothing = AsyncValue.data([]);
const film = { overview: '', provider: 'tmdb', mediaType: 'movie' as const, genreIds: [] };
const rows = [{ id: 'movies', title: '', items: [{ key: 'movie:2', title: 'Meadow', ...film }] }];
const catalog = AsyncValue.data({ rows, isWaiting: false });
/**
 * The base for all tests here. homeCatalogProvider is not among them, so each test sets it,
 * directly or through withChannels.
 */
const overrides = [
  overrideValue(favoriteRecordsProvider, nothing),
  overrideValue(sourcesNotifierProvider, nothing),
  overrideValue(stremioHomeCatalogsProvider, nothing),
  overrideValue(unseenSourceIssuesProvider, []),
  overrideValue(tmdbHomeCatalogProvider, catalog),
];

test('what somebody was watching comes with the other rows, not after them', async () => {
  let answer = () => {};
  const read = new Promise<void>((resolve) => {
    answer = resolve;
  });
  // Stays loading until answer is called, then holds one record of progress. The override below
  // passes this state on unchanged.
  const reading = asyncProvider(async () => {
    await read;
    return [progressOf('movie:1')];
  });
  const all = [
    ...overrides,
    overrideValue(homeCatalogProvider, catalog),
    override(
      continueWatchingProvider,
      provider((ref) => ref.watch(reading)),
    ),
  ];
  const titles = () => [...host.querySelectorAll('h2')].map(({ textContent }) => textContent);
  // Collects the different sets of headings in the order they first appeared. A row that came late
  // would leave an entry of its own here, even if it stood for a moment that polling would miss.
  const seen = new Set<string>();
  // Has to be watching before the render, or the first states would go unrecorded.
  new MutationObserver(() => seen.add(titles().join())).observe(host, {
    childList: true,
    subtree: true,
  });
  render(onPage(<HomeScreen />, { surface: 'mobile', overrides: all }));
  // Waits for the page to stand before the answer is given, so that the home is really seen
  // without the watched titles.
  await expect.element(page.getByRole('main')).toBeInTheDocument();
  answer();
  await expect.poll(titles).toEqual(['Continue watching', 'Movies']);
  // No headings, then both together. 'Movies' alone in between would mean that the rows were shown
  // first and then pushed down.
  expect([...seen]).toEqual(['', 'Continue watching,Movies']);
});

test('an empty home says that a source is being read, until that has brought titles', async () => {
  let bring = () => {};
  const brought = new Promise<void>((resolve) => {
    bring = resolve;
  });
  const isRead = asyncProvider(() => brought.then(() => true));
  // Names one unread source until isRead has its value, and none after that. The catalog below
  // hangs on the same provider, so the source counts as read just as its titles arrive.
  const unread = provider((ref) => AsyncValue.data(ref.watch(isRead).hasValue ? [] : ['playlist']));
  // The same film under an id that homeRowTitle does not translate, as a row from somebody's own
  // source would have.
  const own = rows.map((row) => ({ ...row, id: 'local-movies' }));
  const found = provider((ref) =>
    AsyncValue.data({ rows: ref.watch(isRead).hasValue ? own : [], isWaiting: false }),
  );
  const all = [
    ...overrides,
    overrideValue(continueWatchingProvider, nothing),
    override(unreadSourceIdsProvider, unread),
    override(homeCatalogProvider, found),
  ];
  render(onPage(<HomeScreen />, { surface: 'tv', overrides: all }));
  const reading = page.getByText('Indexing your source…');
  await expect.element(reading).toBeInTheDocument();
  // A guest has no other device from which it could have come.
  await expect.element(page.getByText('will appear here shortly')).toBeInTheDocument();
  bring();
  await expect.element(page.getByText('Meadow')).toBeInTheDocument();
  await expect.element(reading).not.toBeInTheDocument();
});

/**
 * The text of whatever has the focus. The tests compare mostly with toContain, since a focused
 * card or button may hold more than its label.
 */
const focused = () => document.activeElement?.textContent;

/** The home of somebody who has channels alone. */
const withChannels = [
  ...overrides,
  overrideValue(appSurfaceProvider, 'tv'),
  overrideValue(continueWatchingProvider, nothing),
  overrideValue(homeCatalogProvider, AsyncValue.data({ rows: [], isWaiting: false })),
  overrideValue(
    liveCatalogIndexProvider,
    AsyncValue.data({ hasChannels: true, ...mergeGroups([], false, lookupOrvyL10n('en')) }),
  ),
];

// Follows the focus of a remote through the change: first on the button of the empty home, then on
// a card once that button is gone. Losing it in between would leave the remote with nothing to
// move from.
test('a home without titles leads a remote to the channels, until there are some', async () => {
  const { promise, resolve: bring } = withResolvers<void>();
  const isRead = asyncProvider(() => promise.then(() => true));
  const found = provider((ref) =>
    AsyncValue.data({ rows: ref.watch(isRead).hasValue ? rows : [], isWaiting: false }),
  );
  // Comes after the empty catalog in withChannels and takes its place.
  const all = [...withChannels, override(homeCatalogProvider, found)];
  render(onPage(<HomeScreen />, { surface: 'tv', overrides: all }));
  const hint = page.getByText('Your channels are in Live.');
  await expect.element(hint).toBeInTheDocument();
  await expect.poll(focused).toContain('Live');
  bring();
  await expect.poll(focused).toContain('Meadow');
  await expect.element(hint).not.toBeInTheDocument();
});

// Both cases wait in the same way and differ in the answer: one title shows its name, an empty
// list leads to the hint about the channels.
test.each([
  ['a title', [{ id: 'tt1000001', name: 'Harbour' }], 'Harbour'],
  ['nothing', [], 'Your channels'],
])('home waits for an addon that may have titles, and it has %s', async (_, titles, expected) => {
  const { promise, resolve: answer } = withResolvers<readonly StremioMetaPreview[]>();
  const catalogs = [
    { sourceId: 'a', sourceName: 'Evening', catalog: { type: 'movie', id: 'tonight' } },
  ];
  // The list of catalogs is known at once, but the items of each stay pending. The home therefore
  // has to wait for the items and not just for the list.
  const all = [
    ...withChannels,
    overrideValue(stremioHomeCatalogsProvider, AsyncValue.data(catalogs)),
    overrideFamily(stremioCatalogItemsProvider, () => asyncProvider(() => promise)),
  ];
  render(onPage(<HomeScreen />, { surface: 'tv', overrides: all }));
  const anchor = () => host.querySelector('[data-focus-id="home:loading-anchor"]');
  // The anchor shows that the home is still waiting. Answering before it stands would skip the
  // state under test.
  await expect.poll(anchor).not.toBeNull();
  answer(titles);
  await expect.element(page.getByText(expected).first()).toBeInTheDocument();
  // Once there is an outcome, with or without titles, the anchor has to be gone.
  expect(anchor()).toBeNull();
});

test('a silent addon keeps nobody from their channels for long', async () => {
  const time = new FakeTime();
  // Never settles, so nothing but the passing of time can end the wait.
  const silent = asyncProvider(() => new Promise<never>(() => undefined));
  const all = [...withChannels, ...time.overrides, override(stremioHomeCatalogsProvider, silent)];
  render(onPage(<HomeScreen />, { surface: 'tv', overrides: all }));
  // Waits until the home has asked for its delay of 3000 ms; time passed before that would not
  // reach it.
  await expect.poll(() => time.delaysMs).toContain(3000);
  // Up to the limit the page holds no text, so the channels are not announced too early.
  expect(host.textContent).toBe('');
  await time.pass(3000);
  await expect.element(page.getByText('Your channels are in Live.')).toBeInTheDocument();
});

// Covers the case in which somebody moves the focus while the home is still waiting. The button of
// the empty home must then not pull it back.
test('a home that turns out to be empty leaves a remote’s focus in the rail', async () => {
  const { promise, resolve: answer } = withResolvers<readonly []>();
  const addons = asyncProvider(() => promise);
  // The pending list of addons keeps the home undecided until answer is called.
  const all = [...withChannels, override(stremioHomeCatalogsProvider, addons)];
  const pages = (
    <>
      <button type="button">Search</button>
      <HomeScreen />
    </>
  );
  render(onPage(pages, { surface: 'tv', overrides: all }));
  // Something that can take the focus has to stand first, and the frame after it lets the home
  // place its own focus before the test moves it.
  await expect.poll(() => host.querySelector('[data-focus-id]')).not.toBeNull();
  await nextFrame();
  // Stands for somebody going to the rail, here a plain button outside the home.
  host.querySelector('button')!.focus();
  answer([]);
  await expect.element(page.getByText('Your channels are in Live.')).toBeInTheDocument();
  // Two frames give a late grab for the focus time to happen, so the check below would notice it.
  await nextFrame();
  await nextFrame();
  expect(focused()).toBe('Search');
});
