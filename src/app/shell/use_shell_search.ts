/*
 * Turns the state of the search field, the route and the search results into the one object that
 * the phone and desktop shells render. Typed text settles in the field's notifier, the settled
 * text selects a results provider, and its results come back as suggestions. On the live page the
 * same field searches the channels and sets their filter instead of opening the results page.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { useTexts } from '../../core/texts/use_texts.ts';
import { liveSearchQueryProvider } from '../../live/channels/live_search_query.ts';
import { goOrPushLocation } from '../../platform/navigator/go_or_push_location.ts';
import { useRouter, useRouterState } from '../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { useLaunchPage } from '../../player/launch/use_launch_page.ts';
import { openLiveChannel } from '../../screens/live/start/open_live_channel.ts';
import type { SearchResultItem } from '../../screens/search/search_result_item.ts';
import {
  liveChannelResultsProvider,
  searchSuggestionsProvider,
} from '../../screens/search/search_results.ts';
import { openTitleFromShell } from '../../screens/titles/open_remote_title_details.ts';
import { searchFieldProvider } from './search_field_state.ts';
import type { ShellSearch } from './shell_search.ts';

/** Suggestions begin with the second one. */
const MIN_LETTERS = 2;

/**
 * One shared list, because `useLastFound` compares by identity: a new empty array in each render
 * would set state again and again.
 */
const NONE: readonly SearchResultItem[] = [];

/** The search of the shells that have a field for it. */
export function useShellSearch(): ShellSearch {
  const { shell } = useTexts();
  const providers = useProviders();
  const router = useRouter();
  const launchPage = useLaunchPage();
  const { path, query } = useRouterState();
  const field = useRef<HTMLInputElement>(null);
  const { text, settledText, isDismissed, highlightedIndex } = useProvider(searchFieldProvider);
  const state = providers.read(searchFieldProvider.notifier);
  const isLive = path === '/live';

  const queryText = query['q'] ?? '';
  // A layout effect runs before the browser paints, so the text of the page before doesn't flash
  // on the new one.
  useLayoutEffect(() => state.follow(path, queryText), [state, path, queryText]);

  const findSuggestions = isLive ? liveChannelResultsProvider : searchSuggestionsProvider;
  // Dismissing asks for the empty text, which empties the suggestions while the field keeps what
  // it says.
  const wanted = isDismissed ? '' : settledText.trim();
  const found = useProvider(findSuggestions(wanted));
  // A single letter never counts as loading, so it doesn't open the panel by itself.
  const isLoading = wanted.length >= MIN_LETTERS && found.isLoading;
  const suggestions = useLastFound(isLoading ? undefined : (found.value ?? NONE));
  // Those of the text before can be seen, but Enter means what is typed now.
  const highlighted = isLoading ? undefined : suggestions[highlightedIndex];

  const leaveField = () => {
    state.dismiss();
    field.current?.blur();
  };
  // Takes the text as typed, not the settled one, so Enter needn't wait for the pause. On the live
  // page dismissing has already set the untrimmed text as filter; the trimmed one replaces it, and
  // " sport " becomes "sport" in the field too.
  const submit = () => {
    const q = text.trim();
    leaveField();
    if (isLive) providers.read(liveSearchQueryProvider.notifier).set(q);
    else goOrPushLocation(router, q ? `/search?${new URLSearchParams({ q })}` : '/search');
  };
  const open = (suggestion: SearchResultItem) => {
    leaveField();
    if (suggestion.kind === 'catalog') {
      openTitleFromShell(providers, router, suggestion.payload);
      return;
    }
    void openLiveChannel(providers, launchPage, { channel: suggestion.payload });
  };
  return {
    text,
    hint: isLive ? shell.channelSearchHint : shell.searchHint,
    field,
    suggestions,
    isLoading,
    isPanelOpen: isLoading || suggestions.length > 0,
    highlightedIndex: highlighted ? highlightedIndex : -1,
    type: (typed) => state.type(typed),
    reopen: () => state.reopen(),
    submit,
    // While results are loading `highlighted` is undefined, so Enter submits the text rather than
    // opening a leftover row.
    submitHighlighted: () => (highlighted ? open(highlighted) : submit()),
    open,
    dismiss: () => state.dismiss(),
    highlight: (index) => state.highlight(index),
    // Stops at the ends instead of wrapping. With three suggestions and none highlighted, down
    // starts at 0 and up at 2; another step down from 2 gives min(3, 2) and stays there.
    moveHighlight(step) {
      if (suggestions.length === 0) return;
      const last = suggestions.length - 1;
      const start = step === 1 ? 0 : last;
      state.highlight(highlighted ? Math.min(Math.max(highlightedIndex + step, 0), last) : start);
    },
  };
}

/** Until the next ones are found, the old ones stay: a list that came and went would flicker. */
function useLastFound(found: readonly SearchResultItem[] | undefined): readonly SearchResultItem[] {
  const [last, setLast] = useState(NONE);
  // Setting state during render makes React render again at once; the comparison ends that after
  // one round.
  if (found && found !== last) setLast(found);
  return found ?? last;
}
