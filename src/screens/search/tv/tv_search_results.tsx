/*
 * Shows the films, series and channels found for a query, or a loader, a fallback or an error
 * where there is nothing to list. TvSearchResults gets the results and passes them to Results,
 * which picks the view, and Found sets the order of titles and channels. Much of the code protects
 * the focus: cards keep their keys through updates, the order is held once something in it has the
 * focus, and a retry that works leads to the first usable node in the pane.
 */
import failed from '@material-symbols/svg-400/rounded/error.svg';
import { useLayoutEffect, useRef, useState } from 'react';
import {
  type ScoredSearchItem,
  SourceAvailability,
} from '../../../catalog/search/source_availability.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { useGrowingCount } from '../../../orvy_design/cards/use_growing_count.ts';
import { ErrorStatePanel } from '../../../orvy_design/state_panel/error_state_panel.tsx';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';
import { focusedNode, usableNodes } from '../../../tv_focus/elements/element_focus_node.ts';
import { revealInPage } from '../../../tv_focus/reveal/reveal.ts';
import { useFocusInSight } from '../../../tv_focus/reveal/use_focus_in_sight.ts';
import { ChannelRows, MAX_CHANNELS } from '../search_channels.tsx';
import { useOpenSearchResult } from '../search_titles.tsx';
import { useCardKeys } from '../use_card_keys.ts';
import { type SearchResults, useSearchResults } from '../use_search_results.ts';
import { channelsComeFirst } from './channels_come_first.ts';
import { TvSearchFallback } from './tv_search_fallback.tsx';
import { TvSearchLoading } from './tv_search_loading.tsx';
import styles from './tv_search_page.module.css';
import { TvSearchResultCard } from './tv_search_result_card.tsx';

interface TvSearchResultsProps {
  readonly query: string;
  /** More was typed than the query says. */
  readonly isStale: boolean;
}

export function TvSearchResults(props: TvSearchResultsProps) {
  const results = useSearchResults(props.query);
  // Goes by the error and not by the state, so titles that fail beside found channels count too.
  const pane = useFocusAfterFailure(results.error !== undefined);
  return (
    <div ref={pane} style={{ display: 'contents' }}>
      <Results {...props} results={results} />
    </div>
  );
}

/** The keyboard would be nearer to "Retry" than what it brings, and the next press type a letter. */
function useFocusAfterFailure(hasFailed: boolean) {
  const pane = useRef<HTMLDivElement>(null);
  // What the last commit had, to notice the step from failed to not failed.
  const hadFailed = useRef(hasFailed);
  useLayoutEffect(() => {
    const isOver = hadFailed.current && !hasFailed;
    hadFailed.current = hasFailed;
    // Whoever has moved on stays there.
    if (!isOver || focusedNode()) return;
    // The list can hold nodes outside the pane, such as the keys of the keyboard; with none
    // inside, nothing happens.
    usableNodes()
      .find(({ element }) => pane.current?.contains(element))
      ?.focus();
  }, [hasFailed]);
  return pane;
}

interface ResultsProps extends TvSearchResultsProps {
  readonly results: SearchResults;
}

function Results({ query, isStale, results }: ResultsProps) {
  const { search } = useTexts();
  const { state, titles, error } = results;
  // Stands before the early returns, since hooks must run in the same order in each render.
  const root = useFocusInSight<HTMLDivElement>(titles, revealInPage);
  // What was found for "lam" goes as soon as "lamp" is typed, even before the query has settled.
  if (isStale || state === 'searching') return <TvSearchLoading />;
  if (state === 'nothing') return <TvSearchFallback notice={search.noMatch} />;
  // Used in two places: alone when nothing was found, or below the channels when only the titles
  // failed.
  const failure = error !== undefined && (
    <ErrorStatePanel
      title={search.unavailable}
      icon={failed}
      error={error}
      retryKey="tv-search:retry"
      onRetry={results.retry}
      // The focus stays on the keyboard, where somebody may still be typing.
      autofocus={false}
    />
  );
  if (state === 'failed') return failure;
  return (
    <div ref={root} className={styles.scroller}>
      <h1 className={styles.title}>{search.resultsFor(query)}</h1>
      <Found key={query} query={query} results={results} />
      {failure}
    </div>
  );
}

/**
 * Has the query as its key, so a kept order ends with its query and the next one starts undecided.
 */
function Found({ query, results }: Pick<ResultsProps, 'query' | 'results'>) {
  const { search } = useTexts();
  const { channels, titles, isAwaitingTitles } = results;
  // Titles come later than channels: the order doesn't turn round under somebody who is choosing, nor do they push away
  // what has the focus.
  const [keptOrder, keepOrder] = useState<'first' | 'last'>();
  // Tells where the titles stand. For "arte", with a channel of that name and no such film, it is
  // 'last'; until something has the focus, each render works it out again.
  const order = keptOrder ?? (channelsComeFirst(query, channels, titles) ? 'last' : 'first');
  // Without titles it is a channel that has the focus, so the channels stay on top even if the
  // rule says 'first', as for "Lamp News" when "lamp" was typed. Later calls keep the same answer,
  // because order is the kept one by then.
  const keep = () => keepOrder(SourceAvailability.isEmpty(titles) ? 'last' : order);
  // The markup has the titles before the channels in either case; only this attribute changes, so
  // no element is moved in the DOM.
  return (
    <div className={styles.found} data-titles={order} onFocus={keep}>
      <div>
        <Titles title={search.movies} found={titles.movies} />
        <Titles title={search.series} found={titles.series} />
        {isAwaitingTitles && (
          <div className={styles.awaited}>
            <TvSearchLoading />
          </div>
        )}
      </div>
      {channels.length > 0 && <TvSearchChannels channels={channels} />}
    </div>
  );
}

function Titles({ title, found }: { title: string; found: readonly ScoredSearchItem[] }) {
  const open = useOpenSearchResult();
  const { count, end } = useGrowingCount(found.length, 'vertical');
  // Made for the whole list and not just the drawn part, so an index means the same result in
  // both.
  const keys = useCardKeys(found);
  if (found.length === 0) return null;
  return (
    <section className={styles.section}>
      <h2 className={styles.sectionTitle}>{title}</h2>
      <div className={styles.cards}>
        {found.slice(0, count).map((result, index) => (
          <TvSearchResultCard
            key={keys[index]}
            item={result.item}
            languageCodes={result.localCount > 0 ? result.languageCodes : undefined}
            onTap={() => open(result)}
          />
        ))}
      </div>
      <div ref={end} />
    </section>
  );
}

/**
 * Channels don't grow as the titles do: those beyond the limit for TV aren't shown.
 */
function TvSearchChannels({ channels }: { channels: readonly LiveChannel[] }) {
  const { search } = useTexts();
  return (
    <section className={styles.section}>
      <h2 className={styles.sectionTitle}>{search.channels}</h2>
      <div className={styles.channels}>
        <ChannelRows channels={channels.slice(0, MAX_CHANNELS.tv)} />
      </div>
    </section>
  );
}
