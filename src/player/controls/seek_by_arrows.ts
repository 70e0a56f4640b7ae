import type { KeyboardEvent } from 'react';
import { type RemoteKey, remoteKeyOf } from '../../tv_focus/keys/remote_key.ts';
import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';

const SKIP_SECONDS: Partial<Record<RemoteKey, number>> = { left: -10, right: 10 };

/** On a seek bar, left and right move the film, also while they are held, and never lead away. */
export function seekByArrows(player: PlayerScaffoldState, event: KeyboardEvent): void {
  const key = remoteKeyOf(event);
  const seconds = key && SKIP_SECONDS[key];
  if (seconds === undefined) return;
  event.preventDefault();
  event.stopPropagation();
  player.transport.skipBy(seconds);
}
