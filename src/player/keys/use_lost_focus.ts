import { type RefObject, useEffect, useRef } from 'react';
import { isOutOfReach } from '../../platform/navigator/out_of_reach.ts';
import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';
import { usePlayerView } from '../scaffold/use_player_view.ts';

/** An element that takes the focus when what had it in the player goes, or when nothing has it. */
export function useLostFocus(player: PlayerScaffoldState): RefObject<HTMLDivElement | null> {
  const root = useRef<HTMLDivElement>(null);
  // With each of these, something that can have the focus comes or goes.
  usePlayerView(player, 'areControlsShown');
  usePlayerView(player, 'isOpening');
  usePlayerView(player, 'failure');
  usePlayerView(player, 'upNext');
  useEffect(() => takeLostFocus(root.current));
  useEffect(() => {
    // A page that comes back has the focus itself when what had it before is gone.
    const take = (): void => takeLostFocus(root.current);
    document.addEventListener('focusin', take);
    return () => document.removeEventListener('focusin', take);
  }, []);
  return root;
}

function takeLostFocus(root: HTMLElement | null): void {
  const active = document.activeElement;
  const isLost = !active || isOutOfReach(active) || (active !== root && active.contains(root));
  if (isLost) root?.focus({ preventScroll: true });
}
