/*
 * Shows the progress of a film and turns presses on the bar into seeks. PlayerSeekBar draws the
 * fractions and acts on what useSeekPress reports, which sorts pointer events into taps and drags.
 * A drag only moves the shown place until the finger lifts; the player is sent to the new position
 * once, at the end. Places travel as fractions from 0 to 1 and become a position in seekTargetFor.
 */
import { type PointerEvent, useEffect, useRef, useState } from 'react';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { FocusOutline } from '../../../orvy_design/focus/focus_outline.tsx';
import { playHaptic } from '../../../platform/haptics/play_haptic.ts';
import { useMedia } from '../../../platform/media/use_media.ts';
import type { LayerProps } from '../../scaffold/layer_props.ts';
import { usePosition } from '../../scaffold/use_position.ts';
import { seekBarFractions } from '../seek_bar_fractions.ts';
import { seekByArrows } from '../seek_by_arrows.ts';
import styles from './player_seek_bar.module.css';

/** By then a finger that rests means the place below it, and not the beginning of a drag. */
const TAP_AFTER_MS = 100;
/**
 * Smaller moves count as the tremble of a resting finger: from x = 100, a move to 103 is ignored
 * and one to 104 begins a drag.
 */
const DRAG_FROM_PX = 4;

/** Shows where the film stands, and takes it where the viewer taps or drags to. */
export function PlayerSeekBar({ player, inputs }: LayerProps) {
  const position = usePosition(player, (place) => place);
  const duration = useMedia(player.engine, 'duration');
  const buffered = useMedia(player.engine, 'buffered');
  // Holds a fraction only during a drag; a seek or a cancelled press clears it.
  const [dragValue, setDragValue] = useState<number>();
  const press = useSeekPress({
    onMove(fraction) {
      player.controls.revealControls();
      setDragValue(fraction);
    },
    onSeek(fraction) {
      player.transport.seekRecordingRewind(seekTargetFor(duration, fraction));
      playHaptic('selectionClick');
      player.controls.revealControls();
      setDragValue(undefined);
    },
    onCancel: () => setDragValue(undefined),
  });
  const bar = seekBarFractions({ position, duration, buffered, dragValue });
  return (
    <FocusOutline cornerRadius={14}>
      <div
        // Without a length no place on the bar means anything.
        {...(duration > 0 && press)}
        role="slider"
        aria-label={lookupOrvyL10n(inputs.interfaceLanguage).playerControls.position}
        aria-valuemax={100}
        aria-valuenow={Math.round(bar.played * 100)}
        tabIndex={0}
        onKeyDown={(event) => seekByArrows(player, event)}
        className={styles.box}
        data-testid="player:inapp-scrubber"
      >
        <div className={styles.track} />
        <div className={styles.buffered} style={{ width: `${bar.buffered * 100}%` }} />
        <div className={styles.played} style={{ width: `${bar.played * 100}%` }} />
        <div
          className={styles.thumbPlace}
          style={{ right: bar.thumbSize, translate: `${bar.played * 100}%` }}
        >
          <div className={styles.thumb} style={{ width: bar.thumbSize, height: bar.thumbSize }} />
        </div>
      </div>
    </FocusOutline>
  );
}

/**
 * Clamped, because a captured pointer also reports places outside the bar: at a width of 400, x =
 * 100 gives 0.25, -20 gives 0 and 500 gives 1. A bar without width gives 0 instead of a division
 * by zero.
 */
export function seekFractionAt(x: number, width: number): number {
  return width <= 0 ? 0 : Math.min(1, Math.max(0, x / width));
}

/**
 * A quarter of a film of 5400 gives 1350; without a length the target is 0.
 */
export function seekTargetFor(duration: number, fraction: number): number {
  return duration <= 0 ? 0 : duration * Math.min(1, Math.max(0, fraction));
}

interface SeekPressActions {
  readonly onMove: (fraction: number) => void;
  readonly onSeek: (fraction: number) => void;
  readonly onCancel: () => void;
}

interface SeekPress {
  readonly startX: number;
  fraction: number;
  /**
   * Stays true until the press ends, so a drag may come back to its start and still be followed.
   */
  isDrag: boolean;
  /** A tap seeks once. */
  hasSought: boolean;
}

/** Tells a tap from a drag: a tap seeks once the finger rests, a drag when it ends. */
function useSeekPress({ onMove, onSeek, onCancel }: SeekPressActions) {
  // Kept in refs because the timer holds the seek of an earlier render, and that one must still
  // see the current press.
  const press = useRef<SeekPress>(undefined);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // A timer that outlived the bar would still seek.
  useEffect(() => () => clearTimeout(timer.current), []);

  // Reached from the timer and from the release. A press of 300 ms seeks at 100 ms and finds
  // hasSought set when it ends; one of 60 ms seeks on release, and its timer is cleared.
  const seek = (): void => {
    clearTimeout(timer.current);
    const current = press.current;
    if (!current || current.hasSought) return;
    current.hasSought = true;
    onSeek(current.fraction);
  };
  return {
    onPointerDown(event: PointerEvent<HTMLElement>) {
      if (!event.isPrimary || event.button !== 0) return;
      // Keeps moves and the release coming to the bar when the finger leaves it.
      event.currentTarget.setPointerCapture(event.pointerId);
      const fraction = fractionOf(event);
      press.current = { startX: event.clientX, fraction, isDrag: false, hasSought: false };
      timer.current = setTimeout(seek, TAP_AFTER_MS);
    },
    onPointerMove(event: PointerEvent<HTMLElement>) {
      const current = press.current;
      if (!current) return;
      if (!current.isDrag && Math.abs(event.clientX - current.startX) < DRAG_FROM_PX) return;
      // A finger that rested first has already sought as a tap. Clearing hasSought lets the drag
      // that follows seek again at its end.
      clearTimeout(timer.current);
      current.isDrag = true;
      current.hasSought = false;
      current.fraction = fractionOf(event);
      onMove(current.fraction);
    },
    onPointerUp() {
      seek();
      // Cleared after seek, which still reads it. Moves of a mouse that merely hovers then find no
      // press.
      press.current = undefined;
    },
    onPointerCancel() {
      clearTimeout(timer.current);
      press.current = undefined;
      onCancel();
    },
  };
}

function fractionOf({ currentTarget, clientX }: PointerEvent<HTMLElement>): number {
  const { left, width } = currentTarget.getBoundingClientRect();
  return seekFractionAt(clientX - left, width);
}
