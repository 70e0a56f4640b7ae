/*
 * Turns presses from usePress into taps and long presses, with optional haptics just before the
 * caller's action. When focusable, the surface also becomes a button for keyboard and screen
 * readers and tracks whether its focus should be visible. That flag goes either to a child
 * function or to a highlight frame.
 */
import { useState, type FocusEvent, type ReactNode } from 'react';
import { playHaptic } from '../../platform/haptics/play_haptic.ts';
import type { ElementFocusNode } from '../../tv_focus/elements/element_focus_node.ts';
import { usePress } from '../../tv_focus/keys/use_press.ts';
import { FocusHighlightFrame } from '../focus/focus_highlight_frame.tsx';
import styles from './press_scale_surface.module.css';

interface PressScaleSurfaceProps {
  /** A function draws the focus itself. */
  readonly children: ReactNode | ((isFocused: boolean) => ReactNode);
  readonly onTap: () => void;
  readonly onLongPress?: () => void;
  readonly isFocusable?: boolean;
  readonly focusNode?: ElementFocusNode;
  readonly cornerRadius?: number;
  readonly label?: string;
  /** Of several that lead somewhere, the one that leads to what is shown. */
  readonly isCurrent?: boolean;
  readonly testId?: string;
  readonly hasHaptics?: boolean;
  readonly className?: string;
}

/** Something to tap, which shrinks a little under the finger. */
export function PressScaleSurface(props: PressScaleSurfaceProps) {
  const { onTap, onLongPress, isFocusable = false, hasHaptics = false } = props;
  const [isFocused, setIsFocused] = useState(false);
  const press = usePress({
    onSelect: () => {
      if (hasHaptics) playHaptic('selectionClick');
      onTap();
    },
    onLongPress:
      onLongPress &&
      (() => {
        if (hasHaptics) playHaptic('lightImpact');
        onLongPress();
      }),
  });
  // Applied only when isFocusable is set; the label, focusNode and isCurrent have no effect
  // otherwise.
  const focusTarget = {
    ref: props.focusNode?.attach,
    role: 'button',
    'aria-label': props.label,
    'aria-current': props.isCurrent ? ('page' as const) : undefined,
    tabIndex: 0,
    onFocus: (event: FocusEvent) => setIsFocused(event.target.matches(':focus-visible')),
    // These props are spread after those of usePress, so this handler replaces the one from there
    // and must call it itself.
    onBlur: () => {
      press.onBlur();
      setIsFocused(false);
    },
  };
  return (
    <div
      className={`${styles.surface} ${props.className ?? ''}`}
      data-testid={props.testId}
      {...press}
      {...(isFocusable && focusTarget)}
    >
      <div className={styles.content}>{contentOf(props, isFocused)}</div>
    </div>
  );
}

/**
 * Three cases in order: a function draws the focus itself, a surface that can't be focused shows
 * its children bare, and any other gets the frame. Only the frame uses cornerRadius.
 */
function contentOf(props: PressScaleSurfaceProps, isFocused: boolean): ReactNode {
  const { children, isFocusable, cornerRadius = 0 } = props;
  if (typeof children === 'function') return children(isFocused);
  if (!isFocusable) return children;
  return (
    <FocusHighlightFrame isHighlighted={isFocused} cornerRadius={cornerRadius}>
      {children}
    </FocusHighlightFrame>
  );
}
