/*
 * Draws a strip of cards under an optional title, and puts only the first `count` of them into the
 * page. The measures reach the stylesheet as custom properties, and the focus policy goes to the
 * RowFocusGroup around the strip.
 */
import type { CSSProperties, ReactNode } from 'react';
import type { RowFocusTraversalPolicy } from '../../tv_focus/rows/row_focus_traversal_policy.ts';
import { useGrowingCount } from '../cards/use_growing_count.ts';
import { RowFocusGroup } from '../focus/row_focus_group.tsx';
import styles from './phone_rail.module.css';
import { RailTitle } from './rail_title.tsx';

interface PhoneRailProps {
  /** Left out where the page has one of its own. */
  readonly title?: string | undefined;
  readonly height: number;
  readonly gap: number;
  /** Left and right, in logical pixels. */
  readonly inset?: number;
  readonly policy?: RowFocusTraversalPolicy;
  readonly cards: readonly ReactNode[];
}

/** A row of cards for a thumb. */
export function PhoneRail(props: PhoneRailProps) {
  const { title, height, gap, inset = 16, policy, cards } = props;
  // As long as `count` is below the number of cards, an empty div that carries `end` follows the
  // last drawn card; it goes once all are drawn.
  const { count, end } = useGrowingCount(cards.length);
  // React adds no unit to custom properties, so each gets its `px` here.
  const size = { '--height': `${height}px`, '--gap': `${gap}px`, '--inset': `${inset}px` };
  return (
    <section>
      {title !== undefined && <RailTitle title={title} />}
      <RowFocusGroup {...(policy && { policy })}>
        <div className={styles.strip} style={size as CSSProperties}>
          {cards.slice(0, count)}
          {count < cards.length && <div ref={end} />}
        </div>
      </RowFocusGroup>
    </section>
  );
}
