/*
 * Gives a player its two ways to change live channels: a picker that opens on demand over the
 * picture, and a panel that stays docked beside it. Both hand the chosen channel on through
 * onPick. The page ties them together: without one the picker doesn't open and a choice in the
 * panel isn't wanted.
 */
import { useRef } from 'react';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import { LiveChannelPicker } from '../../live/picker/mobile/live_channel_picker.tsx';
import { isTabletSize, viewSize } from '../../orvy_design/layout/view_size.ts';
import { usePage } from '../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { openLiveChannelPicker } from '../channels/open_live_channel_picker.ts';
import { playLiveChannelThrottled } from '../channels/play_live_channel_throttled.ts';
import type { PlayerInputs } from '../scaffold/player_inputs.ts';

const AUTO_DISMISS_MS = 8000;

interface PlayerPlace {
  readonly request: PlaybackRequest;
  readonly embedded: boolean;
  /**
   * Counts at the first render only, since the ref below keeps its first value.
   */
  readonly openLivePickerOnStart: boolean;
}

/** The lists of channels over the picture, and on phones and tablets beside it. */
export function useLiveChannelLists(
  place: PlayerPlace,
): Pick<PlayerInputs, 'livePicker' | 'dockedLivePanelBuilder'> {
  const { request, embedded, openLivePickerOnStart } = place;
  const providers = useProviders();
  const page = usePage();
  const surface = useProvider(appSurfaceProvider);
  /** A list that nobody asked for closes by itself. */
  const isListUnasked = useRef(openLivePickerOnStart);
  // On mobile an embedded player docks the list at any size, one that isn't embedded only below
  // tablet size.
  const isDocked = surface === 'mobile' && (embedded || !isTabletSize(viewSize()));
  return {
    async livePicker(_request, onPick) {
      if (!page) return undefined;
      // Read before the flag is cleared, so just the first opening gets the eight seconds; later
      // ones stay until closed.
      const autoDismissMs = isListUnasked.current ? AUTO_DISMISS_MS : undefined;
      isListUnasked.current = false;
      return openLiveChannelPicker(providers, { page, onPick, autoDismissMs });
    },
    dockedLivePanelBuilder:
      request.isLive && isDocked
        ? (_request, info, onPick) => (
            <LiveChannelPicker
              nowPlaying={info ?? {}}
              onSelect={(selection) =>
                playLiveChannelThrottled(providers, {
                  ...selection,
                  onPick,
                  // Compared with false, so a missing page counts as not wanted, just like one
                  // that is being left.
                  isWanted: () => page?.isLeaving === false,
                })
              }
            />
          )
        : undefined,
  };
}
