import { useState } from 'react';
import type { OrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import type { MediaTracks, TrackKind } from '../../../platform/media/media_state.ts';
import { useMedia } from '../../../platform/media/use_media.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';
import { usePlayerView } from '../use_player_view.ts';
import { NO_TRACK } from './choose_tracks.ts';
import { buildTrackOptions } from './track_options.ts';

/** A line of a track list, with the id of its track. */
export interface TrackEntry {
  readonly id: string;
  readonly label: string;
  readonly detail?: string;
  readonly isSelected: boolean;
}

export interface TrackEntries {
  readonly audio: readonly TrackEntry[];
  /** The first one stands for none; empty where there are none. */
  readonly subtitles: readonly TrackEntry[];
}

/** What can be heard and read of what plays. */
export function useTrackEntries(
  player: PlayerScaffoldState,
  { playerControls: texts }: OrvyL10n,
): TrackEntries {
  const tracks = useKnownTracks(player);
  const entriesOf = (kind: TrackKind): TrackEntry[] => {
    const options = buildTrackOptions(kind, tracks[kind], texts);
    return tracks[kind].map(({ id, isSelected }, index) => ({
      id,
      isSelected,
      label: options[index]?.label ?? id,
      detail: options[index]?.detail,
    }));
  };
  const hasSubtitles = tracks.subtitle.some(({ isSelected }) => isSelected);
  const none = { id: NO_TRACK, label: texts.noSubtitles, isSelected: !hasSubtitles };
  return {
    audio: entriesOf('audio'),
    subtitles: tracks.subtitle.length > 0 ? [none, ...entriesOf('subtitle')] : [],
  };
}

/** A channel that is opened anew has none for a moment, and a list of them would lose the focus. */
function useKnownTracks(player: PlayerScaffoldState): MediaTracks {
  const tracks = useMedia(player.engine, 'tracks');
  const request = usePlayerView(player, 'request');
  const [known, setKnown] = useState({ request, tracks });
  const hasNone = Object.values(tracks).every(({ length }) => length === 0);
  if (hasNone && request === known.request) return known.tracks;
  if (tracks !== known.tracks) setKnown({ request, tracks });
  return tracks;
}
