import { useCallback, useSyncExternalStore } from 'react';
import type { PlayerScaffoldState } from './player_scaffold_state.ts';

/** What a view makes of the film's place. That changes ten times a second; the view redraws only when its own value does. */
export function usePosition<Value extends string | number>(
  player: PlayerScaffoldState,
  read: (position: number, duration: number) => Value,
): Value {
  const subscribe = useCallback(
    (redraw: () => void) => {
      const { engine } = player;
      const ends = [
        player.listen(redraw),
        engine.listen('position', redraw),
        engine.listen('duration', redraw),
      ];
      return () => ends.forEach((end) => end());
    },
    [player],
  );
  return useSyncExternalStore(subscribe, () =>
    read(player.transport.position, player.engine.state.duration),
  );
}
