import channelsIcon from '@material-symbols/svg-400/rounded/live_tv.svg';
import audioIcon from '@material-symbols/svg-400/rounded/music_note-fill.svg';
import nextIcon from '@material-symbols/svg-400/rounded/skip_next-fill.svg';
import previousIcon from '@material-symbols/svg-400/rounded/skip_previous-fill.svg';
import subtitlesIcon from '@material-symbols/svg-400/rounded/subtitles-fill.svg';
import noSubtitlesIcon from '@material-symbols/svg-400/rounded/subtitles_off-fill.svg';
import sourceIcon from '@material-symbols/svg-400/rounded/swap_horiz.svg';
import optionsIcon from '@material-symbols/svg-400/rounded/tune.svg';
import episodesIcon from '@material-symbols/svg-400/rounded/video_library-fill.svg';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import type { LayerProps } from '../../scaffold/layer_props.ts';
import { useTrackEntries } from '../../scaffold/tracks/use_track_entries.ts';
import { usePlayerView } from '../../scaffold/use_player_view.ts';
import { PlayerIconButton } from '../player_icon_button.tsx';
import { PositionText } from '../position_text.tsx';
import { TrackMenu } from './track_menu.tsx';
import styles from './tv_controls.module.css';
import { TvSeekBar } from './tv_seek_bar.tsx';

const BUTTON_SIZE = 42;

/** The lowest band: where the film stands, and what else can be chosen. */
export function TvControlsBar({ player, inputs }: LayerProps) {
  const { isLive } = usePlayerView(player, 'request');
  // The next episode is announced in their place.
  const areButtonsCovered = usePlayerView(player, 'upNext') !== undefined;
  const options = isLive ? inputs.channelOptions : undefined;
  return (
    <div className={styles.bar}>
      {!isLive && <TvSeekBar player={player} inputs={inputs} />}
      <div className={styles.barRow}>
        {!isLive && <PositionText player={player} className={styles.time} />}
        {!areButtonsCovered && (
          <div className={styles.buttons}>
            {options ? (
              <PlayerIconButton
                icon={optionsIcon}
                focusKey="player:options"
                label={options.label}
                size={BUTTON_SIZE}
                onPressed={options.open}
              />
            ) : (
              <TrackMenus player={player} inputs={inputs} />
            )}
            <SourceButtons player={player} inputs={inputs} />
            <EpisodeButtons player={player} inputs={inputs} />
          </div>
        )}
      </div>
    </div>
  );
}

function TrackMenus({ player, inputs }: LayerProps) {
  const texts = lookupOrvyL10n(inputs.interfaceLanguage);
  const chosen = usePlayerView(player, 'chosenTracks');
  const { audio, subtitles } = useTrackEntries(player, texts);
  const [none] = subtitles;
  const { tracks } = player;
  return (
    <>
      {none && (
        <TrackMenu
          player={player}
          inputs={inputs}
          icon={none.isSelected ? noSubtitlesIcon : subtitlesIcon}
          label={texts.playerControls.subtitles}
          focusKey="player:subtitles"
          isActive={!none.isSelected}
          entries={subtitles}
          onSelected={(id) => tracks.selectSubtitleTrack(id)}
        />
      )}
      {audio.length > 1 && (
        <TrackMenu
          player={player}
          inputs={inputs}
          icon={audioIcon}
          label={texts.playerControls.audio}
          focusKey="player:audio-track"
          isActive={audio.some(({ id }) => id === chosen.audio)}
          entries={audio}
          onSelected={(id) => tracks.selectAudioTrack(id)}
        />
      )}
    </>
  );
}

function SourceButtons({ player, inputs }: LayerProps) {
  const { isLive } = usePlayerView(player, 'request');
  const mayChangeSource = usePlayerView(player, 'mayChangeSource');
  const texts = lookupOrvyL10n(inputs.interfaceLanguage);
  return (
    <>
      {isLive && (
        <PlayerIconButton
          icon={channelsIcon}
          focusKey="player:live-channels"
          label={texts.playerControls.channels}
          size={BUTTON_SIZE}
          onPressed={() => void player.channels.openLivePicker()}
        />
      )}
      {mayChangeSource && inputs.onTryAnotherSource && !(isLive && inputs.channelOptions) && (
        <PlayerIconButton
          icon={sourceIcon}
          focusKey="player:switch-source"
          label={texts.player.changeSource}
          size={BUTTON_SIZE}
          onPressed={() => player.sources.tryAnotherSource()}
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
      <PlayerIconButton
        icon={previousIcon}
        focusKey="player:prev-episode"
        label={texts.previousEpisode}
        size={BUTTON_SIZE}
        isBusy={isBusy}
        onPressed={unlessBusy(() => episodes.playPreviousEpisode())}
      />
      <PlayerIconButton
        icon={nextIcon}
        focusKey="player:next-episode"
        label={texts.nextEpisode}
        size={BUTTON_SIZE}
        isBusy={isBusy}
        onPressed={unlessBusy(() => episodes.playNextEpisode())}
      />
      <PlayerIconButton
        icon={episodesIcon}
        focusKey="player:episode-picker"
        label={texts.episodes}
        size={BUTTON_SIZE}
        onPressed={unlessBusy(() => episodes.openEpisodePicker())}
      />
    </>
  );
}
