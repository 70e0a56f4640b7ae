/*
 * Chooses the home for the current app surface and decides what stands in it: a loading view, a
 * failure panel, the indexing view, an empty home or the full body. Catalog, lists, sources and
 * emptiness are watched separately, and the checks run in a fixed order, so a later answer counts
 * only once the earlier ones are settled. The content is keyed by profile, so choosing another
 * profile mounts it anew and drops its local state. Focus is restored from outside that key, one
 * frame after the screen appears.
 */
import movie from '@material-symbols/svg-400/rounded/movie-fill.svg';
import { type ComponentType, useEffect, useState } from 'react';
import type { HomeCatalog } from '../../catalog/tmdb/tmdb_titles.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { ErrorStatePanel } from '../../orvy_design/state_panel/error_state_panel.tsx';
import { afterNextFrame } from '../../platform/frames/after_next_frame.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { useTvFocusRegistry } from '../../tv_focus/scope/tv_focus_registry_scope.tsx';
import { useTvFocusScopeData } from '../../tv_focus/scope/use_tv_focus_scope_data.ts';
import { reloadHome } from './actions/refresh_home.ts';
import {
  emptyHomeHasChannelsProvider,
  homeCatalogProvider,
  homeEmptyProvider,
} from './data/home_catalog.ts';
import { homeListsReadingProvider } from './data/home_lists.ts';
import { DesktopHomeBody } from './desktop/desktop_home_body.tsx';
import { HomeLoadingSkeleton } from './desktop/desktop_home_skeleton.tsx';
import { EmptyHome } from './empty_home.tsx';
import { HomeIndexing, useAwaitsSources } from './home_indexing.tsx';
import styles from './home_screen.module.css';
import { MobileHomeBody } from './phone/mobile_home_body.tsx';
import { MobileHomeSkeleton } from './phone/mobile_home_skeleton.tsx';
import { TvHomeBody } from './tv/tv_home_body.tsx';
import { TvHomeLoadingView } from './tv/tv_home_loading_view.tsx';

interface HomeViews {
  readonly Body: ComponentType<{ readonly catalog: HomeCatalog }>;
  readonly Loading: ComponentType;
}

const VIEWS: Readonly<Record<AppSurface, HomeViews>> = {
  tv: { Body: TvHomeBody, Loading: TvHomeLoadingView },
  mobile: { Body: MobileHomeBody, Loading: MobileHomeSkeleton },
  desktop: { Body: DesktopHomeBody, Loading: HomeLoadingSkeleton },
};

/** What people were watching, what they like, what is new, and what their own sources hold. */
export function HomeScreen() {
  useEntrance();
  const { shell } = useTexts();
  const profileId = useProvider(selectedProfileIdProvider);
  return (
    <main className={styles.page} aria-label={shell.home}>
      {/* Whoever comes to watch begins at its top. */}
      <HomeContent key={profileId} />
    </main>
  );
}

function HomeContent() {
  const { Body, Loading } = VIEWS[useProvider(appSurfaceProvider)];
  // Only the value is taken, so a catalog that is still held keeps the body on screen whatever the
  // loading or error state says. The error is read apart, and matters only while there is no
  // catalog or the lists are unread.
  const catalog = useProvider(homeCatalogProvider, ({ value }) => value);
  const failure = useProvider(homeCatalogProvider, ({ hasError, error }) => ({ hasError, error }));
  const haveListsBeenRead = useHaveListsBeenRead();
  const awaitsSources = useAwaitsSources();
  const isEmpty = useProvider(homeEmptyProvider);
  const hasChannels = useProvider(emptyHomeHasChannelsProvider);
  // What was there stays while it is loaded anew, and when that fails.
  if (!catalog || !haveListsBeenRead)
    return failure.hasError ? <HomeFailure error={failure.error} /> : <Loading />;
  // Stands before the emptiness check, so while sources are awaited the indexing view wins even
  // over a catalog that has rows.
  if (awaitsSources) return <HomeIndexing />;
  if (!isEmpty) return <Body catalog={catalog} />;
  // Undefined means that it isn't known yet whether there are channels. Loading goes on until
  // then, or the empty home would have to change its mind.
  return hasChannels === undefined ? <Loading /> : <EmptyHome hasChannels={hasChannels} />;
}

/** What people were watching comes with the rest, or it would push everything down a moment later. */
function useHaveListsBeenRead(): boolean {
  const isReading = useProvider(homeListsReadingProvider);
  const [haveBeenRead, setHaveBeenRead] = useState(!isReading);
  // Set while rendering, so React renders again at once and no skeleton is painted after the lists
  // have arrived. It goes one way: a later reading of the lists doesn't bring the skeleton back,
  // and the check of haveBeenRead keeps this from looping.
  if (!isReading && !haveBeenRead) setHaveBeenRead(true);
  return haveBeenRead;
}

/** The screen comes a moment after its page: until then a remote's focus has nowhere to go but the rail. */
function useEntrance(): void {
  const registry = useTvFocusRegistry();
  const data = useTvFocusScopeData();
  // Runs again when the registry or the scope's data changes. Without a registry nothing is
  // restored.
  useEffect(() => afterNextFrame(() => registry?.restoreFocus(data)), [registry, data]);
}

function HomeFailure({ error }: { error: unknown }) {
  const { home } = useTexts();
  const providers = useProviders();
  return (
    <ErrorStatePanel
      title={home.catalogFailed}
      icon={movie}
      error={error}
      retryKey="home:retry"
      onRetry={() => reloadHome(providers)}
    />
  );
}
