/*
 * Opens the episode picker in a real browser for a series that only a source knows. The lookup of
 * series details is made to fail, so whatever is listed comes from the source's own details and
 * episodes. Each test varies the seasons or the one that plays, then checks what can be seen.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { candidateOf } from '../../catalog/candidates/testing/candidate_of.ts';
import type { OwnSeries } from '../../catalog/own_titles/own_series.ts';
import { ownSeriesProvider } from '../../catalog/own_titles/own_title_details.ts';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { seriesDetailsProvider } from '../../catalog/tmdb/tmdb_providers.ts';
import { onPage } from '../../orvy_design/testing/on_page.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { asyncProvider, overrideFamily } from '../../platform/providers/providers.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { titleProgressEntriesProvider } from '../../watch_state/title_progress.ts';
import { showEpisodePicker } from './episode_picker.tsx';

const { render } = testRoot();

/**
 * Each episode is the first of its season, so the season alone tells two of them apart.
 */
const episode = (seasonNumber: number, name: string) => ({
  seasonNumber,
  episodeNumber: 1,
  name,
  overview: '',
});
const details: OwnSeries['details'] = {
  name: 'Night Shift',
  overview: '',
  genres: [],
  genreIds: [],
  cast: [],
  hasExternalIds: false,
  seasons: [1, 2].map((seasonNumber) => ({ seasonNumber, name: '', episodeCount: 1 })),
};
/**
 * The second season's episode has no name, so it has to appear by its number, as "Episode 1".
 */
const own = { details, episodes: [episode(1, 'The Lamp'), episode(2, '')] };

/**
 * The identity carries the season, from which the picker can tell where to open.
 */
const playing = (seasonNumber: number) =>
  PlaybackRequest.withContext(PlaybackRequest.fromCandidate(candidateOf('now')), {
    identity: {
      provider: 'local',
      mediaType: 'episode',
      contentId: 'local:night shift',
      seasonNumber,
      episodeNumber: 1,
    },
  });

function Opener({ request }: { request: PlaybackRequest }) {
  // The router comes from a hook, so the picker has to be opened from within a rendered component.
  const router = useRouter();
  return <button onClick={() => void showEpisodePicker(router, request)}>Open</button>;
}

/** The episodes of a series that only a source has, while one of this season plays. */
async function openPicker(series: OwnSeries, season: number): Promise<void> {
  // Details are refused, the source's series is given and progress is empty, so no test depends on
  // a service or on stored state.
  const overrides = [
    overrideFamily(seriesDetailsProvider, () =>
      asyncProvider(() => Promise.reject(new Error('Unknown'))),
    ),
    overrideFamily(ownSeriesProvider, () =>
      asyncProvider<OwnSeries | undefined>(async () => series),
    ),
    overrideFamily(titleProgressEntriesProvider, () => asyncProvider(async () => [])),
  ];
  // Overrides go in with the page, before the button is pressed and the picker asks for anything.
  render(onPage(<Opener request={playing(season)} />, { surface: 'mobile', overrides }));
  await userEvent.click(page.getByRole('button', { name: 'Open' }));
}

test('a series that only a source has lists its own episodes while it plays', async () => {
  await openPicker(own, 1);
  await expect.element(page.getByText('Night Shift')).toBeVisible();
  await expect.element(page.getByText('The Lamp')).toBeVisible();
  // The sheet still slides in, and a pointer would pull at it.
  (page.getByRole('radio', { name: 'Season 2' }).element() as HTMLElement).click();
  // Appears only once season 2 is selected; season 1 shows "The Lamp" instead.
  await expect.element(page.getByText('Episode 1')).toBeVisible();
});

test('of many seasons the one that plays is in sight', async () => {
  // Thirty seasons are too many to fit a phone's width, so the twentieth is in sight only if the
  // list has scrolled to it.
  const seasons = Array.from({ length: 30 }, (_, index) => ({
    seasonNumber: index + 1,
    name: '',
    episodeCount: 1,
  }));
  await openPicker({ ...own, details: { ...details, seasons } }, 20);
  await expect.element(page.getByRole('radio', { name: 'Season 20' })).toBeInViewport();
});

test('an episode that is kept in a season of old is among those of today', async () => {
  // The details name season 2 alone, while the playing episode says season 1. The picker has to
  // fall back to a season that is listed instead of showing an empty one.
  await openPicker(
    { details: { ...details, seasons: [details.seasons[1]!] }, episodes: own.episodes },
    1,
  );
  await expect.element(page.getByText('Episode 1')).toBeVisible();
});
