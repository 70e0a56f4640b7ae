/*
 * Mounts the TV's home in its shell and feeds it with made-up titles, 20 rows of 20. A provider
 * container replaces the host, the language, the viewer's lists and the catalog with fixed values
 * before anything renders. The origin for pictures comes from the page's own address, in the
 * parameter named pictures, so whoever opens the page decides where they are served.
 */
import { createRoot } from 'react-dom/client';
import { continueWatchingProvider } from '../../src/account/watching/continue_watching.ts';
import {
  seriesDetailsProvider,
  titleDetailsProvider,
  titleLogoProvider,
} from '../../src/catalog/tmdb/tmdb_providers.ts';
import type { HomeCatalog, HomeRow } from '../../src/catalog/tmdb/tmdb_titles.ts';
import { hostProvider } from '../../src/core/environment/host_provider.ts';
import { appLocaleProvider } from '../../src/core/texts/app_locale.ts';
import { imageOriginProvider } from '../../src/orvy_design/artwork/image_origin_provider.ts';
import { shellDestinations } from '../../src/orvy_design/shells/shell_destinations.ts';
import { TvNavigationShell } from '../../src/orvy_design/shells/tv/tv_navigation_shell.tsx';
import { ThemeScope } from '../../src/orvy_design/theme/theme_scope.tsx';
import type { Host } from '../../src/platform/host/host.ts';
import {
  asyncProvider,
  AsyncValue,
  overrideFamily,
  overrideValue,
  ProviderContainer,
} from '../../src/platform/providers/providers.ts';
import { ProviderScope } from '../../src/platform/providers/react.tsx';
import { homeCatalogLoadingProvider } from '../../src/screens/home/data/home_catalog.ts';
import { tmdbHomeCatalogProvider } from '../../src/screens/home/data/tmdb_home_catalog.ts';
import { TvHomeBody } from '../../src/screens/home/tv/tv_home_body.tsx';
import { unseenSourceIssuesProvider } from '../../src/sources/problems/unseen_source_issues.ts';
import { sourcesNotifierProvider } from '../../src/sources/store/sources_notifier.ts';
import { stremioHomeCatalogsProvider } from '../../src/sources/stremio/catalog/home_catalogs.ts';
import { TvFocusScope } from '../../src/tv_focus/scope/tv_focus_scope.tsx';
import { favoriteRecordsProvider } from '../../src/watch_state/favorite_records_provider.ts';
import { InRouter } from '../../src/workbench/in_router.tsx';

const ROWS = 20;
const CARDS_IN_ROW = 20;
const PICTURES = 'https://image.tmdb.org/t/p';

/** The home of a TV with all its rows, each title with pictures of its own. */
const catalog: HomeCatalog = { rows: Array.from({ length: ROWS }, (_, index) => row(index)) };

function row(index: number): HomeRow {
  const items = Array.from({ length: CARDS_IN_ROW }, (_, place) => {
    // Numbers run on across the rows: place 5 of row 3 is 3 * 20 + 5 = 65. So the 400 titles have
    // keys and picture addresses that never repeat.
    const number = index * CARDS_IN_ROW + place;
    return {
      key: `movie:${number}`,
      title: `Title ${number}`,
      overview: 'Somebody comes back, and the lamp is out.',
      provider: 'tmdb',
      mediaType: 'movie' as const,
      posterUrl: `${PICTURES}/w342/poster_${number}.jpg`,
      backdropUrl: `${PICTURES}/w1280/backdrop_${number}.jpg`,
      genreIds: [],
    };
  });
  // The first row has the id trending though its title is Row 0; the others have ids such as row
  // 1.
  return { id: index === 0 ? 'trending' : `row ${index}`, title: `Row ${index}`, items };
}

/**
 * A finished value with an empty list, not a loading one. Four of the overrides below share it.
 */
const nothing = AsyncValue.data([]);
/**
 * Its promise never settles, so the details of films and series stay loading for as long as the
 * page is open. Each call makes a new provider, as overrideFamily is given a function.
 */
const never = () => asyncProvider<never>(() => new Promise(() => {}));
/**
 * Holds just the one method, which resolves at once and fetches nothing. The cast hides that all
 * else is absent from the type checker, so a part of the home that comes to use more of the host
 * needs it added here.
 */
const host = { images: { prefetch: () => Promise.resolve() } } as unknown as Host;
/**
 * The catalog given here is the same object that TvHomeBody receives as a prop below, so both ways
 * to it agree. Titles get undefined for a logo.
 */
const container = new ProviderContainer({
  overrides: [
    overrideValue(hostProvider, host),
    overrideValue(appLocaleProvider, 'en'),
    overrideValue(
      imageOriginProvider,
      AsyncValue.data(new URLSearchParams(location.search).get('pictures') ?? ''),
    ),
    overrideValue(continueWatchingProvider, nothing),
    overrideValue(favoriteRecordsProvider, nothing),
    overrideValue(sourcesNotifierProvider, nothing),
    overrideValue(stremioHomeCatalogsProvider, nothing),
    overrideValue(unseenSourceIssuesProvider, []),
    overrideValue(homeCatalogLoadingProvider, false),
    overrideValue(tmdbHomeCatalogProvider, AsyncValue.data(catalog)),
    overrideFamily(titleLogoProvider, () => asyncProvider(() => undefined)),
    overrideFamily(titleDetailsProvider, never),
    overrideFamily(seriesDetailsProvider, never),
  ],
});

const destinations = shellDestinations.map(({ path, icon }) => ({
  label: path,
  icon,
  isSelected: path === '/home',
  // Keeps the page on the home whatever is chosen in the rail, in line with the fixed location of
  // the shell.
  onSelect: () => {},
}));

const root = document.querySelector('#root');
if (!root) throw new Error('The page has no place to show the home');
// The provider scope is outermost, so that all within it can read the overrides. The router wraps
// the body alone; the shell is told its location directly.
createRoot(root).render(
  <ProviderScope container={container}>
    <ThemeScope isTvLayout>
      <TvFocusScope isTv>
        <TvNavigationShell location="/home" isBare={false} destinations={destinations}>
          <InRouter>
            <TvHomeBody catalog={catalog} />
          </InRouter>
        </TvNavigationShell>
      </TvFocusScope>
    </ThemeScope>
  </ProviderScope>,
);
