import failed from '@material-symbols/svg-400/rounded/error.svg';
import nothing from '@material-symbols/svg-400/rounded/search_off.svg';
import { SourceAvailability } from '../../catalog/search/source_availability.ts';
import { sourceAvailabilityProvider } from '../../catalog/search/source_availability_provider.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { ErrorStatePanel } from '../../orvy_design/state_panel/error_state_panel.tsx';
import { OrvyStatePanel } from '../../orvy_design/state_panel/orvy_state_panel.tsx';
import type { AsyncValue } from '../../platform/providers/providers.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { SearchChannels } from './search_channels.tsx';
import styles from './search_page.module.css';
import { liveChannelsForQueryProvider } from './search_results.ts';
import { SearchResultsLoading, SearchTitlesLoading } from './search_results_loading.tsx';
import { SearchTitles } from './search_titles.tsx';

interface SearchResultsViewProps {
  readonly query: string;
  readonly surface: AppSurface;
}

/**
 * The results of one query, for a finger or a mouse. Channels are found at once, and don't wait for the
 * film database.
 */
export function SearchResultsView({ query, surface }: SearchResultsViewProps) {
  const { search } = useTexts();
  const titles = useProvider(sourceAvailabilityProvider(query));
  const live = useProvider(liveChannelsForQueryProvider(query));
  const channels = live.value ?? [];
  const found = titles.value ?? SourceAvailability.empty;
  if (channels.length === 0) {
    if (titles.hasError) return <SearchFailure query={query} error={titles.error} />;
    const isFound = !SourceAvailability.isEmpty(found);
    if (isAwaited(titles) || (isAwaited(live) && !isFound)) return <SearchResultsLoading />;
  }
  return (
    <>
      <h1 className={styles.heading}>{search.resultsFor(query)}</h1>
      {channels.length > 0 && <SearchChannels {...{ channels, query, surface }} />}
      <SearchTitles title={search.movies} found={found.movies} surface={surface} />
      <SearchTitles title={search.series} found={found.series} surface={surface} />
      {isAwaited(titles) && <SearchTitlesLoading />}
      {titles.hasError && (
        <div className={styles.section}>
          <SearchFailure query={query} error={titles.error} />
        </div>
      )}
      {SourceAvailability.isEmpty(found) && channels.length === 0 && (
        <div className={styles.section}>
          <OrvyStatePanel
            tone="neutral"
            density="page"
            icon={nothing}
            title={search.noResults}
            message={search.noMatch}
          />
        </div>
      )}
    </>
  );
}

function isAwaited({ isLoading, hasValue }: AsyncValue<unknown>): boolean {
  return isLoading && !hasValue;
}

function SearchFailure({ query, error }: { query: string; error: unknown }) {
  const { search } = useTexts();
  const providers = useProviders();
  return (
    <ErrorStatePanel
      title={search.unavailable}
      icon={failed}
      error={error}
      retryKey="search:retry"
      onRetry={() => providers.invalidate(sourceAvailabilityProvider(query))}
    />
  );
}
