import { Children, useDeferredValue, useState } from 'react';
import type { ReactNode } from 'react';
import { StaggeredEntrance } from '../motion/staggered_entrance.tsx';
import styles from './details_scroll_view.module.css';
import { useAvailableHeight } from './use_available_height.ts';

interface DetailsScrollViewProps {
  readonly renderHeader: (height: number) => ReactNode;
  readonly sections: readonly ReactNode[];
  /** For the art behind the page, which scrolls along. */
  readonly onScroll?: (offset: number) => void;
}

/** The page of a title: a high header, and below it one section after the other. */
export function DetailsScrollView({ renderHeader, sections, onScroll }: DetailsScrollViewProps) {
  const [view, height] = useAvailableHeight();
  // The header is seen first: a slow device takes as long again for what lies below. That comes when nothing
  // else waits, or with the first key, which may lead there.
  const isAtRest = useDeferredValue(true, false);
  const [hasKey, setHasKey] = useState(false);
  const isWhole = isAtRest || hasKey;
  return (
    <div
      ref={view}
      className={styles.view}
      onScroll={({ currentTarget }) => onScroll?.(currentTarget.scrollTop)}
      onKeyDownCapture={isWhole ? undefined : () => setHasKey(true)}
    >
      {renderHeader(Math.min(Math.max(0.63 * height, 340), 700))}
      <StaggeredEntrance index={4}>
        <div className={styles.sections}>{isWhole && Children.toArray(sections)}</div>
      </StaggeredEntrance>
    </div>
  );
}
