import { Children } from 'react';
import type { CSSProperties, ReactNode } from 'react';
import { revealInRow } from '../../tv_focus/reveal/reveal.ts';
import { useFocusInSight } from '../../tv_focus/reveal/use_focus_in_sight.ts';
import { FocusTitledSection } from './focus_titled_section.tsx';
import styles from './titled_card_rail.module.css';
import { useGrowingCount } from './use_growing_count.ts';

interface TitledCardRailProps {
  readonly title: string;
  readonly cards: readonly ReactNode[];
  readonly rowHeight: number;
  /** Shown after the title. */
  readonly trailing?: ReactNode;
  /** Another one begins a new list, scrolled to its start. */
  readonly listKey?: string;
  /** Shown in place of the cards. */
  readonly content?: ReactNode;
}

/** A titled row of cards to scroll through. */
export function TitledCardRail(props: TitledCardRailProps) {
  const { title, trailing, cards, rowHeight, listKey = `tv-row-${title}`, content } = props;
  return (
    <FocusTitledSection title={title} trailing={trailing}>
      {content ?? <CardList key={listKey} cards={cards} height={rowHeight} />}
    </FocusTitledSection>
  );
}

function CardList({ cards, height }: { cards: readonly ReactNode[]; height: number }) {
  const { count, end } = useGrowingCount(cards.length);
  const root = useFocusInSight<HTMLDivElement>(cards, revealInRow);
  return (
    <div
      ref={root}
      className={styles.cards}
      style={{ '--row-height': `${height}px` } as CSSProperties}
    >
      {Children.toArray(cards.slice(0, count))}
      {count < cards.length && <div ref={end} />}
    </div>
  );
}
