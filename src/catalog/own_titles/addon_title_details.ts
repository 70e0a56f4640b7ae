/*
 * Builds film and series details in the shapes of the film database from what Stremio addons tell
 * of an IMDb id. Films and series share one lookup: it asks the fitting addons side by side, takes
 * the first usable answer and falls back on the home catalogues. Small parsers then turn the
 * addon's text into dates, minutes and episodes, and leave undefined what they cannot read.
 */
import { limitWait } from '../../core/environment/limit_wait.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { type Ref, watchPart } from '../../platform/providers/providers.ts';
import { sourceRequestOptionsProvider } from '../../sources/adapters/source_request_options_provider.ts';
import { reachableSourcesProvider } from '../../sources/store/active_sources.ts';
import {
  itemsKeyOf,
  stremioCatalogItemsProvider,
  stremioHomeCatalogsProvider,
} from '../../sources/stremio/catalog/home_catalogs.ts';
import {
  StremioAddonClient,
  type StremioType,
} from '../../sources/stremio/client/stremio_addon_client.ts';
import type { StremioMeta, StremioMetaVideo } from '../../sources/stremio/client/stremio_meta.ts';
import type { StremioMetaPreview } from '../../sources/stremio/client/stremio_meta_preview.ts';
import { StremioSourceAdapter } from '../../sources/stremio/stremio_source_adapter.ts';
import { streamSearchContextProvider } from '../search_index/stream_search_context.ts';
import type { TmdbEpisode, TmdbMovieDetails, TmdbTitleDetails } from '../tmdb/tmdb_titles.ts';
import { type OwnSeries, ownSeriesOf } from './own_series.ts';

const PATIENCE_MS = 3000;
/**
 * Takes a whole date or just the year from the start: "2021-10-22T00:00:00Z" gives "2021-10-22",
 * while "2021-10" gives "2021".
 */
const DATE = /^\d{4}(-\d\d-\d\d)?/;
/**
 * Every part may be missing, so this matches any text, if need be with nothing in its groups. "2h
 * 15min" gives 2 and 15, "95" gives 95 minutes because the text ends there, and "1:30" gives
 * neither.
 */
const RUNTIME = /^(?:(\d+)\s*h)?\s*(?:(\d+)\s*(?:m|$))?/i;

/** What the user's addons tell of a film, by its IMDb id; none when no addon knows it. */
export async function watchAddonFilm(
  ref: Ref,
  imdbId: string,
): Promise<TmdbMovieDetails | undefined> {
  const meta = await watchMeta(ref, 'movie', imdbId);
  return (
    meta && {
      ...factsOf(meta),
      title: meta.name,
      releaseDate: dateOf(meta),
      runtimeMinutes: minutesIn(meta.runtime),
    }
  );
}

/** The same for a series and its episodes. */
export async function watchAddonSeries(ref: Ref, imdbId: string): Promise<OwnSeries | undefined> {
  const meta = await watchMeta(ref, 'series', imdbId);
  const facts = meta && { ...factsOf(meta), name: meta.name, firstAirDate: dateOf(meta) };
  // An entry found only in a catalogue has no videos, so the series then comes with its facts but
  // without episodes.
  return facts && ownSeriesOf(facts, meta.videos.flatMap(episodeOf));
}

/** From the addon that answers first. A film is waited for for a moment only: what catalogues say of it will do. */
async function watchMeta(
  ref: Ref,
  type: StremioType,
  imdbId: string,
): Promise<StremioMeta | undefined> {
  const sources = await ref.watch(reachableSourcesProvider.future);
  const options = await ref.watch(sourceRequestOptionsProvider.future);
  const { adapterFor, host } = ref.watch(streamSearchContextProvider);
  const addons = sources.filter((source) => adapterFor(source) instanceof StremioSourceAdapter);
  const answers = addons.map(async ({ configValues }) => {
    const client = StremioAddonClient.fromConfig(configValues, options, host);
    const meta = await client.meta(type, imdbId);
    // A series without videos is refused, so that an addon that knows the episodes can still win.
    if (meta?.name && (type === 'movie' || meta.videos.length > 0)) return meta;
    // Promise.any passes over a rejection, whereas a returned undefined would win the race as an
    // answer.
    throw new Error('The addon has no such title.');
  });
  const told = Promise.any(answers);
  const inTime = type === 'movie' ? limitWait(ref.read(timerProvider), PATIENCE_MS, told) : told;
  // When a film's time is up, its addons may still be at work, so they run on against the
  // catalogues. For a series they have all failed by then, and the catalogues alone can help. If
  // nobody knows the title, the outcome is undefined and not an error.
  return inTime
    .catch(() => Promise.any([findInCatalogues(ref, imdbId), told]))
    .catch(() => undefined);
}

/** Many addons list titles that they tell no more of. What a list told last will do while it is asked again. */
async function findInCatalogues(ref: Ref, imdbId: string): Promise<StremioMeta> {
  const catalogs = await ref.watch(stremioHomeCatalogsProvider.future);
  const findIn = (titles: readonly StremioMetaPreview[] = []) =>
    titles.find(({ id, name }) => id === imdbId && name);
  const answers = catalogs.map(async (homeCatalog) => {
    const list = stremioCatalogItemsProvider(itemsKeyOf(homeCatalog));
    const title = findIn(ref.read(list).value) ?? (await watchPart(ref, list, findIn));
    if (title) return title;
    throw new Error('The catalogue has no such title.');
  });
  // A preview is widened to a full answer: the code that reads it maps over cast and videos, so
  // these lists must exist even when empty.
  return { ...(await Promise.any(answers)), genres: [], cast: [], videos: [] };
}

function factsOf({
  id,
  description = '',
  genres,
  cast,
  background,
  poster,
  imdbRating,
}: StremioMeta): TmdbTitleDetails {
  // Number() makes NaN of a text such as "N/A" and of a missing rating; that and 0 both become
  // undefined, so no title shows a rating of zero.
  return {
    overview: description,
    genres,
    genreIds: [],
    cast: cast.map((name) => ({ name })),
    backdropUrl: background,
    posterUrl: poster,
    rating: Number(imdbRating) || undefined,
    imdbId: id,
    hasExternalIds: true,
  };
}

function dateOf({ released, year }: StremioMeta): string | undefined {
  return DATE.exec(released ?? '')?.[0] ?? year?.toString();
}

function minutesIn(runtime = ''): number | undefined {
  const [, hours = 0, minutes = 0] = RUNTIME.exec(runtime.trim()) ?? [];
  // "2h 15min" comes to 2 * 60 + 15 = 135. A sum of 0 means that nothing was read, and becomes
  // undefined.
  return Number(hours) * 60 + Number(minutes) || undefined;
}

function episodeOf({
  season,
  episode,
  name,
  overview,
  thumbnail,
  releasedMs,
}: StremioMetaVideo): TmdbEpisode[] {
  // Compared with undefined and not by truth, so that season 0 and episode 0 are kept. The empty
  // list lets flatMap drop a video without numbers.
  if (season === undefined || episode === undefined) return [];
  // The day is that of UTC: a release at 23:30 five hours west of it falls on the next date.
  const airDate = releasedMs === undefined ? undefined : new Date(releasedMs).toISOString();
  return [
    {
      seasonNumber: season,
      episodeNumber: episode,
      name,
      overview,
      stillUrl: thumbnail,
      airDate: airDate?.slice(0, 'yyyy-mm-dd'.length),
    },
  ];
}
