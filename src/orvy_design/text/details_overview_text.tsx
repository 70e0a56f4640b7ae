/*
 * Shows a paragraph cut by its styles, with a button when something is hidden. `useIsCut` measures
 * the paragraph while it is cut, and its answer decides whether the button exists. A tap notes the
 * old height, switches the state and lets `growFrom` animate to the new height a frame later.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { TapArea } from '../../tv_focus/tap_area.tsx';
import { motionAwareDuration } from '../motion/motion_aware_duration.ts';
import styles from './details_overview_text.module.css';

const GROWTH_MS = 180;

interface DetailsOverviewTextProps {
  readonly text: string;
  readonly readMoreLabel: string;
  readonly readLessLabel: string;
}

/** A text that shows four lines, and the rest on demand. */
export function DetailsOverviewText(props: DetailsOverviewTextProps) {
  const { text, readMoreLabel, readLessLabel } = props;
  const [isExpanded, setIsExpanded] = useState(false);
  const [paragraph, isLong] = useIsCut(isExpanded);
  const toggle = () => {
    const element = paragraph.current!;
    const before = element.clientHeight;
    setIsExpanded(!isExpanded);
    // React has to put the new state into the DOM first; measured at once, the end height would
    // equal the start.
    requestAnimationFrame(() => growFrom(element, before));
  };
  return (
    <div>
      <p ref={paragraph} className={styles.text} data-expanded={isExpanded}>
        {text}
      </p>
      {isLong && (
        <div className={styles.toggle}>
          <TapArea borderRadius={6} onTap={toggle}>
            {isExpanded ? readLessLabel : readMoreLabel}
          </TapArea>
        </div>
      )}
    </div>
  );
}

/** Whether the text has more lines than it shows; the whole text can't tell, and was cut before. */
function useIsCut(isWhole: boolean) {
  const element = useRef<HTMLParagraphElement>(null);
  const [isCut, setIsCut] = useState(false);
  useLayoutEffect(() => {
    const paragraph = element.current!;
    // Measuring the open text would give false and take away the button that closes it again.
    if (isWhole) return undefined;
    // Both heights are rounded to whole pixels, so 97 against 96 doesn't count as cut.
    const measure = () => setIsCut(paragraph.scrollHeight > paragraph.clientHeight + 1);
    // The observer also reports once when it begins to observe, which gives the first measurement.
    const sizes = new ResizeObserver(measure);
    sizes.observe(paragraph);
    return () => sizes.disconnect();
  }, [isWhole]);
  return [element, isCut] as const;
}

function growFrom(element: HTMLElement, height: number): void {
  // Serves both directions, opening and closing. Nothing holds the last frame, so afterwards the
  // height is up to the styles again.
  element.animate([{ height: `${height}px` }, { height: `${element.clientHeight}px` }], {
    duration: motionAwareDuration(GROWTH_MS),
    easing: 'cubic-bezier(0.215, 0.61, 0.355, 1)',
  });
}
