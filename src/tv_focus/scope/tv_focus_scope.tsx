/*
 * Sets up what the focus needs for the whole app and, on TV, connects the window's keys to it. A
 * registry and a history are made once per mode and shared through the context with the elements
 * below, while one effect gives the same two to the key listeners and to the policy for moves.
 * When the mode changes or the scope goes, that effect takes everything down again.
 */
import { useEffect, useLayoutEffect, useMemo, useRef } from 'react';
import type { ReactNode } from 'react';
import { ignoreHeldPresses } from '../keys/ignore_held_presses.ts';
import { FocusHistory } from '../regions/focus_history.ts';
import { FocusRegionRegistry } from '../regions/focus_region_registry.ts';
import { RegionFocusTraversalPolicy } from '../regions/region_focus_traversal_policy.ts';
import type { TvFocusScopeData } from '../regions/tv_focus_scope_data.ts';
import { beginMove, governMoves } from './move_focus.ts';
import { RemoteControl } from './remote_control.ts';
import { restoreLostFocus } from './restore_lost_focus.ts';
import { noTvFocus, TvFocusScopeContext } from './use_tv_focus_scope_data.ts';

interface TvFocusScopeProps {
  readonly isTv: boolean;
  /** Runs on the back keys; without it they are left to others. */
  readonly onBack?: () => void;
  readonly children: ReactNode;
}

/** Stands around the whole app: on TV the remote control moves the focus, elsewhere the browser does. */
export function TvFocusScope({ isTv, onBack, children }: TvFocusScopeProps) {
  // A new registry on each redraw would lose the elements registered so far and set up all
  // listeners again.
  const data = useMemo(
    () => (isTv ? { registry: new FocusRegionRegistry(), history: new FocusHistory() } : noTvFocus),
    [isTv],
  );
  useRemoteControl(data, onBack);
  return <TvFocusScopeContext value={data}>{children}</TvFocusScopeContext>;
}

function useRemoteControl(data: TvFocusScopeData, onBack: (() => void) | undefined): void {
  // Lets the back key find the handler of the latest render without running the effect below again
  // for each new function.
  const latestOnBack = useRef(onBack);
  useLayoutEffect(() => {
    latestOnBack.current = onBack;
  });

  useEffect(() => {
    const { registry, history } = data;
    if (!registry) return ignoreHeldPresses();
    const listeners = new AbortController();
    const { signal } = listeners;
    let dropRestore = () => {};
    const restore = () => {
      // Drops the restore still waiting for its frame, so that at most one is pending.
      dropRestore();
      dropRestore = restoreLostFocus(history);
    };
    const remote = new RemoteControl({
      back: () => latestOnBack.current,
      restoreLostFocus: restore,
    });
    const press = ({ repeat }: KeyboardEvent) => {
      if (!repeat) beginMove();
    };
    // Capturing comes before the handlers of elements, so the holder is noted before any of them
    // can move the focus. Repeats are left out, as a held arrow belongs to where it was first
    // pressed.
    window.addEventListener('keydown', press, { signal, capture: true });
    // On the window: without a focus, keys go to the page itself.
    window.addEventListener('keydown', remote.keyDown, { signal });
    window.addEventListener('keyup', remote.keyUp, { signal });
    const resume = () => {
      if (document.visibilityState === 'hidden') return;
      remote.forgetKeys();
      restore();
    };
    document.addEventListener('visibilitychange', resume, { signal });
    // The search for a policy goes outwards from the focused element, so this one on the root
    // decides only where no element further in has its own.
    const stopGoverning = governMoves(
      document.documentElement,
      new RegionFocusTraversalPolicy(registry, history),
    );
    return () => {
      listeners.abort();
      dropRestore();
      stopGoverning();
    };
  }, [data]);
}
