import enterIcon from '@material-symbols/svg-400/rounded/fullscreen.svg';
import exitIcon from '@material-symbols/svg-400/rounded/fullscreen_exit.svg';
import moreIcon from '@material-symbols/svg-400/rounded/more_vert.svg';
import audioIcon from '@material-symbols/svg-400/rounded/music_note-fill.svg';
import nextIcon from '@material-symbols/svg-400/rounded/skip_next-fill.svg';
import previousIcon from '@material-symbols/svg-400/rounded/skip_previous-fill.svg';
import subtitlesIcon from '@material-symbols/svg-400/rounded/subtitles-fill.svg';
import noSubtitlesIcon from '@material-symbols/svg-400/rounded/subtitles_off-fill.svg';
import episodesIcon from '@material-symbols/svg-400/rounded/video_library-fill.svg';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { useEdgeFade } from '../../../orvy_design/layout/use_edge_fade.ts';
import type { LayerProps } from '../../scaffold/layer_props.ts';
import { type TrackEntry, useTrackEntries } from '../../scaffold/tracks/use_track_entries.ts';
import { usePlayerView } from '../../scaffold/use_player_view.ts';
import styles from './player_bottom_bar.module.css';
import { PlayerControlButton } from './player_control_button.tsx';
import { showMoreOptions } from './player_more_options_sheet.tsx';
import { showTrackSheet } from './track_sheet.tsx';

/** The buttons at the right end. Where they don't fit, they scroll, and fade where they go on. */
export function PlayerBarButtons({ player, inputs }: LayerProps) {
  const isFullscreen = usePlayerView(player, 'isFullscreen');
  const texts = lookupOrvyL10n(inputs.interfaceLanguage).playerControls;
  const [strip, follow] = useEdgeFade(1);
  return (
    <div ref={strip} className={styles.strip} onScroll={follow}>
      <div className={styles.buttons}>
        <TrackButtons player={player} inputs={inputs} />
        <EpisodeButtons player={player} inputs={inputs} />
        <PlayerControlButton
          icon={isFullscreen ? exitIcon : enterIcon}
          label={isFullscreen ? texts.exitFullscreen : texts.fullscreen}
          testId="player:inapp-fullscreen"
          onPressed={() => player.fullscreen.toggleFullscreen()}
        />
        <PlayerControlButton
          icon={moreIcon}
          label={texts.moreOptions}
          testId="player:inapp-more"
          onPressed={() => void showMoreOptions({ player, inputs })}
        />
      </div>
    </div>
  );
}

function TrackButtons({ player, inputs }: LayerProps) {
  const texts = lookupOrvyL10n(inputs.interfaceLanguage);
  const chosen = usePlayerView(player, 'chosenTracks');
  const { audio, subtitles } = useTrackEntries(player, texts);
  const [none] = subtitles;
  const { tracks, controls } = player;
  const choose = async (
    title: string,
    entries: readonly TrackEntry[],
    select: (id: string) => void,
  ): Promise<void> => {
    const id = await controls.keepControlsWhile(showTrackSheet(inputs.layers, title, entries));
    if (id !== undefined) select(id);
  };
  const { subtitles: subtitlesLabel, audio: audioLabel } = texts.playerControls;
  return (
    <>
      {none && (
        <PlayerControlButton
          icon={none.isSelected ? noSubtitlesIcon : subtitlesIcon}
          label={subtitlesLabel}
          isActive={!none.isSelected}
          onPressed={() =>
            void choose(subtitlesLabel, subtitles, (id) => tracks.selectSubtitleTrack(id))
          }
        />
      )}
      {audio.length > 1 && (
        <PlayerControlButton
          icon={audioIcon}
          label={audioLabel}
          isActive={audio.some(({ id }) => id === chosen.audio)}
          onPressed={() => void choose(audioLabel, audio, (id) => tracks.selectAudioTrack(id))}
        />
      )}
    </>
  );
}

function EpisodeButtons({ player, inputs }: LayerProps) {
  const { identity } = usePlayerView(player, 'request');
  const isBusy = usePlayerView(player, 'isNavigationBusy');
  const texts = lookupOrvyL10n(inputs.interfaceLanguage).playerControls;
  const { episodes } = player;
  if (identity?.mediaType !== 'episode') return null;
  const unlessBusy = (work: () => Promise<void>) => (isBusy ? undefined : () => void work());
  return (
    <>
      <PlayerControlButton
        icon={previousIcon}
        label={texts.previousEpisode}
        isBusy={isBusy}
        onPressed={unlessBusy(() => episodes.playPreviousEpisode())}
      />
      <PlayerControlButton
        icon={nextIcon}
        label={texts.nextEpisode}
        isBusy={isBusy}
        onPressed={unlessBusy(() => episodes.playNextEpisode())}
      />
      <PlayerControlButton
        icon={episodesIcon}
        label={texts.episodes}
        onPressed={unlessBusy(() => episodes.openEpisodePicker())}
      />
    </>
  );
}
