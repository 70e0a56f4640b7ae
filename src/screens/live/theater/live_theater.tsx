/*
 * Puts together the live page of phones and desktops from the embedded player, an idle view for
 * each surface and the desktop search results. The theater state says whether it is busy and why
 * nothing plays, while providers supply pending starts, the current playback and the search text.
 * Picked channels go to the theater's playChannel, and the player appears once the current
 * playback is a live one.
 */
import { useEffect, useMemo, useSyncExternalStore } from 'react';
import { currentPlaybackProvider } from '../../../catalog/playback/current_playback.ts';
import type { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import { liveSearchQueryProvider } from '../../../live/channels/live_search_query.ts';
import { usePage } from '../../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import { InAppPlayerPage } from '../../../player/page/in_app_player_page.tsx';
import { liveStartsProvider } from '../start/live_starts.ts';
import { DesktopIdlePanel } from './desktop_idle_panel.tsx';
import styles from './live_theater.module.css';
import { LiveTheaterSearchResults } from './live_theater_search_results.tsx';
import { LiveTheaterState } from './live_theater_state.ts';
import { MobileTheaterLayout } from './mobile_theater_layout.tsx';
import { openLiveTheaterPicker } from './open_live_theater_picker.ts';

interface LiveTheaterProps {
  readonly surface: 'mobile' | 'desktop';
}

/** The live page of phones and desktops: it plays channels in its own place. */
export function LiveTheater({ surface }: LiveTheaterProps) {
  const { theater, browse } = useTheater(surface);
  // React compares snapshots by identity, so view has to return the same object until something
  // changes; a new one at each read would keep the component rendering.
  const { isBusy, idle } = useSyncExternalStore(theater.subscribe, () => theater.view);
  // The count includes starts that other screens asked for, so the idle view turns busy for those
  // as well.
  const isStarting = useProvider(liveStartsProvider) > 0;
  const playback = useProvider(currentPlaybackProvider);
  // '  News ' becomes 'news', and a text of blanks alone becomes empty and keeps the results
  // closed.
  const query = useProvider(liveSearchQueryProvider).trim().toLowerCase();
  const shown = { isBusy: isBusy || isStarting, idle, onRetry: () => theater.retry() };
  return (
    <div className={styles.theater}>
      {playback?.isLive ? (
        <InAppPlayerPage
          key={startNumber(playback)}
          embedded
          request={playback}
          openLivePickerOnStart={theater.opensList}
        />
      ) : surface === 'mobile' ? (
        <MobileTheaterLayout
          {...shown}
          onSelect={(selection) => void theater.playChannel(selection)}
        />
      ) : (
        <DesktopIdlePanel
          {...shown}
          onBrowse={browse}
          onResume={() => void theater.resumeLastChannel()}
        />
      )}
      {surface === 'desktop' && query !== '' && (
        <LiveTheaterSearchResults
          query={query}
          onPicked={(channel) => void theater.playChannel({ channel })}
        />
      )}
    </div>
  );
}

/**
 * Makes one theater for each combination of providers, page and surface; when one of them changes,
 * a new theater is built and opened.
 */
function useTheater(surface: LiveTheaterProps['surface']) {
  const providers = useProviders();
  const page = usePage();
  const [theater, browse] = useMemo(() => {
    const openPicker = async (): Promise<void> => {
      const selection = page && (await openLiveTheaterPicker(providers, page));
      // created is declared further down, but it is needed only after the picker has answered,
      // when the theater exists. Without a page there is no picker and no selection.
      if (selection) await created.playChannel(selection);
    };
    const open = (): void => void openPicker();
    const created = new LiveTheaterState(
      providers,
      surface === 'desktop' ? { openChannelPicker: open } : {},
    );
    return [created, open] as const;
  }, [providers, page, surface]);
  // Opened in an effect because React may discard a render. If open returns a function, React
  // takes it as the cleanup.
  useEffect(() => theater.open(), [theater]);
  return { theater, browse };
}

/**
 * Holds its keys weakly, so a number doesn't keep an old request in memory.
 */
const starts = new WeakMap<PlaybackRequest, number>();
let startCount = 0;

/** Another one for each start: a channel that was left by zapping may start again at its old address. */
function startNumber(request: PlaybackRequest): number {
  // The same request object keeps its number across renders and the player stays mounted. A second
  // object with equal contents gets the next number, say 2 after 1, and React builds a new player
  // for it.
  const number = starts.get(request) ?? ++startCount;
  starts.set(request, number);
  return number;
}
