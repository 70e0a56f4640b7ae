/*
 * Renders the episodes of a series on a chosen surface, from a season model made by hand, and
 * checks what stays usable when a season is loading, empty or failed. show() fills in a complete
 * model, lets a test replace parts of it, and returns the spies along with a way to change the
 * model while it is mounted. The tests run in a real browser, since several depend on focus,
 * scrolling and measured positions.
 */
import { useState } from 'react';
import { flushSync } from 'react-dom';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { TmdbEpisode } from '../../../catalog/tmdb/tmdb_titles.ts';
import type { AppSurface } from '../../../core/environment/app_surface.ts';
import { appSurfaceProvider } from '../../../core/environment/surface_detection.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { AsyncValue, overrideValue } from '../../../platform/providers/providers.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import type { SeasonModel } from './season_model.ts';
import { SeriesEpisodes } from './series_episodes.tsx';

const { host, render } = testRoot();

/**
 * Belongs to season 2, the one that show() selects and targets by default.
 */
const first: TmdbEpisode = {
  seasonNumber: 2,
  episodeNumber: 1,
  name: 'The First Tide',
  overview: '',
  runtimeMinutes: 42,
};
const failed = AsyncValue.failed<readonly TmdbEpisode[]>(new Error('HTTP_500'));

function show(surface: AppSurface, given: Partial<SeasonModel>) {
  // Spies for the two calls that tests check; a test could still replace them, because `given` is
  // spread last.
  const calls = { select: vi.fn<SeasonModel['select']>(), retry: vi.fn<SeasonModel['retry']>() };
  // Seasons without a name get the label "Season 1" or "Season 2", by which the tests find the
  // chips.
  const season: SeasonModel = {
    seasons: [1, 2].map((seasonNumber) => ({ seasonNumber, name: '', episodeCount: 0 })),
    selected: 2,
    episodes: AsyncValue.data([first]),
    progress: new Map(),
    target: { seasonNumber: 2, episodeNumber: 1, kind: 'next' },
    options: { entriesFor: () => [], choose: () => undefined },
    openEpisode: () => undefined,
    ...calls,
    ...given,
  };
  // Does nothing until Series has rendered and put its own setter here.
  let change: (values: Partial<SeasonModel>) => void = () => undefined;
  const Series = () => {
    const [changed, setChanged] = useState(season);
    // flushSync has the page updated by the time this returns, so a test can look at it in the
    // next line. Values are laid over the first season, not over earlier changes: whatever a call
    // leaves out returns to its start.
    change = (values) => flushSync(() => setChanged({ ...season, ...values }));
    return <SeriesEpisodes season={changed} seriesName="Salt Road" artUrl={undefined} />;
  };
  // The text after the series shows whether the section itself has left anything on the page.
  const view = (
    <>
      <Series />
      What follows
    </>
  );
  render(onPage(view, { surface, overrides: [overrideValue(appSurfaceProvider, surface)] }));
  // Wrapped so that `change` is looked up when called, as each render of Series replaces it.
  return { ...calls, change: (values: Partial<SeasonModel>) => change(values) };
}

test.each<[AppSurface, string, AsyncValue<readonly TmdbEpisode[]>]>([
  ['desktop', 'has no episodes', AsyncValue.data([])],
  ['desktop', 'fails', failed],
  ['tv', 'has no episodes', AsyncValue.data([])],
  ['tv', 'fails', failed],
])('on a %s a season that %s leads to the others', async (surface, _state, episodes) => {
  const { select } = show(surface, { episodes });
  // The season at hand has nothing to show, yet the chip of the other one must be there and react.
  await userEvent.click(page.getByRole('radio', { name: 'Season 1' }));
  expect(select).toHaveBeenCalledWith(1);
});

test.each(['mobile', 'desktop'] as const)(
  'on a %s the chips of many seasons stay as they are while another one loads',
  async (surface) => {
    // Twenty chips are meant to overflow the row, so that season 15 is in view only if the row was
    // scrolled to it.
    const seasons = Array.from({ length: 20 }, (_, index) => ({
      seasonNumber: index + 1,
      name: '',
      episodeCount: 10,
    }));
    const { change } = show(surface, { seasons, selected: 15 });
    const chip = page.getByRole('radio', { name: 'Season 15' });
    await expect.element(chip).toBeInViewport({ ratio: 1 });
    // The element itself is kept for the comparisons below: a chip that was mounted anew would
    // look the same but be another element, and would have lost the focus.
    const other = page.getByRole('radio', { name: 'Season 16' }).element() as HTMLElement;
    other.focus();
    // A promise that never settles holds the season in its loading state.
    const loading = AsyncValue.loading<readonly TmdbEpisode[]>(new Promise(() => undefined));
    // Goes through loading and then an empty result, as a real change of season may, and checks
    // the chip after each step.
    for (const episodes of [loading, AsyncValue.data([])]) {
      change({ selected: 16, episodes });
      expect(page.getByRole('radio', { checked: true }).element()).toBe(other);
      expect(document.activeElement).toBe(other);
      await expect.element(other).toBeInViewport({ ratio: 1 });
    }
  },
);

test('on a TV the seasons stay where they are when one of them has no episodes', async () => {
  // Starts with season 2 and its one episode, for which the hint is shown.
  const { change } = show('tv', {});
  const hint = page.getByText('Hold OK for options');
  await expect.element(hint).toBeVisible();
  const chip = page.getByRole('radio', { name: 'Season 1' }).element();
  const before = chip.getBoundingClientRect().left;
  change({ selected: 1, episodes: AsyncValue.data([]) });
  // Waiting for the hint to go makes sure the empty state is on show before the position is
  // measured again.
  await expect.element(hint).not.toBeVisible();
  expect(chip.getBoundingClientRect().left).toBe(before);
});

test('episodes that failed are asked for again', async () => {
  const { retry } = show('mobile', { episodes: failed });
  await expect.element(page.getByText('Episodes unavailable')).toBeVisible();
  await userEvent.click(page.getByRole('button', { name: 'Retry' }));
  // Exactly one call, so a click that asked twice would fail here.
  expect(retry).toHaveBeenCalledOnce();
});

test.each(['tv', 'desktop'] as const)(
  'on a %s an only season without episodes takes no room',
  async (surface) => {
    // With no other season to reach, the section has no reason to stay.
    const seasons = [{ seasonNumber: 2, name: '', episodeCount: 0 }];
    show(surface, { seasons, episodes: AsyncValue.data([]) });
    // Compares the whole text of the host, so a leftover heading or chip would make it fail.
    await expect.poll(() => host.textContent).toBe('What follows');
  },
);
