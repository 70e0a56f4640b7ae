/*
 * Shows the channels that match a search text as a grid of tiles, with placeholders while there is
 * nothing to show yet and a notice when nothing was found. The query selects a search provider,
 * whose latest value feeds the display names, the programmes and the tiles. A press empties the
 * shared search text and hands the channel to the owner, while a long press toggles it as a
 * favourite. A change of query also scrolls the grid to its top.
 */
import noChannel from '@material-symbols/svg-400/rounded/search_off.svg';
import { type RefObject, useEffect, useMemo, useRef } from 'react';
import { reportFailureUnawaited } from '../../../core/reporting/report_failure_unawaited.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { displayNamesById } from '../../../live/catalog/display_names.ts';
import { favoriteChannelIdsProvider } from '../../../live/channels/favorite_live_channels.ts';
import { liveChannelSearchProvider } from '../../../live/channels/live_channel_search.ts';
import { liveSearchQueryProvider } from '../../../live/channels/live_search_query.ts';
import { useNowNext } from '../../../live/picker/use_now_next.ts';
import { LiveDiscoveryTile } from '../../../live/views/live_discovery_tile.tsx';
import { useToggleLiveFavorite } from '../../../live/views/use_toggle_live_favorite.ts';
import { SkeletonBox } from '../../../orvy_design/skeleton/skeleton_box.tsx';
import { OrvyStatePanel } from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import { useLatestValue } from '../../../platform/providers/use_latest_value.ts';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';
import styles from './live_theater_search_results.module.css';

const WITH_PROGRAMMES = 48;
/**
 * The indexes 0 to 11, made once, which also serve as keys of the placeholder boxes.
 */
const PLACEHOLDERS = Array.from({ length: 12 }, (_, index) => index);
/**
 * One shared array, since a new [] in each render would count as a changed dependency and rebuild
 * the display names each time.
 */
const NONE: readonly LiveChannel[] = [];

interface LiveTheaterSearchResultsProps {
  readonly query: string;
  readonly onPicked: (channel: LiveChannel) => void;
}

/** The channels that a search finds, over whatever plays. */
export function LiveTheaterSearchResults({ query, onPicked }: LiveTheaterSearchResultsProps) {
  const { channels: texts } = useTexts();
  const providers = useProviders();
  const found = liveChannelSearchProvider(query);
  const { isLoading } = useProvider(found);
  // Before there is a value the list counts as empty, and isLoading tells that apart from a search
  // without results.
  const channels = useLatestValue(found) ?? NONE;
  // Worked out from the whole list and kept until it changes; a channel that isn't in the map is
  // shown under its own name.
  const displayNames = useMemo(() => displayNamesById(channels), [channels]);
  const favoriteIds = useProvider(favoriteChannelIdsProvider);
  // A channel without an entry in the answer gets undefined as its programmes, and its tile is
  // shown all the same.
  const nowNext = useNowNext(channels, WITH_PROGRAMMES);
  const toggleFavorite = useToggleLiveFavorite();
  // Has to be called above the early return, because React needs the same hooks in the same order
  // in each render.
  const grid = useFirstResultsOf(query);
  // LiveTheater shows the results only for a text that isn't empty, so emptying it takes the grid
  // away from over the picked channel.
  const pick = (channel: LiveChannel): void => {
    providers.read(liveSearchQueryProvider.notifier).set('');
    onPicked(channel);
  };
  // An empty list during loading goes on to the placeholders; only an empty list after it means
  // that nothing was found.
  if (channels.length === 0 && !isLoading) {
    return (
      <div className={styles.results}>
        <OrvyStatePanel
          tone="neutral"
          density="page"
          icon={noChannel}
          title={texts.none}
          message={texts.noneFound}
        />
      </div>
    );
  }
  return (
    <div className={styles.results}>
      <div ref={grid} className={styles.grid}>
        {channels.length === 0 &&
          PLACEHOLDERS.map((index) => (
            <SkeletonBox key={index} width={128} height={168} cornerRadius={18} />
          ))}
        {channels.map((channel, index) => (
          <div key={channel.id} className={styles.cell}>
            <LiveDiscoveryTile
              channel={channel}
              displayName={displayNames.get(channel.id) ?? channel.name}
              nowNext={nowNext.get(channel.id)}
              isFirst={index === 0}
              isFavorite={favoriteIds.has(channel.id)}
              onPressed={() => pick(channel)}
              onLongPress={() =>
                reportFailureUnawaited(toggleFavorite(channel), 'toggle_live_favorite')
              }
            />
          </div>
        ))}
      </div>
    </div>
  );
}

/** For the grid, where the results of each text take the places of those of the last. */
function useFirstResultsOf(query: string): RefObject<HTMLDivElement | null> {
  const grid = useRef<HTMLDivElement>(null);
  // Begins with the first query, so mounting doesn't scroll. When 'news' turns into 'sport' the
  // two differ, 'sport' is noted and the grid goes to the top once.
  const shown = useRef(query);
  useEffect(() => {
    if (shown.current === query) return;
    shown.current = query;
    // While the notice is shown there is no grid to scroll, yet the new text has been noted
    // already.
    grid.current?.scrollTo({ top: 0 });
  }, [query]);
  return grid;
}
