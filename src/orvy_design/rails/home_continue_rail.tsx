import { type CSSProperties, useState } from 'react';
import { PairedRowFocusTraversalPolicy } from '../../tv_focus/rows/paired_row_focus_traversal_policy.ts';
import { type ContinueCardModel, RailItemSlot } from '../cards/rail_item_slot.tsx';
import { requestFocusAndReveal } from '../focus/request_focus_and_reveal.ts';
import { RowFocusGroup } from '../focus/row_focus_group.tsx';
import styles from './home_continue_rail.module.css';
import { RailTitle } from './rail_title.tsx';

const PHONE_CARD_WIDTH = 150;
const TABLET_CARD_WIDTH = 264;
/** The title and the line below it. */
const TEXTS_HEIGHT = 46;

interface HomeContinueRailProps {
  readonly title: string;
  readonly entries: readonly ContinueCardModel[];
  readonly isTablet: boolean;
  readonly infoLabel: string;
  /** They get the place of the entry. */
  readonly onOpen: (index: number) => void;
  readonly onLongPress: (index: number) => void;
  readonly onInfo: (index: number) => void;
}

/** What to go on with, on a phone. */
export function HomeContinueRail(props: HomeContinueRailProps) {
  const { title, entries, isTablet, infoLabel, onOpen, onLongPress, onInfo } = props;
  const [policy] = useState(() => new PairedRowFocusTraversalPolicy(requestFocusAndReveal));
  const width = isTablet ? TABLET_CARD_WIDTH : PHONE_CARD_WIDTH;
  const height = (width * 9) / 16 + TEXTS_HEIGHT;
  return (
    <section>
      <RailTitle title={title} />
      <RowFocusGroup policy={policy}>
        <div className={styles.strip} style={{ '--height': `${height}px` } as CSSProperties}>
          {entries.map((entry, index) => (
            <RailItemSlot
              key={entry.id}
              {...{ index, entry, width, infoLabel }}
              onOpen={() => onOpen(index)}
              onLongPress={() => onLongPress(index)}
              onInfo={() => onInfo(index)}
            />
          ))}
        </div>
      </RowFocusGroup>
    </section>
  );
}
