import { Children } from 'react';
import type { CSSProperties, ReactNode } from 'react';
import { FOCUS_ROW } from '../../tv_focus/elements/element_focus_node.ts';
import { revealInRow } from '../../tv_focus/reveal/reveal.ts';
import { useFocusInSight } from '../../tv_focus/reveal/use_focus_in_sight.ts';
import { FocusTitledSection } from './focus_titled_section.tsx';
import styles from './titled_card_rail.module.css';
import { useGrowingCount } from './use_growing_count.ts';

export interface TitledCardRailProps {
  readonly title: string;
  readonly cards: readonly ReactNode[];
  readonly rowHeight: number;
  /** Shown after the title. */
  readonly trailing?: ReactNode;
  /** Another one begins a new list, scrolled to its start. */
  readonly listKey?: string | undefined;
  /** Shown in place of the cards. */
  readonly content?: ReactNode;
}

/** A titled row of cards to scroll through. */
export function TitledCardRail(props: TitledCardRailProps) {
  const { title, trailing, cards, rowHeight, listKey = `tv-row-${title}`, content } = props;
  return (
    <FocusTitledSection title={title} trailing={trailing}>
      {content ?? <CardList key={listKey} name={listKey} cards={cards} height={rowHeight} />}
    </FocusTitledSection>
  );
}

interface CardListProps {
  /** Tells it apart from the other rows of its page. */
  readonly name: string;
  readonly cards: readonly ReactNode[];
  readonly height: number;
}

function CardList({ name, cards, height }: CardListProps) {
  const { count, end } = useGrowingCount(cards.length);
  const root = useFocusInSight<HTMLDivElement>(cards, revealInRow);
  return (
    <div
      ref={root}
      className={styles.cards}
      {...{ [FOCUS_ROW]: name }}
      style={{ '--row-height': `${height}px` } as CSSProperties}
    >
      {Children.toArray(cards.slice(0, count))}
      {count < cards.length && <div ref={end} />}
    </div>
  );
}
