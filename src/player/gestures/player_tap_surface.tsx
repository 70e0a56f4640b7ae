import { type MouseEvent, type PointerEvent, type ReactNode, useEffect, useRef } from 'react';
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { playHaptic } from '../../platform/haptics/play_haptic.ts';
import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';
import { usePlayerView } from '../scaffold/use_player_view.ts';
import { headlineTexts } from '../title/headline_texts.ts';
import { Drag } from './drag.ts';
import styles from './gestures.module.css';

export const PlayerTapZone = enumeration('PlayerTapZone', ['left', 'center', 'right']);
export type PlayerTapZone = ValueOf<typeof PlayerTapZone>;

const DOUBLE_TAP_MS = 300;
const TAP_SLOP_PX = 12;
const SIDE_SHARE = 0.3;
const SWIPE_SPEED = 300;
const SKIP_SECONDS = { left: -10, center: undefined, right: 10 } as const;

interface PlayerTapSurfaceProps {
  readonly player: PlayerScaffoldState;
  readonly children?: ReactNode;
}

/** The picture as something to touch: taps show the controls or skip, swipes change the channel. */
export function PlayerTapSurface({ player, children }: PlayerTapSurfaceProps) {
  const request = usePlayerView(player, 'request');
  const { isLive } = request;
  const { title, episodeTag, episodeTitle } = headlineTexts(request);
  const drag = useRef<Drag>(undefined);
  const toggle = (): void => player.controls.toggleControlsByTap();
  const skip = (seconds: number): void => {
    player.transport.skipWithHint(seconds);
    playHaptic('lightImpact');
  };
  const sideTap = useDoubleTap();

  const tap = (event: MouseEvent<HTMLElement>): void => {
    if (isFromScreenReader(event.nativeEvent)) {
      player.controls.revealControlsUntilPress();
      return;
    }
    // A mouse also clicks at the end of a swipe.
    if (drag.current && lengthOf(drag.current) > TAP_SLOP_PX) return;
    const zone = zoneAt(event);
    const seconds = isLive ? undefined : SKIP_SECONDS[zone];
    if (seconds === undefined) {
      toggle();
      return;
    }
    // It means what the controls are now, not when it turns out to be a single one.
    const onSingle = player.controls.areHeld ? undefined : toggle;
    player.controls.scheduleControlsAutoHide();
    sideTap(zone, () => skip(seconds), onSingle);
  };
  const zap = (event: PointerEvent): void => {
    if (!isLive || !drag.current || !isVertical(drag.current)) return;
    const speed = drag.current.verticalSpeed(event.timeStamp);
    if (Math.abs(speed) < SWIPE_SPEED) return;
    void player.channels.zapAdjacentChannel(speed < 0 ? 1 : -1);
  };
  return (
    <div
      role="button"
      aria-label={[title, episodeTag, episodeTitle].filter(Boolean).join(' · ')}
      className={styles.surface}
      data-testid="player:layer:tap-surface"
      onClick={tap}
      onPointerDown={(event) => {
        // Two fingers mean something else, and so do the other buttons of a mouse.
        const isSwipe = event.isPrimary && event.button === 0;
        drag.current = isSwipe ? new Drag(event) : undefined;
      }}
      onPointerMove={(event) => {
        // What is pressed elsewhere later doesn't go on with it.
        if (event.buttons === 0) drag.current = undefined;
        drag.current?.move(event);
      }}
      onPointerUp={zap}
    >
      {children}
    </div>
  );
}

/** Waits a moment after a tap, since a second one in the same zone means something else. */
function useDoubleTap() {
  const first = useRef<{ readonly zone: PlayerTapZone; readonly timer: number }>(undefined);
  useEffect(() => () => clearTimeout(first.current?.timer), []);
  return (zone: PlayerTapZone, onDouble: () => void, onSingle?: () => void): void => {
    if (first.current?.zone === zone) {
      clearTimeout(first.current.timer);
      first.current = undefined;
      onDouble();
      return;
    }
    const timer = window.setTimeout(() => {
      first.current = undefined;
      onSingle?.();
    }, DOUBLE_TAP_MS);
    first.current = { zone, timer };
  };
}

/** Its presses look like those of a mouse, but no device has sent them. */
function isFromScreenReader(event: UIEvent): boolean {
  return 'sourceCapabilities' in event && event.sourceCapabilities === null;
}

function zoneAt({ currentTarget, clientX }: MouseEvent<HTMLElement>): PlayerTapZone {
  const { left, width } = currentTarget.getBoundingClientRect();
  const share = (clientX - left) / width;
  if (share < SIDE_SHARE) return 'left';
  return share > 1 - SIDE_SHARE ? 'right' : 'center';
}

function lengthOf({ distance: { x, y } }: Drag): number {
  return Math.hypot(x, y);
}

function isVertical({ distance: { x, y } }: Drag): boolean {
  return Math.abs(y) > Math.max(Math.abs(x), TAP_SLOP_PX);
}
