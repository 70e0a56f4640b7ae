/*
 * Shows how far a player has come, by giving `usePosition` a function that makes the text from
 * position and duration.
 */
import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';
import { usePosition } from '../scaffold/use_position.ts';
import { timeText } from './time_text.ts';

/** "1:05 / 42:10", or "1:05" where nobody knows the end: redraws once a second. */
export function PositionText({ player, className }: PositionTextProps) {
  // Both are in milliseconds, and a duration of 0 counts as unknown: 65000 of 2530000 reads "1:05
  // / 42:10", 65000 of 0 just "1:05".
  const text = usePosition(player, (position, duration) =>
    duration > 0 ? `${timeText(position)} / ${timeText(duration)}` : timeText(position),
  );
  return <span className={className}>{text}</span>;
}

interface PositionTextProps {
  readonly player: PlayerScaffoldState;
  readonly className?: string | undefined;
}
