import { useSyncExternalStore } from 'react';
import type { HostConnection } from './connect_host.ts';
import styles from './connection_notice.module.css';

const TEXTS = {
  en: {
    lost: 'Connection lost',
    lostDetail: 'Orvy can’t reach its own service on this device. It comes back by itself.',
    takenOver: 'Orvy is open in another window',
    takenOverDetail: 'Only one window can use it at a time.',
    takeBack: 'Use it here',
  },
  fr: {
    lost: 'Connexion perdue',
    lostDetail:
      'Orvy n’arrive plus à joindre son propre service sur cet appareil. Tout reprendra automatiquement.',
    takenOver: 'Orvy est ouvert dans une autre fenêtre',
    takenOverDetail: 'Une seule fenêtre peut l’utiliser à la fois.',
    takeBack: 'Utiliser ici',
  },
};

export interface ConnectionNoticeProps {
  readonly connection: Pick<HostConnection, 'state' | 'listen'>;
  readonly language: keyof typeof TEXTS;
  /** Starts the page afresh, since the other window may have changed all it remembers. */
  readonly onUseHere?: () => void;
}

/** Lies over everything while the app can't reach its host; otherwise there is nothing to see. */
export function ConnectionNotice({
  connection,
  language,
  onUseHere = () => location.reload(),
}: ConnectionNoticeProps) {
  const state = useSyncExternalStore(
    (changed) => connection.listen(changed),
    () => connection.state,
  );
  if (state === 'connected') return null;
  const texts = TEXTS[language];
  const takenOver = state === 'takenOver';
  return (
    <div className={takenOver ? styles.cover : `${styles.cover} ${styles.patient}`}>
      <section role="alertdialog" aria-labelledby="connection-notice" className={styles.card}>
        {!takenOver && <span className={styles.pulse} aria-hidden="true" />}
        <h1 id="connection-notice">{takenOver ? texts.takenOver : texts.lost}</h1>
        <p>{takenOver ? texts.takenOverDetail : texts.lostDetail}</p>
        {takenOver && (
          <button type="button" autoFocus onClick={onUseHere}>
            {texts.takeBack}
          </button>
        )}
      </section>
    </div>
  );
}
