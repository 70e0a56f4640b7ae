/*
 * Renders the results pane in a browser with its two providers replaced, then checks the focus,
 * the order of films and channels, failure and retry, and the width of a badge. Channels come from
 * a fixed list, while titles come from a stream that the test publishes to, from a ready answer or
 * from a rejection. Cards are found by their data-focus-id, and their order is read from measured
 * positions, because the order in the DOM doesn't tell how they stand on the page.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type {
  ScoredSearchItem,
  SourceAvailability,
} from '../../../catalog/search/source_availability.ts';
import { sourceAvailabilityProvider } from '../../../catalog/search/source_availability_provider.ts';
import { entryOf } from '../../../catalog/search_index/testing/entries.ts';
import { channelOf } from '../../../live/catalog/testing/channels.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { afterNextFrame } from '../../../platform/frames/after_next_frame.ts';
import {
  asyncProvider,
  overrideFamily,
  streamProvider,
} from '../../../platform/providers/providers.ts';
import { nextFrame } from '../../../platform/testing/next_frame.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { TvFocusScope } from '../../../tv_focus/scope/tv_focus_scope.tsx';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import { liveChannelsForQueryProvider } from '../search_results.ts';
import { TvSearchResults } from './tv_search_results.tsx';

const { host, render } = testRoot();

/** A film as it is found in the film database, in a source, or in both. */
function found(key: string, ...entryIds: readonly string[]): ScoredSearchItem {
  // The first entry is the picked one; without any, as in found('movie:7'), localCount is 0 and no
  // source has the film.
  const [picked] = entryIds;
  const item = { key, title: 'Lamp', overview: '', provider: 'tmdb', genreIds: [] };
  return {
    item: { ...item, mediaType: 'movie' },
    localCount: entryIds.length,
    languageCodes: new Set(),
    multiLanguage: false,
    entryIds,
    pickedEntry: picked === undefined ? undefined : entryOf('Lamp', { id: picked }),
  };
}

// In the first case the key changes from "local:a" to "movie:7", and only the entry "a" links the
// two. In the second the key stays and the entries are new.
test.each([
  ['the film database says late which film it is', found('local:a', 'a')],
  ['a source turns out to have it', found('movie:7')],
])('a card keeps the focus when %s', async (_, before) => {
  // Does nothing until the provider has started and put its own publish here.
  let tell: (movies: readonly ScoredSearchItem[]) => void = () => undefined;
  const overrides = [
    overrideFamily(liveChannelsForQueryProvider, () => asyncProvider(() => [])),
    overrideFamily(sourceAvailabilityProvider, () =>
      streamProvider((_ref, publish) => {
        tell = (movies) => publish({ movies, series: [] });
      }),
    ),
  ];
  render(onPage(<TvSearchResults query="lamp" isStale={false} />, { surface: 'tv', overrides }));
  const other = found('local:b', 'b');
  // The card under test starts second and comes first later, so keys taken from the position would
  // leave the focus on the wrong card.
  tell([other, before]);
  const cards = () => host.querySelectorAll<HTMLElement>('[data-focus-id]');
  await expect.poll(() => cards().length).toBe(2);
  cards()[1]!.focus();
  // It may be there under other names, too.
  tell([found('movie:7', 'c', 'a'), other]);
  // Waits until the new list is drawn, as the old elements would say nothing about the focus.
  await expect.poll(() => cards()[0]?.dataset['focusId']).toBe('search:movie:7');
  expect(document.activeElement).toBe(cards()[0]);
});

/** Films and channels as they stand on the page. */
const order = () =>
  [...host.querySelectorAll<HTMLElement>('[data-focus-id]')]
    .toSorted((a, b) => a.getBoundingClientRect().top - b.getBoundingClientRect().top)
    .map(({ dataset }) => (dataset['focusId'] === 'search:movie:7' ? 'film' : 'channel'))
    .join(', ');

// The columns are the case, the query, the name of the channel, extra fields for the titles and
// the expected order from the top. The film is called "Lamp" in each row, so "arte" and "bbc 1"
// are names of a station alone, while "lamp" names both and the film leads. "art" is only a part
// of "ARTE", which isn't enough for the channel to lead.
test.each([
  ['a film is only a guess', 'lamp', 'Lamp TV', { areGuesses: true }, 'channel, film'],
  ['a station is called so, but no film', 'arte', '┃FR┃ ARTE FHD', {}, 'channel, film'],
  ['a station is called so in another spelling', 'bbc 1', 'BBC ONE HD', {}, 'channel, film'],
  ['a station is called so, and a film', 'lamp', 'Lamp TV', {}, 'film, channel'],
  [
    'a station is called so, and a film but for its article',
    'the lamp',
    'The Lamp',
    {},
    'film, channel',
  ],
  ['a station is called so and more', 'art', '┃FR┃ ARTE FHD', {}, 'film, channel'],
])('where %s', async (_, query, name, more, expected) => {
  const channel = channelOf(name);
  const overrides = [
    overrideFamily(liveChannelsForQueryProvider, () => asyncProvider(() => [channel])),
    overrideFamily(sourceAvailabilityProvider, () =>
      asyncProvider(() => ({ movies: [found('movie:7')], series: [], ...more })),
    ),
  ];
  render(onPage(<TvSearchResults query={query} isStale={false} />, { surface: 'tv', overrides }));
  await expect.poll(order).toBe(expected);
});

// By the usual rule either channel would end below the film, which is called just what was typed.
// Only a focus on the channel before the film comes keeps it on top.
test.each([
  ['stays for somebody who is on a channel', 'Lamp HD', true, 'channel, film'],
  ['stays for somebody who is on a channel called so and more', 'Lamp News', true, 'channel, film'],
  ['follows the films for somebody who still types', 'Lamp HD', false, 'film, channel'],
])('the order %s when films come', async (_, name, isChoosing, expected) => {
  let tell = (): void => undefined;
  const overrides = [
    overrideFamily(liveChannelsForQueryProvider, () => asyncProvider(() => [channelOf(name)])),
    overrideFamily(sourceAvailabilityProvider, () =>
      streamProvider((_ref, publish) => {
        // Nothing is published before this is called, so the channel stands alone at first.
        tell = () => publish({ movies: [found('movie:7')], series: [] });
      }),
    ),
  ];
  const view = (
    <TvFocusScope isTv>
      <TvSearchResults query="lamp" isStale={false} />
    </TvFocusScope>
  );
  render(onPage(view, { surface: 'tv', overrides }));
  await expect.poll(order).toBe('channel');
  // The focus event makes Found keep its order; without it the order is worked out again once the
  // film is there.
  if (isChoosing) host.querySelector<HTMLElement>('[data-focus-id]')!.focus();
  tell();
  await expect.poll(order).toBe(expected);
});

// No channels and rejected titles make the state "failed", so the error panel stands alone beside
// the input.
test('a search that fails leaves the focus where somebody types', async () => {
  const overrides = [
    overrideFamily(liveChannelsForQueryProvider, () => asyncProvider(() => [])),
    overrideFamily(sourceAvailabilityProvider, () =>
      asyncProvider(() => Promise.reject(new Error('No answer'))),
    ),
  ];
  const view = (
    <>
      <input autoFocus />
      <TvSearchResults query="lamp" isStale={false} />
    </>
  );
  render(onPage(view, { surface: 'tv', overrides }));
  await expect.poll(() => host.querySelector('[data-focus-id="tv-search:retry"]')).not.toBeNull();
  // By then it would have taken it.
  for (let frame = 0; frame < 3; frame++) await new Promise<void>((end) => afterNextFrame(end));
  expect(document.activeElement?.tagName).toBe('INPUT');
});

test('after a retry that works the first result has the focus, not the keyboard beside it', async () => {
  // The provider calls this anew on each run, so a new function assigned below changes what the
  // retry gets.
  let answer = (): Promise<SourceAvailability> => Promise.reject(new Error('No answer'));
  const overrides = [
    overrideFamily(liveChannelsForQueryProvider, () => asyncProvider(() => [])),
    overrideFamily(sourceAvailabilityProvider, () => asyncProvider(() => answer())),
  ];
  // The key comes before the results in the same scope, so the focus has somewhere else to go when
  // the retry button disappears.
  const view = (
    <TvFocusScope isTv>
      <TvFocusable region="tv-page" label="kb:3" borderRadius={0}>
        3
      </TvFocusable>
      <TvSearchResults query="lamp" isStale={false} />
    </TvFocusScope>
  );
  render(onPage(view, { surface: 'tv', overrides }));
  const retry = () => host.querySelector<HTMLElement>('[data-focus-id="tv-search:retry"]');
  await expect.poll(retry).not.toBeNull();
  retry()!.focus();
  // Has to be set before Enter, which makes the provider ask again.
  answer = () => Promise.resolve({ movies: [found('movie:7'), found('movie:8')], series: [] });
  await userEvent.keyboard('{Enter}');
  await expect.poll(retry).toBeNull();
  // Leaves time for a late move of the focus, such as one to "kb:3", to show.
  for (let frame = 0; frame < 3; frame++) await nextFrame();
  expect((document.activeElement as HTMLElement).dataset['focusId']).toBe('search:movie:7');
});

test('the badge of a title in a source is whole on its card, in French too', async () => {
  // One entry makes localCount 1, so the card gets its languages, an empty set here, and with them
  // the badge.
  const overrides = [
    overrideFamily(liveChannelsForQueryProvider, () => asyncProvider(() => [])),
    overrideFamily(sourceAvailabilityProvider, () =>
      asyncProvider((): SourceAvailability => ({ movies: [found('movie:7', 'a')], series: [] })),
    ),
  ];
  const view = <TvSearchResults query="lamp" isStale={false} />;
  render(onPage(view, { surface: 'tv', language: 'fr', overrides }));
  const badge = page.getByText('Dans ton catalogue');
  await expect.element(badge).toBeVisible();
  // Text measured before its font has loaded could have another width.
  await document.fonts.ready;
  const { scrollWidth, clientWidth } = badge.element();
  // Text that is cut off has a scrollWidth greater than its clientWidth.
  expect(scrollWidth).toBeLessThanOrEqual(clientWidth);
});
