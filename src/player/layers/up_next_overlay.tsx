/*
 * Draws the up-next card in one of three modes: a countdown, a plain offer, or the question
 * whether anybody still watches. The mode picks the heading, the button texts and whether a note
 * or a progress bar is shown. Both kinds of button take the same props, so a television only swaps
 * the component. The card runs no timer of its own: the seconds come in as props, and presses go
 * out through callbacks.
 */
import { useLayoutEffect, useRef } from 'react';
import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { NetworkArtwork } from '../../orvy_design/artwork/network_artwork.tsx';
import { FilledButton, TextButton } from '../../orvy_design/controls/button.tsx';
import { ProgressCircle } from '../../orvy_design/progress/progress_circle.tsx';
import { SlimProgressBar } from '../../orvy_design/progress/slim_progress_bar.tsx';
import { radii } from '../../orvy_design/theme/app_theme.ts';
import { TvFocusable } from '../../tv_focus/tv_focusable.tsx';
import type { UpNextState } from '../scaffold/episodes/up_next.ts';
import type { UpNextCardInfo } from '../scaffold/episodes/up_next_card_info.ts';
import styles from './up_next_overlay.module.css';

/**
 * Names of texts, not the texts themselves. They are kept as literal types, so the compiler checks
 * that each one exists among the labels. A new mode needs a row here.
 */
const LABELS = {
  countdown: { primary: 'playNow', secondary: 'cancel' },
  manual: { primary: 'nextEpisode', secondary: 'hide' },
  stillWatching: { primary: 'continue', secondary: 'stop' },
} as const;

/**
 * Mode, seconds and total come from the state it extends, which is why the layer can spread its
 * card straight into the props.
 */
interface UpNextOverlayProps extends UpNextState {
  readonly info: UpNextCardInfo;
  readonly texts: OrvyL10n;
  readonly isTv: boolean;
  /** The next episode is on its way. */
  readonly isBusy: boolean;
  readonly onPrimary: () => void;
  readonly onSecondary: () => void;
}

/** Announces the next episode, or asks whether anybody still wants it. */
export function UpNextOverlay(props: UpNextOverlayProps) {
  const { mode, secondsLeft, totalMs, info, isTv, isBusy, onPrimary, onSecondary } = props;
  const { playerControls: texts, common } = props.texts;
  // "Cancel" lives among the common texts; it is merged in so that one lookup serves all modes.
  const labels = { ...texts, cancel: common.cancel };
  // The part of the countdown that has passed: with 10000 ms in all and 4 seconds left, 1 - 4000 /
  // 10000 = 0.6. A total below one second, 0 included, gives 0 and so never divides by zero.
  const share = totalMs < 1000 ? 0 : 1 - (secondsLeft * 1000) / totalMs;
  const Button = isTv ? TvButton : PlainButton;
  return (
    <section className={styles.card} data-testid="player:up-next">
      <div className={styles.episode}>
        {info.imageUrl && (
          <div className={styles.image} data-testid="player:up-next-image">
            <NetworkArtwork url={info.imageUrl} errorView={<div className={styles.noImage} />} />
          </div>
        )}
        <div role="status" className={styles.texts}>
          <h2 className={styles.heading}>
            {mode === 'stillWatching' ? texts.stillWatching : texts.upNext}
          </h2>
          <p className={styles.title}>{episodeLine(info) || texts.nextEpisode}</p>
        </div>
      </div>
      {mode === 'stillWatching' && (
        <p role="status" className={styles.note}>
          {texts.stillWatchingNote}
        </p>
      )}
      {mode === 'countdown' && (
        <div className={styles.countdown}>
          <p>{texts.autoplayIn(secondsLeft)}</p>
          <SlimProgressBar value={share} />
        </div>
      )}
      <div className={styles.buttons}>
        <Button
          isPrimary
          isBusy={isBusy}
          testId="player:up-next-primary"
          label={labels[LABELS[mode].primary]}
          onPressed={onPrimary}
        />
        <Button
          isBusy={isBusy}
          testId="player:up-next-secondary"
          label={labels[LABELS[mode].secondary]}
          onPressed={onSecondary}
        />
      </div>
    </section>
  );
}

/**
 * The label "S1 E2" with the title " Pilot " becomes "S1 E2 · Pilot"; a blank title leaves the
 * label alone. With neither, the result is empty and the card falls back to its general text.
 */
function episodeLine({ label, title }: UpNextCardInfo): string | undefined {
  if (!label) return title;
  return title?.trim() ? `${label} · ${title.trim()}` : label;
}

interface CardButtonProps {
  readonly label: string;
  readonly testId: string;
  readonly onPressed: () => void;
  readonly isPrimary?: boolean;
  /**
   * Given to both buttons: it blocks either press, but only the primary one shows it.
   */
  readonly isBusy: boolean;
}

/**
 * While busy there is no handler at all, so a second press cannot ask for the episode again.
 */
function PlainButton({ label, testId, onPressed, isPrimary, isBusy }: CardButtonProps) {
  const Button = isPrimary ? FilledButton : TextButton;
  return (
    <Button
      data-testid={testId}
      isBusy={isPrimary && isBusy}
      onPressed={isBusy ? undefined : onPressed}
    >
      <UpNextLabel text={label} />
    </Button>
  );
}

/**
 * The default of false matters here: React writes it out as data-primary="false", where undefined
 * would leave the attribute off. The remote's focus is to start on the primary button.
 */
function TvButton({ label, testId, onPressed, isPrimary = false, isBusy }: CardButtonProps) {
  return (
    <TvFocusable
      region="tv-player-controls"
      label={testId}
      borderRadius={radii.pill}
      autofocus={isPrimary}
      onSelect={isBusy ? undefined : onPressed}
    >
      <span className={styles.tvButton} data-primary={isPrimary} data-testid={testId}>
        {isPrimary && isBusy ? (
          <ProgressCircle size={18} color="#fff" />
        ) : (
          <UpNextLabel text={label} />
        )}
      </span>
    </TvFocusable>
  );
}

/** One line, which rather gets smaller than longer. */
function UpNextLabel({ text }: { text: string }) {
  const label = useRef<HTMLSpanElement>(null);
  // Without a dependency list it measures after each render, before the browser paints. Scaling
  // does not change the measured widths, so an earlier result cannot distort the next: 90 pixels
  // for a text of 120 gives 0.75, and a text that fits stays at 1.
  useLayoutEffect(() => {
    const { current } = label;
    if (current) current.style.scale = `${Math.min(1, current.clientWidth / current.scrollWidth)}`;
  });
  return (
    <span ref={label} className={styles.label}>
      {text}
    </span>
  );
}
