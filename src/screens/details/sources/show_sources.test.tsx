/*
 * Opens the list of streams for a title from a button and checks, in a browser, what people see
 * and can choose on phone, desktop and TV. The tests go through offer(), which feeds the streams
 * in through a provider, presses the button and hands back ways to emit later results and to read
 * which streams were left for the player. Order, focus and row sizes are taken from the laid-out
 * page, because the TV list places its rows by style.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { StreamCandidate } from '../../../catalog/candidates/stream_candidate.ts';
import { candidateOf } from '../../../catalog/candidates/testing/candidate_of.ts';
import type { TitleStreamCandidates } from '../../../catalog/discovery/title_stream_candidates.ts';
import type { ChosenStream } from '../../../catalog/ranking/chosen_stream.ts';
import { candidateRankingProvider } from '../../../catalog/ranking/rank_stream_candidates.ts';
import { streamCandidatesProvider } from '../../../catalog/ranking/stream_candidates.ts';
import type { AppSurface } from '../../../core/environment/app_surface.ts';
import { appSurfaceProvider } from '../../../core/environment/surface_detection.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import {
  AsyncValue,
  overrideValue,
  type Reader,
  streamProvider,
} from '../../../platform/providers/providers.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { sourcesNotifierProvider } from '../../../sources/store/sources_notifier.ts';
import { sourceOf } from '../../../sources/testing/source_of.ts';
import { useShowSources } from './use_show_sources.ts';

const { render } = testRoot();

const films = { sourceId: 'films', sourceName: 'Films' };
const other = { sourceId: 'other', sourceName: 'Other' };
const a = candidateOf('a', {
  ...films,
  label: 'Dune',
  qualityLabel: '1080p',
  multiLanguage: true,
  sizeBytes: 1.5 * 2 ** 30,
});
/**
 * Shares its url with a, so the phone and desktop lists keep just the higher ranked of the two.
 * The TV list shows both.
 */
const b = candidateOf('b', { ...other, label: 'Dune HD', url: a.url });
/**
 * A title fallback with a confidence of 0.89: the tests expect it to be called uncertain until it
 * is what people chose before.
 */
const c = candidateOf('c', {
  ...other,
  label: 'Dune VF',
  language: 'fr',
  qualityLabel: '4k',
  confidence: 0.89,
  matchKind: 'titleFallback',
});

/**
 * An unfinished search has read one source of two and still waits for the other, which is where
 * the TV test gets its "Searching Other… 1/2".
 */
const foundOf = (candidates: readonly StreamCandidate[], complete = true) => ({
  candidates,
  totalSources: 2,
  searchedSources: complete ? 2 : 1,
  pendingSourceIds: complete ? [] : ['other'],
  unreadSourceIds: [],
  complete,
});

/** Offers the streams; the answer tells what was chosen, and lets others be found. */
async function offer(
  surface: AppSurface,
  first: TitleStreamCandidates,
  sources = [sourceOf('films', { name: 'Films' }), sourceOf('other', { name: 'Other' })],
  before: ChosenStream = {},
) {
  // Does nothing until the provider below first runs and puts its own emit here.
  let find = (_found: TitleStreamCandidates): void => undefined;
  let providers: Reader | undefined;
  // Keeps emit, so that a test can send further results into a list that is already open.
  const candidates = streamProvider<TitleStreamCandidates>((_ref, emit) => {
    find = emit;
    emit(first);
  });
  const onSelect = vi.fn<(candidate: StreamCandidate) => Promise<void>>(async () => undefined);
  const chosen = streamProvider<ChosenStream>((_ref, emit) => emit(before));
  // Catches the providers while rendering, so that others() can still read them after a choice has
  // closed the list.
  function Opener() {
    const showSources = useShowSources();
    providers = useProviders();
    const title = { title: 'Dune', metaLine: '155 min', artUrl: undefined };
    const request = { ...title, candidates, chosen, onSelect };
    return <button onClick={() => showSources(request)}>Open</button>;
  }
  const ranking = { rules: [], locale: 'en', priorities: new Map() } as const;
  const overrides = [
    overrideValue(appSurfaceProvider, surface),
    overrideValue(candidateRankingProvider, ranking),
    overrideValue(sourcesNotifierProvider, AsyncValue.data(sources)),
  ];
  render(onPage(<Opener />, { surface, overrides }));
  await userEvent.click(page.getByRole('button', { name: 'Open' }));
  return {
    onSelect,
    // Wrapped rather than handed over as it is: find is reassigned once the provider runs, and the
    // wrapper looks it up at the time of the call.
    find: (found: TitleStreamCandidates) => find(found),
    others: () => providers?.read(streamCandidatesProvider).map(({ id }) => id),
  };
}

test.each(['mobile', 'desktop'] as const)(
  'on a %s each stream is offered once, and the player gets those that were not chosen',
  async (surface) => {
    const { onSelect, others } = await offer(surface, foundOf([a, b, c]));
    const recommended = page.getByRole('button', { name: 'Multi · 1080P' });
    await expect.element(recommended).toHaveTextContent('Multi · 1080P1.5 GBFilms · Dune');
    const uncertain = page.getByRole('button', { name: 'Dune VF' });
    await expect.element(uncertain).toHaveTextContent('Dune VFUncertain match · Other · FR · 4K');
    expect(page.getByText('Dune HD').query()).toBeNull();
    await userEvent.click(uncertain);
    await vi.waitFor(() => expect(onSelect).toHaveBeenCalledWith(c));
    // Of three streams only a is left for the player: c was chosen, and b had already been dropped
    // as a copy of a.
    expect(others()).toEqual(['a']);
  },
);

test.each(['mobile', 'tv'] as const)(
  'on a %s what people chose before is offered as what Play starts, and no longer called uncertain',
  async (surface) => {
    // Also a title fallback, but not chosen before, so it shows that the warning goes from the
    // chosen stream alone.
    const alike = candidateOf('Dune Part Two', { matchKind: 'titleFallback' });
    await offer(surface, foundOf([c, alike]), undefined, { id: c.id });
    const chosen = page.getByRole('button', { name: surface === 'tv' ? 'Dune VF' : 'FR · 4K' });
    await expect.element(chosen).toBeVisible();
    await expect.element(chosen).not.toHaveTextContent('Uncertain match');
    const unchosen = page.getByRole('button', { name: 'Dune Part Two' });
    await expect.element(unchosen).toHaveTextContent('Uncertain match');
    // Compares the places on the screen, as the order of the elements says nothing about rank on a
    // TV.
    const [first, second] = [chosen, unchosen].map(
      (row) => row.element().getBoundingClientRect().top,
    );
    expect(first).toBeLessThan(second!);
  },
);

test.each(['mobile', 'desktop', 'tv'] as const)(
  'on a %s the rows of long names show language, quality and size before anything else',
  async (surface) => {
    await page.viewport(surface === 'mobile' ? 390 : 960, 540);
    // 61 characters three times over make 183 without a single space to break at, far more than a
    // row can hold.
    const words = 'MULTi.VFF.2160p.UHD.BluRay.DV.HDR.TrueHD.Atmos.7.1.REMUX.x265'.repeat(3);
    const streams = ['one', 'two'].map((id) =>
      candidateOf(id, {
        ...films,
        label: `[DB+] Films - The.Lamp.at.Grey.Point.2021.${words}-${id}`,
        language: 'fr',
        qualityLabel: '4K',
        sizeBytes: 15 * 2 ** 30,
      }),
    );
    // Nothing is known of one of them but its name.
    const { label } = streams[0]!;
    const plain = candidateOf('three', { ...films, label, sizeBytes: 15 * 2 ** 30 });
    await offer(surface, foundOf([...streams, plain]));
    // nth(2) is the third match, so all three rows are there before anything is measured.
    await expect.element(page.getByText('15 GB').nth(2)).toBeInTheDocument();
    const seen = ['FR · 4K', '15 GB'].map((text) =>
      page.getByText(text, { exact: true }).elements(),
    );
    // Two streams know their language and quality, while all three know their size.
    expect(seen.map(({ length }) => length)).toEqual([2, 3]);
    for (const element of seen.flat()) {
      const { right, height } = element.getBoundingClientRect();
      // A right edge more than 20 pixels inside the window, and a height below 30, show that the
      // text was neither pushed out nor wrapped by the long name.
      expect(right).toBeLessThan(innerWidth - 20);
      expect(height).toBeLessThan(30);
    }
    // The viewport stays as it was last set, so the phone width must not be left for the tests
    // that follow.
    await page.viewport(960, 540);
  },
);

const focused = () => (document.activeElement as HTMLElement | null)?.dataset['focusId'];
/**
 * Sorted by the place on the screen: the TV list keeps its elements in the order of their ids and
 * ranks them with the order style.
 */
const rows = () =>
  [...document.querySelectorAll<HTMLElement>('[data-focus-id^="tv-source:"]')]
    .toSorted((one, two) => one.getBoundingClientRect().top - two.getBoundingClientRect().top)
    .map((row) => row.dataset['focusId']);

test('on a TV the focus goes with the best stream, and stays on its own once a key was pressed', async () => {
  const { find, others, onSelect } = await offer('tv', foundOf([c], false));
  await expect.poll(focused).toBe('tv-source:c');
  await expect.element(page.getByText('Searching Other… 1/2')).toBeVisible();
  // b now ranks above c and no key was pressed yet, so the focus is led to b.
  find(foundOf([b, c], false));
  await expect.poll(focused).toBe('tv-source:b');
  // Besides moving the focus to c, this first key press ends the leading: better streams no longer
  // pull the focus to them.
  await userEvent.keyboard('{ArrowDown}');
  expect(focused()).toBe('tv-source:c');
  // a arrives as the best and c falls to third place, yet c must keep the focus.
  find(foundOf([a, b, c]));
  await expect.poll(rows).toEqual(['tv-source:a', 'tv-source:b', 'tv-source:c']);
  expect(focused()).toBe('tv-source:c');
  await userEvent.keyboard('{ArrowUp}');
  await expect.poll(focused).toBe('tv-source:b');
  await userEvent.keyboard('{Enter}');
  await vi.waitFor(() => expect(onSelect).toHaveBeenCalledWith(b));
  // b could be chosen and a is still left, though both have the same url: the TV list drops no
  // copies.
  expect(others()).toEqual(['a', 'c']);
});

test.each(['mobile', 'desktop', 'tv'] as const)(
  'of thousands of streams a %s draws those that are seen',
  async (surface) => {
    const many = Array.from({ length: 5000 }, (_, index) =>
      candidateOf(`s${index}`, { ...films, label: `Stream ${index}` }),
    );
    await offer(surface, foundOf(many));
    await expect.element(page.getByText('Stream 0').first()).toBeInTheDocument();
    const drawn = () => page.getByText(/Stream \d+/).elements();
    expect(drawn().length).toBeLessThan(200);
    const before = drawn().at(-1)!;
    // Brings the end of the drawn rows into view, which must make the list grow, so that another
    // element becomes the last one.
    before.scrollIntoView();
    await expect.poll(() => drawn().at(-1)).not.toBe(before);
  },
);

test('a remote needs one press to add the first source', async () => {
  await offer('tv', foundOf([]), []);
  await expect.poll(focused).toBe('tv-picker:add-source');
});
