import { useCallback, useSyncExternalStore } from 'react';
import type { MediaEngine } from './media_engine.ts';
import type { MediaState } from './media_state.ts';

/** A part of the engine's state; the view redraws when it changes. */
export function useMedia<Name extends keyof MediaState>(
  engine: MediaEngine,
  name: Name,
): MediaState[Name] {
  const subscribe = useCallback(
    (redraw: () => void) => engine.listen(name, redraw),
    [engine, name],
  );
  return useSyncExternalStore(subscribe, () => engine.state[name]);
}
