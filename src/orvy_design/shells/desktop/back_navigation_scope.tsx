import { type ReactNode, useEffect, useRef } from 'react';
import { useAfterNextFrame } from '../../../platform/frames/use_after_next_frame.ts';
import { isOutOfReach } from '../../../platform/navigator/out_of_reach.ts';
import styles from './back_navigation_scope.module.css';

/** Of a mouse. */
export const BACK_BUTTON = 3;

interface BackNavigationScopeProps {
  readonly onBack: () => void;
  readonly children: ReactNode;
}

/** A page that Escape, Alt with the left arrow and the mouse's back button leave. */
export function BackNavigationScope({ onBack, children }: BackNavigationScopeProps) {
  const scope = useRef<HTMLDivElement>(null);
  const later = useAfterNextFrame();
  const latest = useRef(onBack);
  useEffect(() => {
    latest.current = onBack;
  });
  useEffect(() => later(() => takeFreeFocus(scope.current!)), [later]);

  useEffect(() => {
    const listeners = new AbortController();
    const { signal } = listeners;
    const goBack = (event: Event) => {
      // An inner scope may have taken it, and a covered page takes nothing.
      if (event.defaultPrevented || isOutOfReach(scope.current!)) return;
      event.preventDefault();
      latest.current();
    };
    const takeKey = (event: KeyboardEvent) => {
      if (!event.isComposing && isBackKey(event) && isReachedByKeys(scope.current!)) goBack(event);
    };
    const takeButton = (event: MouseEvent) => {
      if (event.button === BACK_BUTTON) goBack(event);
    };
    window.addEventListener('keydown', takeKey, { signal });
    window.addEventListener('mousedown', takeButton, { signal });
    return () => listeners.abort();
  }, []);
  return (
    <div ref={scope} tabIndex={-1} className={styles.scope}>
      {children}
    </div>
  );
}

function isBackKey({ key, altKey, ctrlKey, metaKey, shiftKey }: KeyboardEvent): boolean {
  if (ctrlKey || metaKey || shiftKey) return false;
  return altKey ? key === 'ArrowLeft' : key === 'Escape';
}

/** Whether the focus is inside, or on nothing that could want the key itself. */
function isReachedByKeys(scope: Element): boolean {
  const focused = document.activeElement;
  return !focused || scope.contains(focused) || focused.contains(scope);
}

/** Takes the focus from nobody who uses it. */
function takeFreeFocus(scope: HTMLElement): void {
  const focused = document.activeElement;
  if (!focused || focused.contains(scope)) scope.focus({ preventScroll: true });
}
