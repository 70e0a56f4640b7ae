import { useEffect, useRef, useState } from 'react';
import type { PlayerInputs } from '../scaffold/player_inputs.ts';
import { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';
import { watchViewer } from '../scaffold/watch_viewer.ts';
import { PlayerLayout } from './player_layout.tsx';
import styles from './player_scaffold.module.css';

/** Plays a request, and whatever the viewer goes on to from there. It knows nothing but its inputs. */
export function PlayerScaffold(inputs: PlayerInputs) {
  const player = usePlayer(inputs);
  return (
    <div className={styles.player}>
      {player && <PlayerLayout player={player} inputs={inputs} />}
    </div>
  );
}

/** One player for the life of the view, whatever inputs change. */
function usePlayer(inputs: PlayerInputs): PlayerScaffoldState | undefined {
  const [player, setPlayer] = useState<PlayerScaffoldState>();
  const latest = useRef(inputs);
  useEffect(() => {
    latest.current = inputs;
    player?.changeInputs(inputs);
  });
  useEffect(() => {
    const created = new PlayerScaffoldState(latest.current);
    const stopWatching = watchViewer(created);
    latest.current.onCreated?.(created);
    created.start();
    setPlayer(created);
    return () => {
      stopWatching();
      created.dispose();
    };
  }, []);
  return player;
}
