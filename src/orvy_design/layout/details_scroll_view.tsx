import { Children, useEffect, useState } from 'react';
import type { ReactNode } from 'react';
import { afterNextFrame } from '../../platform/frames/after_next_frame.ts';
import { StaggeredEntrance } from '../motion/staggered_entrance.tsx';
import styles from './details_scroll_view.module.css';

interface DetailsScrollViewProps {
  readonly header: ReactNode;
  readonly sections: readonly ReactNode[];
  /** For the art behind the page, which scrolls along. */
  readonly onScroll?: (offset: number) => void;
}

/** The page of a title: a high header, and below it one section after the other. */
export function DetailsScrollView({ header, sections, onScroll }: DetailsScrollViewProps) {
  // The header is seen first: a slow device takes as long again for what lies below. That comes right after, in
  // time for the page to fade in with it, or with the first key, which may lead there.
  const [isWhole, setIsWhole] = useState(false);
  useEffect(() => afterNextFrame(() => setIsWhole(true)), []);
  return (
    <div
      className={styles.view}
      onScroll={({ currentTarget }) => onScroll?.(currentTarget.scrollTop)}
      onKeyDownCapture={isWhole ? undefined : () => setIsWhole(true)}
    >
      <div className={styles.header}>{header}</div>
      <StaggeredEntrance index={4}>
        <div className={styles.sections}>{isWhole && Children.toArray(sections)}</div>
      </StaggeredEntrance>
    </div>
  );
}
