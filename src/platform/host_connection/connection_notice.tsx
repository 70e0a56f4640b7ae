/*
 * Renders the app and, while the connection is lost or taken over, a dialog over it.
 * `useLastingState` turns the connection's changes into the state to show, and two layout effects
 * move the focus when that state changes. The children stay mounted beneath the cover, so they
 * keep their own state, but they are inert until the connection is back.
 */
import {
  type KeyboardEvent,
  type ReactNode,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import type { HostConnection } from './connect_host.ts';
import styles from './connection_notice.module.css';

/** Most breaks are over before anybody could read about them. */
const PATIENCE_MS = 700;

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
  readonly children: ReactNode;
}

/** Lies over the whole app while it can't reach its host; otherwise there is nothing to see. */
export function ConnectionNotice({
  connection,
  language,
  onUseHere = () => location.reload(),
  children,
}: ConnectionNoticeProps) {
  const state = useLastingState(connection);
  const content = useRef<HTMLDivElement>(null);
  const cover = useRef<HTMLDivElement>(null);
  const button = useRef<HTMLButtonElement>(null);
  const isCovered = state !== 'connected';
  const focused = useRef<Element>(null);
  // The focused element is noted before `inert` is set, since that takes the focus away. On the
  // way back `inert` is lifted first, because nothing inside an inert element can be focused.
  useLayoutEffect(() => {
    const before = focused.current;
    focused.current = isCovered ? document.activeElement : null;
    content.current!.inert = isCovered;
    // React hears nothing while it cleans an effect up: what gets the focus back there stays dark.
    if (!isCovered && before instanceof HTMLElement) before.focus({ preventScroll: true });
  }, [isCovered]);
  const takenOver = state === 'takenOver';
  // Must stay below the effect above: run earlier, it would make the cover itself the remembered
  // element. Going from lost to taken over reruns only this one, which moves the focus to the
  // button and leaves the remembered element alone.
  useLayoutEffect(() => {
    if (isCovered) (takenOver ? button : cover).current?.focus();
  }, [isCovered, takenOver]);
  const texts = TEXTS[language];
  return (
    <>
      <div ref={content} className={styles.content}>
        {children}
      </div>
      {isCovered && (
        <div ref={cover} className={styles.cover} tabIndex={-1} onKeyDown={keepKey}>
          <section
            role="alertdialog"
            aria-labelledby="connection-notice"
            aria-describedby="connection-detail"
            className={styles.card}
          >
            {!takenOver && <span className={styles.pulse} aria-hidden="true" />}
            <h1 id="connection-notice">{takenOver ? texts.takenOver : texts.lost}</h1>
            <p id="connection-detail">{takenOver ? texts.takenOverDetail : texts.lostDetail}</p>
            {takenOver && (
              <button ref={button} type="button" onClick={onUseHere}>
                {texts.takeBack}
              </button>
            )}
          </section>
        </div>
      )}
    </>
  );
}

function useLastingState(connection: ConnectionNoticeProps['connection']): HostConnection['state'] {
  const [state, setState] = useState(connection.state);
  // A loss waits 700 ms, and any later call cancels the wait: lost at 0 and connected at 300 shows
  // nothing. Other states show at once, as does a loss that is already there at the first render.
  useEffect(() => {
    let timer: number | undefined;
    const follow = () => {
      clearTimeout(timer);
      const isBreak = connection.state === 'lost';
      if (isBreak) timer = window.setTimeout(() => setState('lost'), PATIENCE_MS);
      else setState(connection.state);
    };
    // Catches a change that came between the render and this effect.
    follow();
    const stopListening = connection.listen(follow);
    return () => {
      clearTimeout(timer);
      stopListening();
    };
  }, [connection]);
  return state;
}

/**
 * Keys pressed in the cover bubble up to here and no further, so shortcuts on the window don't
 * hear them. A held Enter would otherwise press the button as soon as it gets the focus.
 */
function keepKey(event: KeyboardEvent): void {
  event.stopPropagation();
  // One that was held down before meant something else.
  if (event.repeat) event.preventDefault();
}
