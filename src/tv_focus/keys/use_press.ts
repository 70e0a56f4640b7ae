import { useEffect, useState } from 'react';
import type { KeyboardEvent, MouseEvent, PointerEvent } from 'react';
import { Press } from './press.ts';
import { remoteKeyOf } from './remote_key.ts';

export interface PressActions {
  readonly onSelect?: () => void;
  readonly onLongPress?: () => void;
}

/** The handlers that make an element answer to OK, taps and long presses, for which a mouse has its right button. */
export function usePress({ onSelect, onLongPress }: PressActions) {
  const [press] = useState(() => new Press());
  useEffect(() => () => press.cancel(), [press]);

  return {
    onKeyDown(event: KeyboardEvent) {
      // Without a long press only the first key down counts; the rest is left to those around.
      if (!isOk(event) || (event.repeat && !onLongPress)) return;
      take(event);
      if (event.repeat) return;
      if (onLongPress) press.begin(onLongPress);
      else onSelect?.();
    },
    onKeyUp(event: KeyboardEvent) {
      if (!isOk(event) || !onLongPress) return;
      take(event);
      if (press.end()) onSelect?.();
    },
    onPointerDown(event: PointerEvent) {
      if (!onLongPress || !event.isPrimary || event.button !== 0) return;
      press.begin(() => {
        if (event.pointerType === 'touch') ignoreRelease();
        onLongPress();
      });
    },
    onPointerUp: () => press.release(),
    onPointerLeave(event: PointerEvent) {
      // A finger leaves whenever it is lifted, before its click.
      if (event.pointerType === 'mouse') press.cancel();
    },
    onPointerCancel: () => press.cancel(),
    onClick(event: MouseEvent) {
      event.stopPropagation();
      // Clicks of assistive tools come without a pointer.
      const isTap = !onLongPress || event.detail === 0 || press.end();
      if (isTap) onSelect?.();
    },
    onContextMenu(event: MouseEvent) {
      if (!onLongPress || event.defaultPrevented) return;
      event.preventDefault();
      // A finger that stays down sends this as well, and has its long press already.
      if (isByFinger(event.nativeEvent)) return;
      press.cancel();
      onLongPress();
    },
    /** The release will be somebody else's. */
    onBlur: () => press.cancel(),
  };
}

function isByFinger(event: Event): boolean {
  return event instanceof window.PointerEvent && event.pointerType === 'touch';
}

/** Not one that a field or button inside is to have. */
function isOk(event: KeyboardEvent): boolean {
  return event.target === event.currentTarget && remoteKeyOf(event) === 'select';
}

function take(event: KeyboardEvent): void {
  event.preventDefault();
  event.stopPropagation();
}

/** The finger is still down: its click would hit, and close, what the long press opened below it. */
function ignoreRelease(): void {
  const listeners = new AbortController();
  const options = { signal: listeners.signal, capture: true, passive: false };
  const end = (event: Event) => {
    listeners.abort();
    if (event.cancelable) event.preventDefault();
  };
  document.addEventListener('touchend', end, options);
  document.addEventListener('touchcancel', end, options);
}
