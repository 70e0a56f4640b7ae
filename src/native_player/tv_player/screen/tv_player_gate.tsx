import { type ComponentType, type ReactNode, useSyncExternalStore } from 'react';
import { useProvider } from '../../../platform/providers/react.tsx';
import { tvPlayerProvider } from '../tv_player.ts';
import styles from './tv_player_gate.module.css';
import type { TvPlayerScreenProps } from './tv_player_screen.tsx';

interface TvPlayerGateProps {
  /** Handed in, so that a start needn't wait for its code. */
  readonly Screen: ComponentType<TvPlayerScreenProps>;
  readonly children: ReactNode;
}

/** The app, and over it our own TV player while that plays. The app goes on beneath, unseen. */
export function TvPlayerGate({ Screen, children }: TvPlayerGateProps) {
  const tvPlayer = useProvider(tvPlayerProvider);
  const session = useSyncExternalStore(tvPlayer.listen, () => tvPlayer.session);
  const isPlaying = session !== undefined;
  return (
    <div className={styles.gate} data-playing={isPlaying}>
      <div className={styles.app} inert={isPlaying}>
        {children}
      </div>
      {session && (
        <div className={styles.screen}>
          <Screen key={session.id} session={session} lastClosing={tvPlayer.lastClosing} />
        </div>
      )}
    </div>
  );
}
