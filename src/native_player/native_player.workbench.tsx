import { useEffect } from 'react';
import { useProviders } from '../platform/providers/react.tsx';
import { PlayerBench } from '../player/workbench/player.workbench.tsx';
import type { WorkbenchItem } from '../workbench/workbench_item.ts';
import { nativeRecoveryAtStartProvider } from './recovery/recover_native_playback.ts';
import { SurfacePlayerRoute } from './route/surface_player_route.tsx';
import { TvPlayerGate } from './tv_player/screen/tv_player_gate.tsx';
import { TvPlayerScreen } from './tv_player/screen/tv_player_screen.tsx';
import { tvPlayerProvider } from './tv_player/tv_player.ts';

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Player: as a TV has it',
    surfaces: ['tv'],
    render: (bench) => (
      <PlayerBench {...bench} Route={SurfacePlayerRoute}>
        {(pages) => (
          <TvPlayerGate Screen={TvPlayerScreen}>
            <AppAround />
            {pages}
          </TvPlayerGate>
        )}
      </PlayerBench>
    ),
  },
];

/** What the app does at its start, and on the back key. */
function AppAround() {
  const providers = useProviders();
  useEffect(() => {
    const goBack = (event: KeyboardEvent): void => {
      if (event.key !== 'Escape' || !providers.read(tvPlayerProvider).goBack()) return;
      event.stopImmediatePropagation();
    };
    window.addEventListener('keydown', goBack, { capture: true });
    const stop = providers.listen(nativeRecoveryAtStartProvider, () => undefined);
    return () => {
      window.removeEventListener('keydown', goBack, { capture: true });
      stop();
    };
  }, [providers]);
  return null;
}
