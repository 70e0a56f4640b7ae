import { useSyncExternalStore } from 'react';
import type { PlayerScaffoldState } from './player_scaffold_state.ts';
import type { PlayerView } from './player_view.ts';

/** One value of what the player shows; the view redraws when it changes. */
export function usePlayerView<Name extends keyof PlayerView>(
  player: PlayerScaffoldState,
  name: Name,
): PlayerView[Name] {
  return useSyncExternalStore(player.listen, () => player.view[name]);
}
