import { type PointerEvent, useRef } from 'react';
import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';
import { Drag } from './drag.ts';
import styles from './gestures.module.css';

const LEAST_PX = 24;

/** A finger that comes in over the left edge of a channel brings the list of channels. */
export function EdgeSwipe({ player }: { player: PlayerScaffoldState }) {
  const drag = useRef<Drag>(undefined);
  const end = (): void => {
    drag.current = undefined;
  };
  return (
    <div
      className={styles.edge}
      data-testid="player:layer:edge-swipe"
      onPointerDown={(event: PointerEvent<HTMLElement>) => {
        event.currentTarget.setPointerCapture(event.pointerId);
        drag.current = new Drag(event);
      }}
      onPointerMove={(event) => {
        drag.current?.move(event);
        if (!drag.current || !isEdgeSwipe(drag.current.distance)) return;
        end();
        void player.channels.openLivePicker();
      }}
      onPointerUp={(event) => {
        // What brought the list changes no channel, wherever the thumb went then.
        if (!drag.current) event.stopPropagation();
        end();
      }}
      onPointerCancel={end}
    />
  );
}

/** Inwards, and more sideways than up or down. */
export function isEdgeSwipe({ x, y }: Drag['distance']): boolean {
  return x >= LEAST_PX && x > Math.abs(y);
}
