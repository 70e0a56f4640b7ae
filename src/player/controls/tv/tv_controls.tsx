/*
 * Lays the controls for a remote over a scrim: the way back and the title on top, the transport
 * row in the middle, and the banner with the controls bar below. A film is named by the title in
 * the top band, a channel by the banner in the bottom one, so the request decides which of the two
 * appears.
 */
import backArrow from '@material-symbols/svg-400/rounded/arrow_back.svg';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { CONTROLS } from '../../keys/player_key_shortcuts.tsx';
import type { LayerProps } from '../../scaffold/layer_props.ts';
import { usePlayerView } from '../../scaffold/use_player_view.ts';
import { PlayerTitle } from '../../title/player_title.tsx';
import { LiveOsdBanner } from '../live_osd/live_osd_banner.tsx';
import { PlayerIconButton } from '../player_icon_button.tsx';
import { useControlsHeight } from '../use_controls_height.ts';
import styles from './tv_controls.module.css';
import { TvControlsBar } from './tv_controls_bar.tsx';
import { TvTransportRow } from './tv_transport_row.tsx';

/** All that a remote can reach over the picture, in three bands. */
export function TvControls({ player, inputs }: LayerProps) {
  const request = usePlayerView(player, 'request');
  const liveOsdInfo = usePlayerView(player, 'liveOsdInfo');
  // Info about a channel counts only while the request is live; for a film the banner stays away
  // even if the view holds some.
  const bannerInfo = request.isLive ? liveOsdInfo : undefined;
  const { interfaceLanguage } = inputs;
  // This ref measures the bottom band alone, banner included, and passes its height to the player
  // as controlsHeight. It follows each change in size and goes back to 0 when these controls are
  // removed.
  const bottom = useControlsHeight(player);
  return (
    <>
      <div className={styles.scrim} data-testid="player:layer:tv-scrim" />
      <div className={styles.controls} data-testid="player:layer:tv-controls" {...CONTROLS}>
        <div className={styles.top}>
          <PlayerIconButton
            icon={backArrow}
            focusKey="player:back"
            label={lookupOrvyL10n(interfaceLanguage).common.back}
            size={52}
            onPressed={inputs.onExit}
          />
          {!request.isLive && <PlayerTitle request={request} />}
        </div>
        <TvTransportRow player={player} inputs={inputs} />
        <div ref={bottom} className={styles.bottom}>
          {bannerInfo && (
            <LiveOsdBanner
              info={bannerInfo}
              now={inputs.now()}
              interfaceLanguage={interfaceLanguage}
            />
          )}
          <TvControlsBar player={player} inputs={inputs} />
        </div>
      </div>
    </>
  );
}
