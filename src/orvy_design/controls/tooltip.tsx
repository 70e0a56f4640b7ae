/*
 * Wraps an element and shows a text beside it after a mouse rest or a long press. One timer and
 * one anchor element carry the state: the popup is visible while the anchor is set and the text
 * isn't empty.
 */
import { flip, FloatingPortal, offset, shift, useFloating } from '@floating-ui/react';
import { useEffect, useRef, useState, type PointerEvent, type ReactNode } from 'react';
import styles from './tooltip.module.css';

const USUAL_DELAY_MS = 450;
const LONG_PRESS_MS = 500;
const STAYS_AFTER_PRESS_MS = 1500;

interface TooltipProps {
  /** None without a text. */
  readonly text: string;
  /** How long the mouse must rest on the element. */
  readonly delayMs?: number;
  /** One element; the tooltip adds nothing to its layout. */
  readonly children: ReactNode;
}

/** Explains an element to whoever rests the mouse on it or presses it for long. */
export function Tooltip({ text, delayMs = USUAL_DELAY_MS, children }: TooltipProps) {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const [anchor, setAnchor] = useState<Element | null>(null);
  // Without this a pending timer would still fire after unmounting.
  useEffect(() => () => clearTimeout(timer.current), []);

  // Replaces whatever was pending, so at most one change waits; a null element hides the popup
  // later.
  const setAfter = (waitMs: number, element: Element | null) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setAnchor(element), waitMs);
  };
  const hide = () => {
    clearTimeout(timer.current);
    setAnchor(null);
  };
  const isMouse = (event: PointerEvent) => event.pointerType === 'mouse';
  return (
    <div
      className={styles.anchor}
      onPointerEnter={(event) => {
        if (isMouse(event)) setAfter(delayMs, event.currentTarget.firstElementChild);
      }}
      onPointerLeave={(event) => {
        if (isMouse(event)) hide();
      }}
      onPointerDown={(event) => {
        if (isMouse(event)) hide();
        else setAfter(LONG_PRESS_MS, event.currentTarget.firstElementChild);
      }}
      onPointerUp={(event) => {
        // A touch released after 300 ms cancels the pending popup. One released after 700 ms has
        // shown it at 500, and it stays until 2200.
        if (isMouse(event)) return;
        if (anchor) setAfter(STAYS_AFTER_PRESS_MS, null);
        else hide();
      }}
      onPointerCancel={hide}
    >
      {children}
      {anchor && text !== '' && <Popup anchor={anchor} text={text} />}
    </div>
  );
}

function Popup({ anchor, text }: { anchor: Element; text: string }) {
  // Sits 8 pixels below the anchor, flips above it when there is no room, and shifts to keep 8
  // pixels from the edge.
  const { refs, floatingStyles } = useFloating({
    placement: 'bottom',
    elements: { reference: anchor },
    middleware: [offset(8), flip(), shift({ padding: 8 })],
  });
  return (
    <FloatingPortal>
      <div ref={refs.setFloating} role="tooltip" className={styles.tooltip} style={floatingStyles}>
        {text}
      </div>
    </FloatingPortal>
  );
}
