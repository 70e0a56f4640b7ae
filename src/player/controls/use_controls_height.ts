import { type RefCallback, useEffect } from 'react';
import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';
import { useHeight } from './use_height.ts';

/** The `ref` for what lies along the lower edge: the player learns how much of it is covered. */
export function useControlsHeight(player: PlayerScaffoldState): RefCallback<HTMLElement> {
  const [ref, controlsHeight = 0] = useHeight();
  useEffect(() => player.show({ controlsHeight }), [player, controlsHeight]);
  useEffect(() => () => player.show({ controlsHeight: 0 }), [player]);
  return ref;
}
