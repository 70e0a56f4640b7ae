/*
 * Lets an element act as a title bar. A press stores where the window was gripped, moves place the
 * window by that grip, and a release or cancel forgets it, so moves without a press do nothing.
 */
import { type PointerEvent, useRef } from 'react';
import { hostProvider } from '../../../core/environment/host_provider.ts';
import type { HostWindow } from '../../../platform/host/window.ts';
import { useProviders } from '../../../platform/providers/react.tsx';

/** Handlers for what is pulled to move the window, and pressed twice to maximize or restore it. */
export function useWindowDrag() {
  const providers = useProviders();
  const grip = useRef<{ readonly x: number; readonly y: number }>(undefined);
  const letGo = () => {
    grip.current = undefined;
  };
  return {
    onPointerDown(event: PointerEvent) {
      if (event.button !== 0 || event.pointerType !== 'mouse') return;
      // The pointer's distance from the window's corner: pressed at 500 with the window at 300
      // gives 200, and a pointer at 540 then puts the window at 340.
      grip.current = { x: event.screenX - screenX, y: event.screenY - screenY };
      // Keeps the moves coming when the pointer gets ahead of the window.
      event.currentTarget.setPointerCapture(event.pointerId);
    },
    onPointerMove(event: PointerEvent) {
      if (!grip.current) return;
      moveTo(event.screenX - grip.current.x, event.screenY - grip.current.y);
    },
    onPointerUp: letGo,
    onPointerCancel: letGo,
    onDoubleClick() {
      toggleMaximized(providers.read(hostProvider).window).catch(() => {}); // The window may be gone.
    },
  };
}

async function toggleMaximized(window: HostWindow): Promise<void> {
  if (await window.isMaximized()) await window.restore();
  else await window.maximize();
}
