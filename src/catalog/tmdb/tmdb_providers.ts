import { backendUrlProvider } from '../../core/backend/backend_url.ts';
import { httpClientProvider } from '../../core/backend/http_client.ts';
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import type { OrvyLocale } from '../../core/texts/orvy_locale.ts';
import { asyncProvider, family, provider, valueKey } from '../../platform/providers/providers.ts';
import { TmdbProxyClient } from './tmdb_client.ts';
import {
  type SeasonRef,
  type SeriesRef,
  type TitleAliasKey,
  TmdbRepository,
} from './tmdb_repository.ts';

export const tmdbRepositoryProvider = provider((ref) => {
  const backendUrl = () => ref.read(backendUrlProvider.future);
  return new TmdbRepository(new TmdbProxyClient(ref.watch(httpClientProvider), backendUrl));
});

// Each title is asked for once in a run of the app, and again in another language.

export const titleDetailsProvider = askedOnce((tmdb, title: SeriesRef, locale) =>
  tmdb.titleDetails(title, locale),
);

export const seriesDetailsProvider = askedOnce((tmdb, series: SeriesRef, locale) =>
  tmdb.seriesDetails(series, locale),
);

export const seasonEpisodesProvider = askedOnce((tmdb, season: SeasonRef, locale) =>
  tmdb.seasonEpisodes(season, locale),
);

export const alternativeTitlesProvider = askedOnce(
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

function askedOnce<Key, Answer>(
  ask: (tmdb: TmdbRepository, key: Key, locale: OrvyLocale) => Promise<Answer>,
  keyOf?: (key: Key) => string,
) {
  return family(
    (key: Key) =>
      asyncProvider((ref) =>
        ask(ref.watch(tmdbRepositoryProvider), key, ref.watch(appLocaleProvider)),
      ),
    keyOf,
  );
}
