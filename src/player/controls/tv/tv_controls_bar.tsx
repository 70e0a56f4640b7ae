/*
 * Fills the lowest band of the TV controls. A film gets a seek bar and its position, a channel
 * neither, and both share a row of buttons for tracks or channel options, sources and episodes.
 * The track and episode buttons come as descriptions from hooks, so this code only draws them. The
 * whole group of buttons gives way while upNext is set in the player's view.
 */
import channelsIcon from '@material-symbols/svg-400/rounded/live_tv.svg';
import sourceIcon from '@material-symbols/svg-400/rounded/swap_horiz.svg';
import optionsIcon from '@material-symbols/svg-400/rounded/tune.svg';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import type { LayerProps } from '../../scaffold/layer_props.ts';
import { usePlayerView } from '../../scaffold/use_player_view.ts';
import { PlayerIconButton } from '../player_icon_button.tsx';
import { PositionText } from '../position_text.tsx';
import { useEpisodeButtons } from '../use_episode_buttons.ts';
import { useTrackButtons } from '../use_track_buttons.ts';
import { TrackMenu } from './track_menu.tsx';
import styles from './tv_controls.module.css';
import { TvSeekBar } from './tv_seek_bar.tsx';

const BUTTON_SIZE = 42;

/** The lowest band: where the film stands, and what else can be chosen. */
export function TvControlsBar({ player, inputs }: LayerProps) {
  const { isLive } = usePlayerView(player, 'request');
  // The next episode is announced in their place.
  const areButtonsCovered = usePlayerView(player, 'upNext') !== undefined;
  // For a channel the inputs may bring options of their own, and one button for them then replaces
  // the track menus. For a film channelOptions is ignored.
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

/**
 * Draws nothing when no list leaves a choice. The focusKey as React key lets a menu keep its focus
 * node when the other one appears or goes.
 */
function TrackMenus(props: LayerProps) {
  return useTrackButtons(props).map((button) => (
    <TrackMenu key={button.focusKey} {...props} {...button} />
  ));
}

/**
 * The channel picker belongs to each live request. Changing the source needs mayChangeSource and a
 * handler in the inputs, which is enough for a film; a channel with channelOptions goes without
 * this button even when both are there.
 */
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

/**
 * For anything but an episode the hook gives an empty list and nothing is drawn. While the player
 * navigates, the buttons come without onPressed.
 */
function EpisodeButtons(props: LayerProps) {
  return useEpisodeButtons(props).map((button) => (
    <PlayerIconButton key={button.focusKey} size={BUTTON_SIZE} {...button} />
  ));
}
