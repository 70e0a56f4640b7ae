/*
 * Measures whether the content is higher than its box, and only then makes the box a tab stop and
 * a focus region. Up and down then scroll it by a share of its height; where nothing is left to
 * scroll, the key event stays unhandled, so that the focus can move on.
 */
import { type KeyboardEvent, type ReactNode, useLayoutEffect, useState } from 'react';
import { ElementFocusNode } from '../../tv_focus/elements/element_focus_node.ts';
import { remoteKeyOf } from '../../tv_focus/keys/remote_key.ts';
import { animateScroll } from '../../tv_focus/reveal/animate_scroll.ts';
import { useFocusTarget } from '../../tv_focus/scope/use_focus_target.ts';
import { SCROLL_ROUNDING_PX } from '../layout/scroll_rounding.ts';
import styles from './scrolling_text.module.css';

/** So that the last line that was read is still seen. */
const STEP_SHARE = 0.6;

interface ScrollingTextProps {
  readonly id?: string;
  readonly className?: string | undefined;
  readonly children: ReactNode;
}

/** A text that scrolls where its place is too low for it: then a remote leads into it, and through it. */
export function ScrollingText({ id, className = '', children }: ScrollingTextProps) {
  const [node] = useState(() => new ElementFocusNode());
  const isLong = useIsLong(node);
  const target = useFocusTarget({ focusNode: node, region: isLong ? 'tv-page' : undefined });
  return (
    <div
      {...target}
      id={id}
      className={`${styles.text} ${className}`}
      tabIndex={isLong ? 0 : undefined}
      onKeyDown={scroll}
    >
      <div>{children}</div>
    </div>
  );
}

function useIsLong(node: ElementFocusNode): boolean {
  const [isLong, setIsLong] = useState(false);
  useLayoutEffect(() => {
    const box = node.element!;
    // Both heights are rounded to whole pixels, so a text that just fits can seem one pixel too
    // high.
    const measure = () => setIsLong(box.scrollHeight > box.clientHeight + 1);
    const sizes = new ResizeObserver(measure);
    // The content is watched too, since a box of fixed height keeps its size when its text grows.
    // Observing also brings the first measurement.
    for (const element of [box, ...box.children]) sizes.observe(element);
    return () => sizes.disconnect();
  }, [node]);
  return isLong;
}

function scroll(event: KeyboardEvent<HTMLElement>): void {
  const key = remoteKeyOf(event.nativeEvent);
  if (key !== 'up' && key !== 'down') return;
  const { currentTarget: box } = event;
  const { scrollTop, clientHeight } = box;
  const end = box.scrollHeight - clientHeight;
  const step = STEP_SHARE * clientHeight * (key === 'down' ? 1 : -1);
  // With a height of 300 and a content of 900, the end is 600 and a step 180: down from 500 stops
  // at 600, not 680.
  const place = Math.min(Math.max(scrollTop + step, 0), end);
  // From its ends the arrows lead on.
  if (Math.abs(place - scrollTop) < SCROLL_ROUNDING_PX) return;
  // Otherwise the browser would scroll by its own step as well.
  event.preventDefault();
  animateScroll(box, 'vertical', place);
}
