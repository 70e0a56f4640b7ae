/*
 * Decides whether a list of channels shares the screen with the picture, and lays both out. Full
 * screen, the presence of a panel and the measured size become one docking value, which steers the
 * styles, the layers, the list and what the player is told. On the desktop the whole is wrapped so
 * that going back is handled by the player's own rules.
 */
import { useEffect } from 'react';
import { useViewSize } from '../../orvy_design/layout/use_view_size.ts';
import { PlayerKeyShortcuts } from '../keys/player_key_shortcuts.tsx';
import { PlayerLayers } from '../layers/player_layers.tsx';
import { type LayerProps } from '../scaffold/layer_props.ts';
import { usePlayerView } from '../scaffold/use_player_view.ts';
import { DesktopBack } from './desktop_back.tsx';
import { dockedPanelWidth, dockingFor } from './docking.ts';
import styles from './player_layout.module.css';

/** The picture with all that lies over it, alone or with a list of channels. It stays mounted while that changes. */
export function PlayerLayout({ player, inputs }: LayerProps) {
  const request = usePlayerView(player, 'request');
  const liveOsdInfo = usePlayerView(player, 'liveOsdInfo');
  const isFullscreen = usePlayerView(player, 'isFullscreen');
  const size = useViewSize(inputs.viewSize);
  const hasPanel = player.fullscreen.hasDockedLivePanel;
  const docking = dockingFor({ isFullscreen, hasPanel, size });
  const isDocked = docking !== 'none';
  // Done after the render, because it reaches into the player. Without a panel the player is told
  // nothing.
  useEffect(() => {
    if (hasPanel) player.fullscreen.setDocked(isDocked);
  }, [player, hasPanel, isDocked]);
  // The picture has the same place in the tree whatever the docking, and the list only follows as
  // a sibling. Wrapping the picture differently per docking would make React mount the video anew.
  const layout = (
    <div className={styles.layout} data-docking={docking}>
      <div className={styles.area}>
        <div className={styles.stage}>
          <PlayerKeyShortcuts player={player}>
            <PlayerLayers player={player} inputs={inputs} isDocked={isDocked} />
          </PlayerKeyShortcuts>
        </div>
      </div>
      {isDocked && (
        <div style={docking === 'landscape' ? { width: dockedPanelWidth(size.width) } : undefined}>
          {inputs.dockedLivePanelBuilder?.(
            request,
            liveOsdInfo,
            (picked) => void player.channels.switchToLiveRequest(picked),
          )}
        </div>
      )}
    </div>
  );
  if (inputs.surface !== 'desktop') return layout;
  return (
    <DesktopBack player={player} inputs={inputs}>
      {layout}
    </DesktopBack>
  );
}
