/*
 * Chooses the frame for the surface and fills it with the loaded title, a skeleton or an error
 * panel. The frame stays mounted through these states while only its content changes. Details
 * reach the page through shown; known serves only for trying again, once by itself after mounting
 * and later by the retry button.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import {
  ownMovieDetailsProvider,
  ownSeriesProvider,
} from '../../catalog/own_titles/own_title_details.ts';
import type { ShownTitle } from '../../catalog/own_titles/shown_title.ts';
import type { TmdbTitleDetails } from '../../catalog/tmdb/tmdb_titles.ts';
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import { TvDetailsPlaceholder } from '../../orvy_design/skeleton/tv_details_placeholder.tsx';
import { ErrorStatePanel } from '../../orvy_design/state_panel/error_state_panel.tsx';
import type { AsyncProvider } from '../../platform/providers/providers.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { HomeAnchor } from '../home/tv/home_anchor.tsx';
import type { DetailsRouteHint } from '../titles/details_route_hint.ts';
import { DesktopDetailsFrame } from './desktop/desktop_details_frame.tsx';
import { DesktopDetailsSkeleton } from './desktop/desktop_details_skeleton.tsx';
import { DesktopTitleHeader } from './desktop/desktop_title_header.tsx';
import styles from './details_page_frame.module.css';
import { MobileDetailsFrame } from './phone/mobile_details_frame.tsx';
import { MobileDetailsSkeleton } from './phone/mobile_details_skeleton.tsx';
import { TvDetailsArtFrame } from './tv/tv_details_art_frame.tsx';

/** What a phone says of a title beside its poster. */
export interface Headline {
  readonly title: string;
  readonly metaLine: string;
}

interface DetailsPageFrameProps<Details> {
  readonly shown: ShownTitle<Details>;
  /** What the film database says. */
  readonly known: AsyncProvider<Details>;
  /**
   * Comes from the place that led here, and can supply a picture before the details have loaded.
   */
  readonly hint: DetailsRouteHint | undefined;
  /**
   * Spread as a whole into ErrorStatePanel, so these names have to match its props.
   */
  readonly failure: { readonly title: string; readonly icon: string; readonly retryKey: string };
  readonly headlineOf: (details: Details) => Headline;
  readonly children: (details: Details) => ReactNode;
}

/** The page of a title while it loads, when it can't be had, and once it is there. Its picture stays the same. */
export function DetailsPageFrame<Details extends TmdbTitleDetails>(
  props: DetailsPageFrameProps<Details>,
) {
  const { shown, known, hint, headlineOf, children } = props;
  const surface = useProvider(appSurfaceProvider);
  // Works in an effect, so an old failure may be shown briefly before the new attempt begins.
  useSecondAttempt(known);
  const details = shown.status === 'ready' ? shown.details : undefined;
  // The hint goes first even after loading. If it brought one picture and the details name
  // another, the first one stays; without a hint the backdrop follows, then the poster.
  const artUrl = hint?.artUrl ?? details?.backdropUrl ?? details?.posterUrl;
  const headline = details && headlineOf(details);
  // The children are called only with details at hand, so a view never has to deal with a title
  // that is absent.
  const content = details ? children(details) : <Standby {...props} />;
  return (
    <main aria-label={headline?.title} className={styles.page}>
      {surface === 'tv' && (
        <TvDetailsArtFrame artUrl={artUrl} status={shown.status}>
          {content}
        </TvDetailsArtFrame>
      )}
      {surface === 'desktop' && (
        <DesktopDetailsFrame artUrl={artUrl}>{content}</DesktopDetailsFrame>
      )}
      {surface === 'mobile' && (
        <MobileDetailsFrame
          hint={hint}
          details={details}
          headline={headline}
          hasFailed={shown.status === 'error'}
        >
          {content}
        </MobileDetailsFrame>
      )}
    </main>
  );
}

/** What stands there instead of the title. */
function Standby<Details>({ shown, known, failure }: DetailsPageFrameProps<Details>) {
  const surface = useProvider(appSurfaceProvider);
  const providers = useProviders();
  // Standby isn't rendered for a ready title, so whatever isn't an error here counts as still
  // loading.
  if (shown.status !== 'error') {
    if (surface === 'tv') {
      return (
        <>
          <HomeAnchor label="detail:loading-anchor" />
          <TvDetailsPlaceholder />
        </>
      );
    }
    return surface === 'desktop' ? <DesktopDetailsSkeleton /> : <MobileDetailsSkeleton />;
  }
  // The own-title providers are invalidated along with known, and for both kinds, since this frame
  // isn't told whether it shows a movie or a series.
  const retry = () => {
    providers.invalidate(known);
    providers.invalidate(ownMovieDetailsProvider);
    providers.invalidate(ownSeriesProvider);
  };
  const panel = (
    <ErrorStatePanel
      {...failure}
      error={shown.error}
      onRetry={retry}
      density={surface === 'tv' ? 'page' : 'section'}
    />
  );
  // The panel takes the header's place over the picture, as the skeleton did before it.
  if (surface === 'desktop') return <DesktopTitleHeader>{panel}</DesktopTitleHeader>;
  return <div className={styles.failure}>{panel}</div>;
}

/** What failed before may be there by now. */
function useSecondAttempt<Details>(known: AsyncProvider<Details>): void {
  const providers = useProviders();
  // Keeps the provider of the first render, so one that is passed in later gets no automatic
  // second attempt.
  const first = useRef(known);
  useEffect(() => {
    const { hasError, hasValue, isLoading } = providers.read(first.current);
    // Only a settled failure without a value is tried again. A value from before stays usable, and
    // a load under way is already the new attempt.
    if (hasError && !hasValue && !isLoading) providers.invalidate(first.current);
  }, [providers]);
}
