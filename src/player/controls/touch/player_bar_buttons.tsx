/*
 * Draws the strip of buttons for tracks, episodes, fullscreen and further options. The track and
 * episode buttons come as lists from hooks, so how many there are depends on what those return. A
 * track button opens a sheet with its entries and hands the chosen id back to the `onSelected` it
 * came with.
 */
import enterIcon from '@material-symbols/svg-400/rounded/fullscreen.svg';
import exitIcon from '@material-symbols/svg-400/rounded/fullscreen_exit.svg';
import moreIcon from '@material-symbols/svg-400/rounded/more_vert.svg';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { useEdgeFade } from '../../../orvy_design/layout/use_edge_fade.ts';
import type { LayerProps } from '../../scaffold/layer_props.ts';
import { usePlayerView } from '../../scaffold/use_player_view.ts';
import { useEpisodeButtons } from '../use_episode_buttons.ts';
import { type TrackButton, useTrackButtons } from '../use_track_buttons.ts';
import styles from './player_bottom_bar.module.css';
import { PlayerControlButton } from './player_control_button.tsx';
import { showMoreOptions } from './player_more_options_sheet.tsx';
import { showTrackSheet } from './track_sheet.tsx';

/** The buttons at the right end. Where they don't fit, they scroll, and fade where they go on. */
export function PlayerBarButtons({ player, inputs }: LayerProps) {
  // Read from the player's view, so icon and label follow the player's state: they name what a
  // press will do, which is to leave fullscreen while it is on.
  const isFullscreen = usePlayerView(player, 'isFullscreen');
  const texts = lookupOrvyL10n(inputs.interfaceLanguage).playerControls;
  // `strip` goes on the element that scrolls, and `follow` has to run on its scroll events for the
  // fade to keep up.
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

/**
 * All track buttons share one `choose`; what differs between them, the heading, the entries and
 * what a choice does, travels in the button itself.
 */
function TrackButtons({ player, inputs }: LayerProps) {
  const choose = async ({ label, entries, onSelected }: TrackButton): Promise<void> => {
    const list = showTrackSheet(inputs.layers, label, entries);
    // Pins the controls until the sheet closes; otherwise their timer would hide them while the
    // viewer is still choosing. They stay pinned afterwards if a failure or the next title has
    // come up meanwhile.
    const id = await player.controls.keepControlsWhile(list);
    // Undefined means that the sheet ended without a choice, and then the track stays as it is.
    if (id !== undefined) onSelected(id);
  };
  return useTrackButtons({ player, inputs }).map((button) => (
    <PlayerControlButton
      key={button.focusKey}
      icon={button.icon}
      label={button.label}
      isActive={button.isActive}
      onPressed={() => void choose(button)}
    />
  ));
}

/**
 * The focus key only serves as React's key here. The other fields are passed on unchanged, so what
 * the hook returns has to match the button's props.
 */
function EpisodeButtons(props: LayerProps) {
  return useEpisodeButtons(props).map(({ focusKey, ...button }) => (
    <PlayerControlButton key={focusKey} {...button} />
  ));
}
