import { backendUrlProvider } from '../../core/backend/backend_url.ts';
import { httpClientProvider } from '../../core/backend/http_client.ts';
import { clockProvider } from '../../core/environment/clock.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import type { OrvyLocale } from '../../core/texts/orvy_locale.ts';
import {
  asyncProvider,
  family,
  provider,
  type Ref,
  valueKey,
} from '../../platform/providers/providers.ts';
import { TmdbProxyClient } from './tmdb_client.ts';
import { tmdbPatienceProvider } from './tmdb_patience.ts';
import {
  type SeasonRef,
  type SeriesRef,
  type TitleAliasKey,
  TmdbRepository,
} from './tmdb_repository.ts';

const GOOD_FOR_MS = 6 * 60 * 60 * 1000;

export const tmdbRepositoryProvider = provider((ref) => {
  const backendUrl = () => ref.read(backendUrlProvider.future);
  const patience = ref.watch(tmdbPatienceProvider);
  const client = new TmdbProxyClient(ref.watch(httpClientProvider), backendUrl, (path) =>
    patience.hearAnswer(path),
  );
  return new TmdbRepository(client, ref.watch(clockProvider));
});

// Each title is asked for when somebody wants it, and again in another language or after some hours.

export const titleDetailsProvider = askedRarely((tmdb, title: SeriesRef, locale) =>
  tmdb.titleDetails(title, locale),
);

export const seriesDetailsProvider = askedRarely((tmdb, series: SeriesRef, locale) =>
  tmdb.seriesDetails(series, locale),
);

export const seasonEpisodesProvider = askedRarely((tmdb, season: SeasonRef, locale) =>
  tmdb.seasonEpisodes(season, locale),
);

export const alternativeTitlesProvider = askedRarely(
  (tmdb, title: TitleAliasKey, locale) => tmdb.alternativeTitles(title, locale),
  // Whoever gave the id, it is the same title.
  ({ id, mediaType }) => valueKey([id, mediaType]),
);

/** The address of its picture. One that was lost on the way is asked for again when somebody wants it anew. */
export const titleLogoProvider = family((title: SeriesRef) =>
  asyncProvider(
    async (ref) => {
      const forget = ref.keepAlive();
      const tmdb = ref.watch(tmdbRepositoryProvider);
      const logo = await tmdb.selectTitleLogo(title, ref.watch(appLocaleProvider));
      if (!logo) forget();
      return logo?.url;
    },
    { auto: true },
  ),
);

function askedRarely<Key, Answer>(
  ask: (tmdb: TmdbRepository, key: Key, locale: OrvyLocale) => Promise<Answer>,
  keyOf?: (key: Key) => string,
) {
  return family(
    (key: Key) =>
      asyncProvider((ref) => {
        renewAfterHours(ref);
        return ask(ref.watch(tmdbRepositoryProvider), key, ref.watch(appLocaleProvider));
      }),
    keyOf,
  );
}

/** An app may stay on for days: whoever wants the answer later gets the old one until there is a new one. */
export function renewAfterHours(ref: Ref): void {
  ref.onDispose(ref.read(timerProvider)(GOOD_FOR_MS, () => ref.invalidateSelf()));
}
