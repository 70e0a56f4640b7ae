/*
 * Prepares the buttons for subtitles and sound: what each shows, which entries it lists and where
 * a chosen id goes. The lists come from useTrackEntries, and a choice goes back to the player's
 * tracks.
 */
import audioIcon from '@material-symbols/svg-400/rounded/music_note-fill.svg';
import subtitlesIcon from '@material-symbols/svg-400/rounded/subtitles-fill.svg';
import noSubtitlesIcon from '@material-symbols/svg-400/rounded/subtitles_off-fill.svg';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import type { LayerProps } from '../scaffold/layer_props.ts';
import { type TrackEntry, useTrackEntries } from '../scaffold/tracks/use_track_entries.ts';
import { usePlayerView } from '../scaffold/use_player_view.ts';

/** A button that opens a list of tracks. */
export interface TrackButton {
  readonly focusKey: string;
  readonly icon: string;
  readonly label: string;
  readonly isActive: boolean;
  readonly entries: readonly TrackEntry[];
  readonly onSelected: (id: string) => void;
}

/** The lists of tracks that leave a choice: no subtitles are one, a single sound is none. */
export function useTrackButtons({ player, inputs }: LayerProps): readonly TrackButton[] {
  const texts = lookupOrvyL10n(inputs.interfaceLanguage);
  // The audio button is active only while the chosen id is among the listed entries.
  const chosen = usePlayerView(player, 'chosenTracks');
  const { audio, subtitles } = useTrackEntries(player, texts);
  // The first entry stands for no subtitles, so they are on when it exists and is not selected. An
  // empty list counts as off.
  const isRead = subtitles[0]?.isSelected === false;
  const buttons: readonly TrackButton[] = [
    {
      focusKey: 'player:subtitles',
      icon: isRead ? subtitlesIcon : noSubtitlesIcon,
      label: texts.playerControls.subtitles,
      isActive: isRead,
      entries: subtitles,
      onSelected: (id) => player.tracks.selectSubtitleTrack(id),
    },
    {
      focusKey: 'player:audio-track',
      icon: audioIcon,
      label: texts.playerControls.audio,
      isActive: audio.some(({ id }) => id === chosen.audio),
      entries: audio,
      onSelected: (id) => player.tracks.selectAudioTrack(id),
    },
  ];
  // No subtitles plus one language makes two entries and stays; a single sound is dropped.
  return buttons.filter(({ entries }) => entries.length > 1);
}
