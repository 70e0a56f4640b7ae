/*
 * Wraps content in an element that acts as a button while it has an action, and tells the content
 * whether it is hovered, focused or pressed. Pointer and focus events go through one setter, which
 * redraws and reports to `onHighlightChanged` only when the sum of hover and focus changes.
 * Without `onTap` the events are still tracked, but the content is shown flags that are all off.
 * Focus from the keyboard can also centre the card in its row.
 */
import { type MouseEvent, type ReactNode, useRef, useState } from 'react';
import { prefersReducedMotion } from '../../platform/animation/reduced_motion.ts';
import { usePress } from '../../tv_focus/keys/use_press.ts';
import { hasMovedHere } from '../focus/has_moved_here.ts';
import { useSuccessor } from '../focus/use_successor.ts';
import styles from './interactive_card_frame.module.css';

export interface HeroFocusFlags {
  readonly hovered: boolean;
  /** By the keyboard: a click alone doesn't show. */
  readonly focused: boolean;
  readonly pressed: boolean;
}

const NO_FLAGS: HeroFocusFlags = { hovered: false, focused: false, pressed: false };

interface InteractiveCardFrameProps {
  /**
   * Called on each drawing, with flags that are all false while disabled.
   */
  readonly children: (flags: HeroFocusFlags) => ReactNode;
  /** Without it the frame is disabled. */
  readonly onTap?: (() => void) | undefined;
  /** For a menu; gets the place in the window. */
  readonly onSecondaryPress?: (place: { readonly x: number; readonly y: number }) => void;
  /**
   * The accessible name, which stands in for the content when read aloud.
   */
  readonly label: string;
  /** Hears whether the mouse or the focus rests on it. */
  readonly onHighlightChanged?: (isHighlighted: boolean) => void;
  /**
   * Meant for rows that scroll sideways; off unless asked for.
   */
  readonly scrollsIntoViewOnFocus?: boolean;
  /** Names it for tests. */
  readonly testId?: string;
  readonly className?: string;
}

/** A card, pill or arrow that draws itself by how it is pointed at. */
export function InteractiveCardFrame(props: InteractiveCardFrameProps) {
  const { children, onTap, onSecondaryPress, label, scrollsIntoViewOnFocus = false } = props;
  const isEnabled = onTap !== undefined;
  const [flags, setFlags] = useFlags(props.onHighlightChanged);
  const press = usePress({ onSelect: onTap });
  const frame = useRef<HTMLDivElement>(null);
  useSuccessor(frame);
  // Keeps the browser's own menu away. It is attached whenever there is a callback, even while the
  // frame is disabled.
  const openMenu = (event: MouseEvent) => {
    event.preventDefault();
    onSecondaryPress?.({ x: event.clientX, y: event.clientY });
  };
  // Spreading false adds nothing, so a disabled frame has neither the role of a button nor the
  // handlers for a press.
  const whenEnabled = isEnabled && {
    role: 'button',
    ...press,
    // Only the main button presses; a secondary click leaves `pressed` false.
    onPointerDown: ({ button }: { button: number }) => setFlags({ pressed: button === 0 }),
  };
  return (
    <div
      ref={frame}
      className={`${styles.frame} ${props.className ?? ''}`}
      aria-label={label}
      data-testid={props.testId}
      // While it is busy, it keeps the focus it has.
      tabIndex={isEnabled || flags.focused ? 0 : undefined}
      {...whenEnabled}
      onContextMenu={onSecondaryPress && openMenu}
      onPointerUp={() => setFlags({ pressed: false })}
      onPointerCancel={() => setFlags({ pressed: false })}
      onPointerEnter={({ pointerType }) => setFlags({ hovered: pointerType === 'mouse' })}
      onPointerLeave={() => setFlags({ hovered: false, pressed: false })}
      onFocus={(event) => {
        const { target, currentTarget } = event;
        // React's `onFocus` also hears of elements inside, such as a small button on the card, and
        // those must not light the frame. `:focus-visible` drops focus that came from a mouse
        // click.
        if (target !== currentTarget || !target.matches(':focus-visible')) return;
        setFlags({ focused: true });
        // Focus can also be reported without having moved, as when the window comes back;
        // scrolling then would take the page from where the user left it.
        if (scrollsIntoViewOnFocus && hasMovedHere(event)) centreInRow(currentTarget);
      }}
      onBlur={() => setFlags({ focused: false })}
    >
      {children(isEnabled ? flags : NO_FLAGS)}
    </div>
  );
}

/**
 * Keeps the flags twice: as state for drawing, and in a ref that is up to date within the same
 * event.
 */
function useFlags(onHighlightChanged?: (isHighlighted: boolean) => void) {
  const [flags, draw] = useState(NO_FLAGS);
  // Several may change before the next drawing.
  const latest = useRef(flags);
  const setFlags = (change: Partial<HeroFocusFlags>) => {
    // Reading `flags` here would give the values of the last drawing, and a second change before
    // the next one would undo the first.
    const before = latest.current;
    latest.current = { ...before, ...change };
    draw(latest.current);
    const isLit = isHighlighted(latest.current);
    // With the mouse on the card, focus coming changes { hovered: true } to hovered and focused:
    // lit before and after, so nothing is told. `pressed` never counts.
    if (isLit !== isHighlighted(before)) onHighlightChanged?.(isLit);
  };
  return [flags, setFlags] as const;
}

function isHighlighted({ hovered, focused }: HeroFocusFlags): boolean {
  return hovered || focused;
}

function centreInRow(element: HTMLElement): void {
  const behavior = prefersReducedMotion() ? 'instant' : 'smooth';
  // Sideways the card goes to the middle; up and down the page moves only as far as needed, and
  // not at all if the card is already in view.
  element.scrollIntoView({ behavior, inline: 'center', block: 'nearest' });
}
